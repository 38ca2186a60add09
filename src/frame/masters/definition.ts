import type { AxiosInstance } from 'axios'
import type { Component } from 'vue'
import type { Id } from '@/kit/values/ids'
import type { ActivityTexts } from '@/kit/dialogs/ActivityDialogs.vue'
import type { Column as ListColumn } from '@/kit/lists/record-rows'
import type { RecordListOptions } from '../requests/record-list'
import type { Given } from './given'
import type { MasterScreens } from './master-screens'

/** A record as the server returns it. */
export type StoredRecord = Record<string, unknown> & { id: number }

// ── Lists ────────────────────────────────────────────────────────────────────────────────────────

export type Column = ListColumn<StoredRecord>

/** Defines a column by its heading and field. Lists add "S.No" and "Action" themselves. */
export const column = (text: string, value: string): Column => ({ text, value })
export const SERIAL_NUMBER = column('S.No', 'sno')

export interface MasterDefinition extends MasterScreens {
  /** The heading of the list, such as "Regions", and the name of one record, such as "region". */
  title: string
  one: string
  /**
   * The table's name: the address and, unless `wrapper` is set, the key that contains a record in requests.
   */
  table: string
  wrapper?: string
  client: AxiosInstance
  columns: Column[]
  /** The columns of the inactive list, if they differ. */
  inactiveColumns?: Column[]
  /** The field that names a record in questions, by default that of the first column. */
  naming?: string
  /** Whether a record can neither be edited nor inactivated. */
  isProtected?(record: StoredRecord): boolean
  /**
   * Returns the address of the list. If it is the same for active and inactive records, it is loaded once and
   * split by the field `active`.
   */
  list(active: boolean, given: Given): string
  /**
   * Returns the option `instead` of a record list. `() => notListed` is for a list that the server may not
   * offer, and `activeInstead(read)` if another call returns its active records.
   */
  instead?(active: boolean): RecordListOptions<StoredRecord>['instead']
  /** Whether the server does not return single records. The edit form then uses the row of the list. */
  listedOnly?: boolean
  /** Returns the rows to show in the list. By default, all loaded rows are shown. */
  rows?(read: StoredRecord[]): StoredRecord[]
  /** Buttons that lead to other pages for adding records. */
  moreAdds?: { text: string; path: string }[]
  /**
   * The workbook for download. With `columns`, it contains the active records, otherwise the open tab. With
   * `whole`, it ignores the text search.
   */
  export?: { file: string; columns?: Column[]; whole?: boolean }
  /** Returns what else ends if a record is inactivated, such as "3 users lose its pages." */
  ends?(id: Id): Promise<string>
  /**
   * Returns why an inactive record cannot be activated, or "". By default, the name check of the add form
   * decides.
   */
  obstacle?(record: StoredRecord): Promise<string>
  /**
   * Whether the server may lack the calls that activate and inactivate a record. The field `active` is then
   * changed instead.
   */
  activityFallback?: boolean
  /** The messages after a record was inactivated or activated, and where they appear. */
  changed: { inactivate: string; activate: string; in: 'toast' | 'popup' }
  /** The name of the second tab and the questions before a change, if they differ from the standard ones. */
  words?: { inactive: string; questions: Record<'inactivate' | 'activate', ActivityTexts> }

  /** A form without a page in `places` opens in a dialog over the list. */
  add?: FormDefinition
  edit?: FormDefinition
  upload?: Upload
}

/** The part of a master that its forms need. Enough if a separate component shows the list. */
export type FormsOfMaster = Pick<
  MasterDefinition,
  'one' | 'table' | 'wrapper' | 'client' | 'places' | 'add' | 'edit'
> &
  Partial<Pick<MasterDefinition, 'list' | 'listedOnly' | 'rows' | 'upload'>>

/** A master whose group fills in some of the properties. The master can override them. */
export type MemberOf<Filled extends keyof MasterDefinition> = Omit<MasterDefinition, Filled> &
  Partial<Pick<MasterDefinition, Filled>>

// ── Forms ────────────────────────────────────────────────────────────────────────────────────────

interface FieldOptions {
  placeholder?: string
  hint?: string
  /** Always shows the hint. A long one would otherwise move the buttons when the user presses one of them. */
  persistentHint?: boolean
  /** The error for an empty field. Without it, the field is optional. */
  required?: string
  /** Whether the field takes the full width in a form with two columns. */
  wide?: boolean
}

interface TypedOptions extends FieldOptions {
  /** An additional rule, which returns true or an error. */
  rule?: (value: string | null, values: Record<string, unknown>) => true | string
}

interface DateOptions extends TypedOptions {
  /** The key of another date field. This date cannot be before that one. */
  follows?: string
}

