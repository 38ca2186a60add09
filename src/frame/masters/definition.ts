import type { AxiosInstance } from 'axios'
import type { Component } from 'vue'
import type { Id } from '@/kit/values/ids'
import type { ActivityTexts } from '@/kit/dialogs/ActivityDialogs.vue'
import type { Column as ListColumn } from '@/kit/lists/record-rows'
import type { Given } from './given'
import type { MasterScreens } from './master-screens'

/** A record as the back end stores it. */
export type StoredRecord = Record<string, unknown> & { id: number }

// ── Lists ────────────────────────────────────────────────────────────────────────────────────────

export type Column = ListColumn<StoredRecord>

/** A heading and the record field under it. The list adds "S.No" and "Action"; a workbook holds what it is given. */
export const column = (text: string, value: string): Column => ({ text, value })
export const SERIAL_NUMBER = column('S.No', 'sno')

export interface MasterDefinition extends MasterScreens {
  /** Heading of the list, and one record in the middle of a sentence: "Add region". */
  title: string
  one: string
  /** Name of the table: its address, and the wrapper of its records unless `wrapper` says otherwise. */
  table: string
  wrapper?: string
  client: AxiosInstance
  columns: Column[]
  /** Columns of the inactive list, where they differ. */
  inactiveColumns?: Column[]
  /** The field that names a record in questions; the first column's by default. */
  naming?: string
  /** Whether a record can neither be edited nor inactivated. */
  isProtected?(record: StoredRecord): boolean
  /** Address of the list. One that is the same for both is read once, and its records tell whether they are active. */
  list(active: boolean, given: Given): string
  /** No single record can be read: its form opens with the row of the list. */
  listedOnly?: boolean
  /** What the list shows of the rows that were read; all of them by default. */
  rows?(read: StoredRecord[]): StoredRecord[]
  /** Further pages that add records. */
  moreAdds?: { text: string; path: string }[]
  /** Workbook of the list; without columns of its own it holds the tab in view. */
  export?: { file: string; columns?: Column[] }
  /** What inactivating a record ends, said in the question before it: "3 users lose its pages." */
  ends?(id: Id): Promise<string>
  /** What is said after a change of activity: in a toast, or in a popup that must be closed. */
  changed: { inactivate: string; activate: string; in: 'toast' | 'popup' }
  /** The name of the second tab and the questions before a change of activity, where they have words of their own. */
  words?: { inactive: string; questions: Record<'inactivate' | 'activate', ActivityTexts> }

  /** A form without a page of its own opens over the list. */
  add?: FormDefinition
  edit?: FormDefinition
  upload?: Upload
}

/** What the forms of a master need; a list of its own needs no more of the definition. */
export type FormsOfMaster = Pick<
  MasterDefinition,
  'one' | 'table' | 'wrapper' | 'client' | 'places' | 'add' | 'edit'
> &
  Partial<Pick<MasterDefinition, 'list' | 'listedOnly' | 'rows'>>

/** A master of a group that fills in some things for its members; what a member says itself goes before that. */
export type MemberOf<Filled extends keyof MasterDefinition> = Omit<MasterDefinition, Filled> &
  Partial<Pick<MasterDefinition, Filled>>

// ── Forms ────────────────────────────────────────────────────────────────────────────────────────

interface FieldOptions {
  placeholder?: string
  hint?: string
  /** Message under the field while it is empty; a field without one may stay empty. */
  required?: string
  /** Takes the whole width where a form has two columns. */
  wide?: boolean
}

interface TypedOptions extends FieldOptions {
  /** A further rule: true, or the message under the field. */
  rule?: (value: string | null, values: Record<string, unknown>) => true | string
}

interface DateOptions extends TypedOptions {
  /** The day can only be picked. */
  picked?: boolean
  /** The field with the day before which this one cannot lie. */
  follows?: string
}

interface TextOptions extends TypedOptions {
  /** Lets keys through or stops them, like `alphaNuemericSpace`. */
  keys?: (event: KeyboardEvent) => void
  /** Blanks around the text are typed but never kept. */
  trimmed?: boolean
  /** The text can be read and is sent, but not changed. */
  readonly?: boolean
  /** What other fields become while this one is typed. */
  fills?: (text: string) => Record<string, unknown>
}

