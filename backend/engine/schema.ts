import type { Field, Rule, Table, TableNotes } from './table'
import { words } from './values'

export const table = (fields: string, notes: Omit<TableNotes, 'fields'> = {}): TableNotes => ({
  fields,
  ...notes,
})

/** Fields that every table has. */
const GENERAL = 'id active entity_id created_by>users updated_by>users inserted_at updated_at'

/** Aliases of common fields, in every table that has the field. */
const GENERAL_NAMES = {
  entity: 'entity_id',
  created_by_id: 'created_by',
  updated_by_id: 'updated_by',
  created_at: 'inserted_at',
  sub_department_id: 'subdepartment_id',
  emp_no: 'empno',
  employee_no: 'empno',
}

const readField = (word: string): [string, Field] => {
  const [, name = '', brackets, table] = /^([^[>]+)(\[\])?(?:>(.+))?$/.exec(word) ?? []
  return [name, { list: Boolean(brackets), table }]
}

/** Fields that any body may contain. Those in the second line have no effect, but some forms send them. */
const ALWAYS_SENT = words(`
  id active entity created_by created_by_id updated_by updated_by_id from_user
  createddt deletedt editdt isdel ids cids mid pid rid inid
`)

function readNotes(name: string, { fields, body, also, lists, record, ...rest }: TableNotes): Table {
  const own = new Map(words(fields).map(readField))
  const known = new Map([...words(GENERAL).map(readField), ...own])
  const general = Object.entries(GENERAL_NAMES).filter(
    ([other, field]) => known.has(field) && !known.has(other),
  )
  const members = [...own.keys()].filter((field) => field !== 'password')
  const listed = members.filter((field) => field !== 'entity_id')
  return {
    ...rest,
    earner: rest.earner ?? (rest.granted ? rest.personal : undefined),
    name,
    // Screens list these records by name, so a new one needs a name.
    needed: rest.screen && members[0] === 'name' ? ['name'] : [],
    title: rest.title ?? members[0] ?? 'id',
    fields: known,
    lists: lists === undefined ? [...listed, ...Object.keys(rest.names ?? {})] : words(lists),
    record: record === undefined ? [...members, 'active'] : words(record),
    sent: new Set([...own.keys(), ...Object.keys(rest.same ?? {}), ...ALWAYS_SENT]),
    same: { ...Object.fromEntries(general), ...rest.same },
    wrappers: [name, ...words(body), ...words(also)],
    addresses: [name, ...words(also)],
    parts: [],
  }
}

/** All tables by their names and addresses. */
export class Schema {
  private readonly tables = new Map<string, Table>()
  private readonly addresses = new Map<string, Table>()

  constructor(
    notes: Record<string, TableNotes>,
    { rules = {}, people = {} }: { rules?: Record<string, Rule>; people?: Record<string, string> } = {},
  ) {
    for (const [name, note] of Object.entries(notes)) {
      const table = readNotes(name, note)
      this.tables.set(name, table)
      for (const address of table.addresses) this.addresses.set(address, table)
    }
    for (const { name, owner, fields } of this.tables.values()) {
      const parent = owner && fields.get(owner)?.table
      if (parent) this.find(parent).parts.push([name, owner])
    }
    this.addRules(rules, people)
  }

  /** Adds access rules and the people of rows, which are defined apart from the fields. */
  private addRules(rules: Record<string, Rule>, people: Record<string, string>) {
    for (const [name, rule] of Object.entries(rules)) this.find(name).rule = rule
    for (const [name, fields] of Object.entries(people)) this.find(name).people = words(fields)
  }

  get all(): Table[] {
    return [...this.tables.values()]
  }

  find(name: string): Table {
    const table = this.tables.get(name)
    if (!table) throw new Error(`There is no table ${name}`)
    return table
  }

  /** Returns the table that is called at this address. */
  at(address: string): Table | undefined {
    return this.addresses.get(address)
  }
}