interface TextOptions extends TypedOptions {
  /** Filters the keys that are pressed, like `alphaNuemericSpace`. */
  keys?: (event: KeyboardEvent) => void
  /** Whether spaces around the text are removed before it is saved. */
  trimmed?: boolean
  /** Whether the text can only be read. It is still sent. */
  readonly?: boolean
  /** Returns values for other fields that follow from the typed text. `before` has the values until then. */
  fills?: (text: string, before: Record<string, unknown>) => Record<string, unknown>
}

interface PickOptions extends FieldOptions {
  /**
   * The options, or a function that returns their address. The address can depend on other fields: when it
   * changes, the choice is cleared. While it is empty, there are no options.
   */
  from: Record<string, unknown>[] | ((given: Given, values: Record<string, unknown>) => string)
  /** The field of an option that is shown ("name" by default), and the one that is saved ("id"). */
  shows?: string
  keeps?: string
  /** The field of the master's list with the name of the chosen option, if the list lacks its id. */
  listedAs?: string
  /** What the list says if there are no options, such as "Add it under "Areas"". */
  empty?: string
  /** Whether the field may stay empty if it has no options, although it is `required`. */
  unlessNone?: boolean
  /** The form that adds a missing option, its events, what it adds, and the screen whose right it needs. */
  quickAdd?: { form: Component; saved: string; closed: string; adds: string; code: string }
}

interface ShownOptions extends FieldOptions {
  /** Returns the text to show, made from the values of other fields. */
  text: (values: Record<string, unknown>) => string
}

interface FieldOf<Kind, Options, Key, Value> {
  kind: Kind
  key: Key
  label: string
  options: Options
  /** The initial value. */
  blank: Value
}

export type PickField<Key = string, Value = unknown> = FieldOf<'pick' | 'picks', PickOptions, Key, Value>

export type Field<Key = string, Value = unknown> =
  | FieldOf<'text', TextOptions, Key, Value>
  | PickField<Key, Value>
  | FieldOf<'date', DateOptions, Key, Value>
  | FieldOf<'time', TypedOptions, Key, Value>
  | FieldOf<'shown', ShownOptions, Key, Value>

export const text = <Key extends string>(key: Key, label: string, options: TextOptions = {}) =>
  ({ kind: 'text', key, label, options, blank: '' }) as Field<Key, string>

/** A pick list for one option. */
export const pick = <Key extends string>(key: Key, label: string, options: PickOptions) =>
  ({ kind: 'pick', key, label, options, blank: null }) as Field<Key, Id | null>

/** A pick list for several options. */
export const picks = <Key extends string>(key: Key, label: string, options: PickOptions) =>
  ({ kind: 'picks', key, label, options, blank: [] as Id[] }) as Field<Key, Id[]>

/** A date, saved as "YYYY-MM-DD". */
export const date = <Key extends string>(key: Key, label: string, options: DateOptions = {}) =>
  ({ kind: 'date', key, label, options, blank: null }) as Field<Key, string | null>

/** A time of day, saved as "HH:mm". */
export const time = <Key extends string>(key: Key, label: string, options: TypedOptions = {}) =>
  ({ kind: 'time', key, label, options, blank: null }) as Field<Key, string | null>

/** Text that cannot be edited. */
export const shown = (label: string, options: ShownOptions) =>
  ({ kind: 'shown', key: label, label, options, blank: null }) as Field<never, null>

/** An event for the form around a quick-add form. */
export type HostEvent = readonly [name: string, payload?: unknown]
export type Report = (record: StoredRecord | null, page: string, isSaved: boolean) => HostEvent[]

/** Reports the id of the new record, or `closed` if there is none. */
export const idOr =
  (saved: string, closed: string): Report =>
  (record) =>
    record ? [[saved, record.id]] : [[closed]]

/** Reports the id of the new record if there is one, and then `closed`. */
export const idAnd =
  (saved: string, closed: string): Report =>
  (record) =>
    record ? [[saved, record.id], [closed]] : [[closed]]

/** Reports the new record, or `closed` if there is none. */
export const recordOr =
  (saved: string, closed: string): Report =>
  (record) =>
    record ? [[saved, record]] : [[closed]]

/** Reports only `closed`. The surrounding form then reloads its options. */
export const closing =
  (closed: string): Report =>
  () => [[closed]]

type ValuesOf<F extends Field> = { [One in F as One['key']]: One['blank'] }

/** The definition of a form. Its functions receive the values by the keys of its fields. */
export interface FormOf<F extends Field, Values = ValuesOf<F>> {
  heading: string
  fields: F[]
  /**
   * The labels of the buttons. By default, "Add" or "Update", and "Cancel". `back` adds a second "Cancel"
   * button above the fields.
   */
  buttons?: [save: string, cancel: string, back?: string]