interface PickOptions extends FieldOptions {
  /**
   * Entries of a fixed list, or the address that answers them. It can follow from other fields: while it is
   * empty there is nothing to choose, and when it changes the choice is made anew.
   */
  from: Record<string, unknown>[] | ((given: Given, values: Record<string, unknown>) => string)
  /** Field of an entry that is shown, and field that is kept. */
  shows?: string
  keeps?: string
  /** It may stay empty although it is `required` while there is nothing to choose. */
  unlessNone?: boolean
  /** The form that adds a missing entry, the events by which it reports, and the screen whose right it needs. */
  quickAdd?: { form: Component; saved: string; closed: string; adds: string; code: string }
}

interface ShownOptions extends FieldOptions {
  /** The text of a field that only repeats what others hold. */
  text: (values: Record<string, unknown>) => string
}

interface FieldOf<Kind, Options, Key, Value> {
  kind: Kind
  key: Key
  label: string
  options: Options
  /** What the field starts with. */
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

/** One entry of a list. */
export const pick = <Key extends string>(key: Key, label: string, options: PickOptions) =>
  ({ kind: 'pick', key, label, options, blank: null }) as Field<Key, Id | null>

/** Several entries of a list. */
export const picks = <Key extends string>(key: Key, label: string, options: PickOptions) =>
  ({ kind: 'picks', key, label, options, blank: [] as Id[] }) as Field<Key, Id[]>

/** A day, kept as "YYYY-MM-DD". */
export const date = <Key extends string>(key: Key, label: string, options: DateOptions = {}) =>
  ({ kind: 'date', key, label, options, blank: null }) as Field<Key, string | null>

/** A time of day, kept as "HH:mm". */
export const time = <Key extends string>(key: Key, label: string, options: TypedOptions = {}) =>
  ({ kind: 'time', key, label, options, blank: null }) as Field<Key, string | null>

/** A text that cannot be changed. */
export const shown = (label: string, options: ShownOptions) =>
  ({ kind: 'shown', key: label, label, options, blank: null }) as Field<never, null>

/** What a quick-add form tells the form around it: events with their payloads, in this order. */
export type HostEvent = readonly [name: string, payload?: unknown]
export type Report = (record: StoredRecord | null, page: string, isSaved: boolean) => HostEvent[]

/** The new record's id, or word that the form is done. */
export const idOr =
  (saved: string, closed: string): Report =>
  (record) =>
    record ? [[saved, record.id]] : [[closed]]

/** The new record's id, and in any case word that the form is done. */
export const idAnd =
  (saved: string, closed: string): Report =>
  (record) =>
    record ? [[saved, record.id], [closed]] : [[closed]]

/** The whole new record, or word that the form is done. */
export const recordOr =
  (saved: string, closed: string): Report =>
  (record) =>
    record ? [[saved, record]] : [[closed]]

/** Only word that the form is done; the host reads its list again. */
export const closing =
  (closed: string): Report =>
  () => [[closed]]

type ValuesOf<F extends Field> = { [One in F as One['key']]: One['blank'] }

/** A form whose functions know its fields by name. */
export interface FormOf<F extends Field, Values = ValuesOf<F>> {
  heading: string
  fields: F[]
  /** "Add" and "Cancel" on an add form, "Update" and "Cancel" on an edit form; some have a way back on top as well. */
  buttons?: [save: string, cancel: string, back?: string]

