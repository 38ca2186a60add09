/** A stored record. Rows are never modified in place: a change replaces the whole row. */
export interface Row {
  id: number
  [field: string]: unknown
}

/** Read access to the stored rows, for joined fields and checks. */
export interface Rows {
  readonly now: Date
  all(table: string): Row[]
  where(table: string, fields: Record<string, unknown>): Row[]
  holding(table: string, field: string, id: unknown): Row[]
  get(table: string, id: unknown): Row | undefined
}

export type Names = Record<string, string | ((row: Row, records: Rows) => unknown)>

/** The definition of a table: its fields as text, and where it differs from the defaults. */
export interface TableNotes {
  /** Field names. "x[]" is a list, "x>t" holds the id of a row of table t, and "*" allows any other field. */
  fields: string
  /** Fields joined when a row is read: a path through ids ("lift_id.branch_id.name") or a function. */
  names?: Names
  /** Fields of the rows in a list. Default: joined fields, and the table's own except `entity_id`. */
  lists?: string
  /** Fields of a single record. Default: the table's own fields and `active`. "*" sends all. */
  record?: string
  /** Query keys that filter the plain list, as in `readKeys`. Default: "active entity_id". */
  by?: string
  /** Aliases of fields, for reading and writing: { name: 'group_name' }. */
  same?: Record<string, string>
  /** Other keys under which a body may hold the record. */
  body?: string
  /** Other addresses of the table. */
  also?: string
  /** Codes of the screens whose rights allow writing the table. One of them is enough. */
  screen?: string
  /** The field with the id of the row that this one belongs to and is removed with. */
  owner?: string
  /** Returns the ids of a row's approvers, including those who have decided. */
  approvers?: (row: Row, records: Rows) => number[]
  /** Whether the row has been decided on, so that its author needs further rights to change it. */
  decided?: (row: Row, records: Rows) => boolean
  /**
   * When a record has been decided on, which locks it and its rows. If it was approved, later steps can still
   * change the fields in `but`. With "*", the record itself stays open to all changes.
   */
  settled?: { when: (row: Row, records: Rows) => boolean; but?: string }
  /** Whether users who may edit the rows may also activate and inactivate them. */
  switches?: true
  /** Whether new records may be empty or have no name. */
  blank?: true
  /** Whether the rows can still be written after the record they belong to has been decided on. */
  follows?: true
  /** The field that represents the row where others refer to it. Default: the first field. */
  title?: string
  /** The field that lists are sorted by. Only the number at its beginning counts. */
  order?: string
  /** The field with the record's employee. Others must be above them or have the screen's right. */
  personal?: string
  /** The field with the user whose work the row is, and the fields that only this user may change. */
  held?: {
    by: string
    fields: string[]
    /** Whether others who may change the row can make this change as well. */
    unless?(fields: Record<string, unknown>): boolean
  }
  /**
   * The field with the person who writes or sends the row. Any other person is replaced by the signed-in
   * user.
   */
  sender?: string
  /** The path to the employee whose pay depends on the row. Default if `granted`: the field in `personal`. */
  earner?: string
  /** The fields that the pay depends on, if it does not depend on the whole row. */
  earned?: string[]
  /** Whether only the screen's right allows writing the row, even for the employee and their superiors. */
  granted?: boolean
  /** Returns what is wrong with the fields to be saved. `fields` is empty if the row is to be removed. */
  fault?: (fields: Record<string, unknown>, records: Rows, row?: Row) => string | undefined
  /** Whether a new row without an entity belongs to all of them. */
  shared?: boolean
  /** Whether all tenants share the table. */
  common?: boolean
  /** The field with the tenant that a common row is about. Tenants see only their own rows. */
  client?: string
  /** Whether the table is hidden from tenants. */
  platform?: boolean
  /** Whether only administrators can read and write the table. */
  confidential?: boolean
  /** Whether the table has no plain calls. */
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
  /** Fields that a new record must have. */
  needed: string[]
  /** Fields that a body may hold. Any others are reported in the log. */
  sent: Set<string>
  same: Record<string, string>
  /** Keys under which a body may hold the record. */
  wrappers: string[]
  /** The addresses at which the table is called. */
  addresses: string[]
  /** Tables whose rows belong to rows of this one, each with its owner field. */
  parts: [table: string, owner: string][]
  /** Who may read and write the rows. Takes precedence over the rights of the table's screen. */
  rule?: Rule
  /** Fields with the people of a row, or "part/field" for fields of the rows that belong to it. */
  people?: readonly string[]
  /** Whether access was checked in a different way, so that rules and screen rights do not apply. */
  free?: boolean
}

/**
 * Who may do what with the rows of a table. Each string lists the permitted users, separated by commas:
 *
 *     all                  every user of the entity
 *     nobody               only the back end itself
 *     administrators
 *     author               the user who created the row
 *     self FIELD           the person in a field, also through ids ("ticket_id.raised_by") or computed
 *     above FIELD          the same person and everyone above them in the reporting line
 *     approvers            users who decide on the row, or have done so
 *     people FIELD         the people of the ticket, meeting or case in the field
 *     SCN_CODE             users with the right of this screen that matches the action
 *     SCN_CODE edit        users with this right of the screen: "landing", "add", "edit" or "delete"
 */
export interface Rule {
  see: string
  add: string
  change: string
  remove: string
}
