import type { Rule } from './rules'
import type { Row } from './store'
import { words } from './values'

/** The stored rows, as far as joined names and checks read them. */
export interface Rows {
  readonly now: Date
  all(table: string): Row[]
  where(table: string, fields: Record<string, unknown>): Row[]
  holding(table: string, field: string, id: unknown): Row[]
  get(table: string, id: unknown): Row | undefined
}

export type Names = Record<string, string | ((row: Row, records: Rows) => unknown)>

/** How a table is written down: its fields in one text, and what differs from the general case. */
export interface TableNotes {
  /** Field names; "x[]" holds a list, "x>t" the id of a row of the table t, "*" is whatever else is sent. */
  fields: string
  /** Members joined when a row is read: where they come from, as fields led by the ids between them. */
  names?: Names
  /** The members of its rows in lists, beside the id: its fields and joined names when not given. */
  lists?: string
  /** The members of a single record: its fields when not given. "*" is whatever was stored. */
  record?: string
  /** What its plain list can be asked for, as in `readKeys`: "active entity_id" when not given. */
  by?: string
  /** Further names of a field, read and written alike: { name: 'group_name' }. */
  same?: Record<string, string>
  /** Further body members that hold the record. */
  body?: string
  /** Further addresses of the table. */
  also?: string
  /** The screens whose rights let a user write the table; one of them is enough. */
  screen?: string
  /** The field that names the row which this one belongs to and goes with. */
  owner?: string
  /** Who decides on a row. */
  approvers?: (row: Row, records: Rows) => number[]
  /** Whether somebody else than its author has decided on a row: then its author only keeps what further rights allow. */
  decided?: (row: Row, records: Rows) => boolean
  /** The member that stands for the row where others name it; the first field when not given. */
  title?: string
  /** The field that gives lists their order, by the number that it begins with. */
  order?: string
  /** The field with the employee whose own record this is; others need to be above, or the screen's right. */
  personal?: string
  /** The field with the user whose work it is, and the fields that nobody else changes. */
  held?: { by: string; fields: string[] }
  /** The field with the person who says or sends it: always whoever is signed in. */
  sender?: string
  /** Only the screen's right lets anybody write it, not being the employee or standing above. */
  granted?: boolean
  /** What is wrong with the fields that a new or a stored row is about to get. A row to be removed gets none. */
  fault?: (fields: Record<string, unknown>, records: Rows, row?: Row) => string | undefined
  /** A row that names no entity serves all of them. */
  shared?: boolean
  /** One store for all tenants. */
  common?: boolean
  /** The field that names the tenant which a common row is about; tenants see only their own. */
  client?: string
  /** The field that has to be true before tenants see a common row. */
  released?: string
  /** Tenants don't see it. */
  platform?: boolean
  /** Only administrators read it. */
  confidential?: boolean
  /** No plain calls. */
  closed?: boolean
}

export interface Field {
  list: boolean
  /** The table whose ids the field holds. */
  table?: string
}

export interface Table extends Omit<TableNotes, 'fields' | 'body' | 'also' | 'lists' | 'record'> {
  name: string
  fields: Map<string, Field>
  title: string
  lists: string[]
  record: string[]
  /** What a body may hold. */
  sent: Set<string>
  same: Record<string, string>
  /** Body members that may hold the record. */
  wrappers: string[]
  /** Names under which the table is called. */
  addresses: string[]
  /** Tables whose rows belong to rows of this one, each with its owner field. */
  parts: [table: string, owner: string][]
  /** Who may do what with its rows, where no screen's rights say so. */
  rule?: Rule
  /** Where the people of a row stand: fields, or "part/field" for those of its parts. */
  people?: readonly string[]
  /** Open to whoever has come this far. */
  free?: boolean
}

export const table = (fields: string, notes: Omit<TableNotes, 'fields'> = {}): TableNotes => ({
  fields,
  ...notes,
})

/** Fields that every table has. */
const GENERAL = 'id active entity_id created_by>users updated_by>users inserted_at updated_at'

/** Names that mean the same field wherever a table has it. */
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

/** Beside its own fields, a record may be written with these; the last ones are dead, but some forms send them. */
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
    name,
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
      const whole = owner && fields.get(owner)?.table
      if (whole) this.find(whole).parts.push([name, owner])
    }
    this.addRules(rules, people)
  }

  /** Who may do what, and who belongs to what, is told apart from what the tables hold. */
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

  /** The table that is called under this address. */
  at(address: string): Table | undefined {
    return this.addresses.get(address)
  }
}