  /** Whether the form can be saved. By default, the first text field has to be filled in. */
  ready?(values: Values): boolean
  /** Disables the button while a field shows an error. */
  locksOnMessage?: boolean
  /** Returns what is missing, if the name is free. The user sees it in a notice, and nothing is saved. */
  lacks?(values: Values, given: Given): string | null
  /**
   * Returns the address that finds or counts records with the same name, or null if there is nothing to
   * check. A count cannot find a record whose response was lost, so such forms also need `find`.
   */
  check?(values: Values, given: Given): string | null
  /** Whether a record really has the same name, for addresses that also return others. */
  isNamesake?(record: StoredRecord, values: Values): boolean
  /** Whether a record cannot keep its own name, because the check also finds the record itself. */
  refusesOwnName?: boolean
  /** Whether the name is checked before the fields are validated. */
  checksFirst?: boolean
  /** The message for a name that is taken, and where it appears. */
  taken?: string | ((values: Values) => string)
  takenIn?: 'notice' | 'popup' | 'toast'
  /** Clears a name that is taken. A key names the field to clear, if it is not the first text field. */
  dropsTaken?: boolean | keyof Values

  /** Returns the values of fields that the saved record holds in a different form. */
  values?(stored: Record<string, unknown>): Partial<Values>
  /** Returns the initial values beside a pick list, from the properties that the surrounding form passes. */
  preset?(host: Record<string, unknown>): Partial<Values>
  /** Where new records are sent, if not to the table's own address. */
  address?: string
  /**
   * Returns the saved records that look like a new one. By default, `check` or the master's list finds them.
   */
  find?(sent: Record<string, unknown>): Promise<StoredRecord[]>
  /**
   * Returns the records that existed before the new one. If they are unknown and `find` returns a record, the
   * user is asked to check whether it is the new one.
   */
  known?(): readonly { id: Id }[] | undefined
  /** Returns the record to send. By default, it consists of the fields and, for a new record, the entity. */
  record?(values: Values, given: Given): Record<string, unknown>
  /** Returns the saved record, if it is not in the `data` of the response. */
  stored?(answer: Record<string, unknown>): StoredRecord | null
  /** Runs in the background after a record was saved. Failures are only logged. */
  follows?(values: Values, given: Given): Promise<unknown>
  /** Whether a popup shows why the server rejected the record, for responses without an error status. */
  rejectedInPopup?: boolean
  /**
   * The messages after saving and after a failure. By default, they name the record and the reason. An empty
   * `success` shows none.
   */
  success?: string
  failure?: string

  /** When to go back in the browser's history instead of opening the list. */
  stepsBack?: 'always' | 'after cancelling'
  /** Returns the events for a surrounding form. A form without it never opens beside a pick list. */
  report?: Report
  /** Whether the form keeps its entries while it is closed beside a pick list. */
  staysFilled?: boolean
  /** When a form that keeps its entries clears the name. */
  empties?: 'after a save' | 'always'
}

/** A form as the master engine uses it, whatever its fields. */
export type FormDefinition = AnyForm & Required<Pick<AnyForm, 'record'>>
type AnyForm = FormOf<Field, Record<string, unknown>>

/** Defines a form whose functions know the keys and types of its fields. */
export const form = <F extends Field>(definition: FormOf<F>) =>
  ({ record: plainRecord, ...definition }) as unknown as FormDefinition

const plainRecord: FormDefinition['record'] = (values, { id, entity }) =>
  id ? values : { ...values, entity }

// ── Workbook uploads ─────────────────────────────────────────────────────────────────────────────

export interface UploadColumn {
  heading: string
  /** The field in which the value is saved. One column has to fill the field `name`. */
  field: string
  /** Whether the sheet must have this column, with a value in every row. */
  required?: boolean
  /** Set if the column contains the name of the record that the row belongs to. */
  parent?: {
    table: string
    /** The message for rows whose parent was not found. Without it, they are sent anyway. */
    missing?: string
    /** Converts the parent's id to the value that is saved. */
    value?: (id: Id | null) => unknown
    /**
     * Set if rows are also sent without a parent: the message for those whose parent is unknown. Its name is
     * then also found if only capitals or outer spaces differ.
     */
    unknown?: string
  }
  /**
   * Set if the column contains the names of other records, separated by commas. Rows with unknown names are
   * not sent. Only `blank` columns can be empty. For sub-departments, `within` is the heading of their
   * departments.
   */
  named?: { table: string; single?: boolean; blank?: boolean; within?: string }
}

export interface Upload {
  /** The columns of the first sheet. */
  columns: UploadColumn[]
  /** An address that accepts lists of records. Without it, rows are sent like records from the add form. */
  address?: string
  /**
   * Whether the add form uses this address if the server does not know its own. Only for an `address` that
   * saves all fields of the form.
   */
  takesForm?: boolean
  /**
   * Returns the record to send for a row if there is no `address`, or if the server does not know it.
   * `entries` contains the records of the `named` tables.
   */
  record?: (fields: Record<string, unknown>, given: Given) => object
  taken: string
  done: string
}
