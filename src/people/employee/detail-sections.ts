/*
 * Describes the lists of details within an employee's record as data: their titles, their columns
 * and the setting that governs them. The keys of `detailSections` become `DETAIL_LISTS`, which
 * `employeeForm` walks to copy the saved rows of a record. Where a list is empty, it usually asks
 * `blankRow` for a first row, which is derived from the same columns. A change to a column
 * therefore reaches both the description of the section and the new rows.
 */
import type { RowColumn } from '@/kit/fields/RowList.vue'
import type { FieldSetting } from './field-settings'

/** Lists of details that are saved as part of an employee's record. */
export type DetailList =
  | 'statutory_info'
  | 'documents'
  | 'experience'
  | 'increment_details'
  | 'investment_declaration'
  | 'bank_details'

/**
 * Keyed by the `value` of the columns. Loaded rows are copied whole, so they may hold other keys
 * too.
 */
export type DetailRow = Record<string, unknown>

export interface DetailSection {
  title: string
  columns: readonly RowColumn[]
  /** The tenant's setting that shows or hides the section. */
  setting?: FieldSetting
  /** Whether rows cannot be added or removed. An empty list can still get its first row. */
  fixed?: boolean
}

const STATUTORY_KINDS = [
  'PAN',
  'Aadhaar',
  'Provident Fund',
  'Employee State Insurance',
  'Professional Tax',
  'Driving Licence',
  'Passport',
]

/**
 * Serves the kinds that need just a key and a label. Columns of kind "choice" and "area" are
 * written out because they carry `items` or `lines`.
 */
const column = (kind: 'text' | 'files', value: string, text: string): RowColumn => ({ kind, value, text })
/**
 * `follows` is the `value` of another date column in the same list, the start of the period:
 * "expdt" follows "startfrom".
 */
const dateColumn = (value: string, text: string, follows?: string): RowColumn => ({
  kind: 'date',
  value,
  text,
  follows,
})

/**
 * The `value` of a column is the key in the saved rows, so renaming one detaches it from data
 * already stored.
 */
export const detailSections: Record<DetailList, DetailSection> = {
  statutory_info: {
    title: 'Statutory registrations',
    columns: [
      { kind: 'choice', value: 'statutoryname', text: 'Name', items: STATUTORY_KINDS },
      column('text', 'regno', 'Registration No'),
      column('text', 'expir', 'Expiry if relevant'),
      column('files', 'attachments_upload', 'Document Upload'),
    ],
  },
  documents: {
    setting: 'documents',
    title: 'Documents',
    columns: [
      column('text', 'docname', 'Document Name'),
      column('text', 'docno', 'Document No'),
      dateColumn('startfrom', 'Start from'),
      dateColumn('expdt', 'Expiry date', 'startfrom'),
      column('files', 'attachments_upload1', 'Document Upload'),
    ],
  },
  experience: {
    setting: 'experience',
    title: 'Previous employment',
    columns: [
      column('text', 'compname', 'Company Name'),
      dateColumn('compfdt', 'From Date'),
      dateColumn('comptdt', 'To Date', 'compfdt'),
      column('text', 'role', 'Designation'),
      { kind: 'area', value: 'rolebrief', text: 'Designation in brief', lines: 2 },
    ],
  },
  increment_details: {
    setting: 'increment_details',
    title: 'Increments, training and reprimands',
    fixed: true,
    columns: [
      dateColumn('last_increment', 'Last Increment Date'),
      column('text', 'last_increment_amount', 'Last Increment Amount'),
      dateColumn('last_promotion_dt', 'Last Promotion Date'),
      column('text', 'next_promotion_due', 'Next Promotion Due On'),
      dateColumn('last_training_dt', 'Last Training Date'),
      column('text', 'training_due_on', 'Training Due On'),
      column('text', 'reason', 'Reason'),
      dateColumn('reprimanded_from', 'Reprimanded From'),
      dateColumn('reprimanded_to', 'Reprimanded To', 'reprimanded_from'),
    ],
  },
  investment_declaration: {
    setting: 'investment_declaration',
    title: 'Investment declarations',
    columns: [
      column('text', 'policyname', 'Policy Name'),
      dateColumn('policysdt', 'Start Date'),
      dateColumn('policyedt', 'End Date', 'policysdt'),
      column('text', 'policyamount', 'Amount'),
    ],
  },
  bank_details: {
    setting: 'bank_details',
    title: 'Bank accounts',
    columns: [
      column('text', 'bankname', 'Bank Name'),
      column('text', 'accno', 'Account No'),
      column('text', 'ifsc', 'IFSC code'),
    ],
  },
}

/**
 * The cast is needed because `Object.keys` returns `string[]`.
 */
export const DETAIL_LISTS = Object.keys(detailSections) as DetailList[]

/**
 * Dates and choices start as null. All these values count as not entered in `isFilled`.
 */
const empty = ({ kind }: RowColumn) => {
  if (kind === 'files') return []
  return kind === 'text' || kind === 'area' ? '' : null
}

/**
 * For "bank_details" this gives `{ bankname: '', accno: '', ifsc: '' }`. Each call builds a new
 * object with new arrays, so rows can be edited independently.
 */
export const blankRow = (list: DetailList): DetailRow =>
  Object.fromEntries(detailSections[list].columns.map((column) => [column.value, empty(column)]))

/** Whether anything has been entered in a row. */
export const isFilled = (row: DetailRow) =>
  Object.values(row).some((value) => (Array.isArray(value) ? value.length > 0 : Boolean(value)))
