/*
 * Turns the rule text of a table into a decision for one user. `ruled` splits the text into
 * phrases and `testOf` makes each a boolean or a row check, which `ruled` joins with "or". Phrases
 * about persons follow field paths to ids, and `kindAt` tells whether those are user or employee
 * ids.
 */
import type { Call, Right } from './call'
import { ownEmployees, reportingLine, usersBelow } from './people'
import { valuesAt } from './present'
import type { Row, Rule, Table } from './table'
import { same, toIds } from './values'

export type Action = keyof Rule

export const ACTIONS: Record<Right, Action> = {
  landing: 'see',
  add_screen: 'add',
  edit_screen: 'change',
  delete_screen: 'remove',
}

const RIGHTS: Record<string, Right> = {
  see: 'landing',
  change: 'edit_screen',
  remove: 'delete_screen',
  landing: 'landing',
  add: 'add_screen',
  edit: 'edit_screen',
  delete: 'delete_screen',
}

type Test = (row: Row) => boolean

/** Returns whether a rule allows an action: true or false for all rows, or a check for single rows. */
export function ruled(call: Call, table: Table, rule: Rule, action: Action): Test | boolean {
  const tests: Test[] = []
  for (const phrase of rule[action].split(',')) {
    const [who = '', what = ''] = phrase.trim().split(/\s+/)
    // A phrase without a second word takes the action itself, so a lone screen name under `see`
    // asks for the `landing` right.
    const test = testOf(call, table, who, what || action)
    if (test === true) return true
    if (test) tests.push(test)
  }
  // If no phrase gave true or a check, the result is plain false, which callers can use without a
  // row.
  return tests.length > 0 && ((row) => tests.some((passes) => passes(row)))
}

function testOf(call: Call, table: Table, who: string, what: string): Test | boolean {
  const { user, records } = call
  switch (who) {
    case 'all':
      return true
    case 'nobody':
      return false
    case 'administrators':
      return user.administrator
    case 'author':
      // Rows without a `created_by` field pass, but a null one is compared with the user's id.
      return ({ created_by }) => created_by === undefined || same(created_by, user.id)
    case 'approvers':
      return (row) => table.approvers?.(row, records).includes(user.id) ?? false
    case 'people':
      return (row) => valuesAt(records, table, row, what).some((id) => isAmongPeople(call, table, what, id))
    case 'self':
    case 'above': {
      const line = who === 'above'
      // The ids are collected once here, not for each row. They must be of the same kind as those
      // the path ends in, or unrelated numbers would match.
      const people =
        kindAt(call, table, what) === 'employee'
          ? line
            ? reportingLine(call)
            : new Set(ownEmployees(call).map(({ id }) => id))
          : line
            ? usersBelow(call)
            : new Set([user.id])
      const named = table.names?.[what]
      const idsOf = (row: Row) =>
        typeof named === 'function' ? named(row, records) : valuesAt(records, table, row, what)
      return (row) => toIds(idsOf(row)).some((id) => people.has(id))
    }
    default: {
      const right = RIGHTS[what]
      // Any other first word must be a screen in capitals. A misspelled phrase throws when the
      // rule is evaluated, unless an earlier phrase already gave true.
      if (!right || !/^[A-Z_]+$/.test(who))
        throw new Error(`${table.name}: the rule "${who} ${what}" is not known`)
      return user.administrator || user.may(who, right)
    }
  }
}

/** Returns the table whose ids are at the end of a path. */
function kindAt({ records }: Call, table: Table, path: string): string | undefined {
  // If a rule names a computed field, the field holds user ids.
  if (typeof table.names?.[path] === 'function') return 'users'
  const [name = '', ...rest] = path.split('.')
  const next = table.fields.get(name)?.table
  if (!next) throw new Error(`${table.name}.${name} refers to no table`)
  // Each step drops one name: for `contract_id.customer_id`, the table of `contract_id` is
  // searched for `customer_id`, whose table is returned.
  return rest.length ? kindAt({ records } as Call, records.schema.find(next), rest.join('.')) : next
}

const isAmongPeople = (call: Call, table: Table, path: string, id: unknown) => {
  const target = call.records.schema.find(kindAt(call, table, path) ?? '')
  const row = call.records.get(target.name, id)
  return Boolean(row && isOneOf(call, target, row))
}

/** Whether the user is among the people of a ticket, meeting or case. */
export function isOneOf({ records, user }: Call, table: Table, row: Row): boolean {
  return (table.people ?? []).some((path) => {
    // A path like `part/field` reads that field from the child rows that point to this row. Other
    // paths start at the row itself.
    const [name = '', field = ''] = path.split('/')
    const [, owner] = table.parts.find(([part]) => part === name) ?? []
    const named = owner
      ? records.holding(name, owner, row.id).flatMap((part) => part[field])
      : valuesAt(records, table, row, path)
    return toIds(named).includes(user.id)
  })
}
