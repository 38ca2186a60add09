/** A stored record. Stored rows are never changed in place: a change puts a new row in their stead. */
export interface Row {
  id: number
  [field: string]: unknown
}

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
  /** When a record has been decided on, so that it stays as it is with all that belongs to it, `but` for these fields, or "*". */
  settled?: { when: (row: Row, records: Rows) => boolean; but?: string }
  /** Its rows are switched off and on by those who edit them, as a step of their work. */
  switches?: true
  /** Its pages store new records without a name, or with nothing in them. */
  blank?: true
  /** Is still written when the record that it belongs to has been decided on. */
  follows?: true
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
  /** The employee who earns by the row, also behind ids; the field of `personal` where the row is `granted`. */
  earner?: string
  /** The fields by which that employee earns, when not all do. */
  earned?: string[]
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
  /** The fields without which there is no new record. */
  needed: string[]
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

/**
 * Who may do what with the rows of a table. Each text names those who may, with commas between them:
 *
 *     all                  every user of the entity
 *     nobody               only the back end itself
 *     administrators
 *     author               whoever has stored the row
 *     self FIELD           the person in a field, also behind ids ("ticket_id.raised_by") or worked out
 *     above FIELD          the same person, and everybody above in the reporting line
 *     approvers            whoever decides on the row, or has done so
 *     people FIELD         the people of the ticket, meeting or case that the field names
 *     SCN_CODE             whoever has the right of that screen for what is to be done
 *     SCN_CODE edit        whoever has this right there: "landing", "add", "edit" or "delete"
 */
export interface Rule {
  see: string
  add: string
  change: string
  remove: string
}