  /** Whether saving goes ahead at all; by default once the name, the first text field, holds something. */
  ready?(values: Values): boolean
  /** Nothing can be saved while a field shows a message. */
  locksOnMessage?: boolean
  /** What is still missing once the name is free; it is said in a notice, and nothing is written. */
  lacks?(values: Values, given: Given): string | null
  /**
   * Address that answers the records which already bear the name, or how many they are; null when there is nothing to
   * ask. A number finds no lost record: that takes `find`.
   */
  check?(values: Values, given: Given): string | null
  /** Which of the records answered bear the name, where the address answers others as well. */
  isNamesake?(record: StoredRecord, values: Values): boolean
  /** A record under edit cannot keep its name: the look-up finds the record itself, and that counts. */
  refusesOwnName?: boolean
  /** The name is looked up before the fields are validated. */
  checksFirst?: boolean
  /** What is said of a taken name, and where. */
  taken?: string | ((values: Values) => string)
  takenIn?: 'notice' | 'popup' | 'toast'
  /** A taken name is taken out of its field; the key says which, where that is not the first text field. */
  dropsTaken?: boolean | keyof Values

  /** What the fields start with on an edit form, where the stored record holds it otherwise. */
  values?(stored: Record<string, unknown>): Partial<Values>
  /** What they start with beside a pick list, from the properties that the form around it hands over. */
  preset?(host: Record<string, unknown>): Partial<Values>
  /** Where a new record is sent, when that is not the table. */
  address?: string
  /** Finds all records that look like a new one, where no look-up of names answers them. */
  find?(sent: Record<string, unknown>): Promise<StoredRecord[]>
  /**
   * Those that were there before; without it, or while they are not read, the user is told to look where `find` shows one.
   */
  known?(): readonly { id: Id }[] | undefined
  /** The record that is written; by default what the fields hold, and the entity of a new record. */
  record?(values: Values, given: Given): Record<string, unknown>
  /** The stored record, where it is not the answer's `data`. */
  stored?(answer: Record<string, unknown>): StoredRecord | null
  /** What follows from a record that has been stored; nobody waits for it, and its failure is only logged. */
  follows?(values: Values, given: Given): Promise<unknown>
  /** Why the back end has refused a record that it answers without an error. */
  refusal?(answer: Record<string, unknown>): string | null
  /** Toasts after a save, by default the name of what was saved, and after a failed one; an empty text is none. */
  success?: string
  failure?: string

  /** The page goes one step back in the browser's history instead of to the list. */
  stepsBack?: 'always' | 'after cancelling'
  /** For forms that other forms show beside a pick list; a form without it is always a page. */
  report?: Report
  /** Such a form keeps what was entered until it is shown again; all others start empty. */
  staysFilled?: boolean
  /** When a form that stays filled empties its name. */
  empties?: 'after a save' | 'always'
}

/** A form as the engine reads it, whatever its fields. */
export type FormDefinition = AnyForm & Required<Pick<AnyForm, 'record'>>
type AnyForm = FormOf<Field, Record<string, unknown>>

/** Takes the names and values of the fields over into the functions of the form. */
export const form = <F extends Field>(definition: FormOf<F>) =>
  ({ record: plainRecord, ...definition }) as unknown as FormDefinition

const plainRecord: FormDefinition['record'] = (values, { id, entity }) =>
  id ? values : { ...values, entity }

// ── Workbook uploads ─────────────────────────────────────────────────────────────────────────────

export interface Upload {
  /** Headings that the first sheet must have, with a value in every row. The first but the parent's names the records. */
  headings: string[]
  /** Further headings, each with a field of the same name. */
  optional?: string[]
  /** Takes many records at once; without it each row is created like a record of the add form. */
  address?: string
  /** The record of a row where the service does not know that address. Its `entries` are those of the `named` tables. */
  record?: (fields: Record<string, unknown>, given: Given) => object
  /** The record that the row belongs to, found by its name. */
  parent?: {
    heading: string
    /** Table of the parents. */
    table: string
    field: string
    /** Said of rows whose parent is not found; without it they are sent all the same. */
    missing?: string
    /** The parent's id as the record holds it. */
    value?: (id: Id | null) => unknown
  }
  /**
   * Columns that hold names of other records, several separated by commas; a row with an unknown one is not sent. Only a
   * `blank` one needs no value. Sub-departments are looked for `within` the departments under another heading.
   */
  named?: {
    heading: string
    table: string
    field: string
    single?: boolean
    blank?: boolean
    within?: string
  }[]
  taken: string
  done: string
}
