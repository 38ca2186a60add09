import { isMandatory } from '@/kit/answers/answer-lines'
import { isBlank } from '@/kit/values/ids'
import type { FormField } from './master-form'

/**
 * A row as a form keeps it. For every field it holds under the field's id the value, under the id and the row's place
 * what was typed, and how the field was when the row was made.
 */
export type StoredRow = Record<string, unknown>

/** Who has made a row, and when. */
export interface Stamp {
  updated_by: string
  updated_at: string
  updated_time: string
}

/** A row that is being filled in. */
export interface GridLine {
  /** Its place among the stored rows; null until it is stored. */
  place: number | null
  /** The place at which a new line was sent. */
  sentTo?: number
  /** What it was when it was read or made. */
  row: StoredRow
  /** What its cells hold, by the id of their field. */
  cells: Record<string, unknown>
}

type Fields = readonly FormField[]

const split = (choices: string | string[] | null) =>
  typeof choices === 'string' ? choices.split(',') : choices

const blankRow = (fields: Fields, stamp: Stamp): StoredRow =>
  Object.assign(
    {},
    ...fields.map(({ id, field_type, option_list, yes_no, optional_or_mad }) => ({
      [id]: '',
      [`${id}_field_type`]: field_type,
      [`${id}_option_list`]: split(option_list),
      [`${id}_optional_or_mad`]: optional_or_mad,
      [`${id}_yes_no`]: split(yes_no),
      [`${id}_date_menu`]: '',
      [`${id}_id`]: `${id}_0`,
    })),
    stamp,
  )

const typedAt = (row: StoredRow, id: number, place: number | null) => row[`${id}_${place}`] ?? row[id] ?? ''

const lineOf = (fields: Fields, row: StoredRow, place: number | null): GridLine => ({
  place,
  row,
  cells: Object.fromEntries(fields.map(({ id }) => [id, typedAt(row, id, place)])),
})

export const newLine = (fields: Fields, stamp: Stamp) => lineOf(fields, blankRow(fields, stamp), null)

/** The stored rows, each with the fields that the form has got since. */
export function readLines(fields: Fields, rows: readonly StoredRow[], stamp: Stamp): GridLine[] {
  const blank = blankRow(fields, stamp)
  return rows.map((row, place) => lineOf(fields, { ...blank, ...row }, place))
}

/** What a cell asks, as its field was when the row was made. */
export const questionOf = ({ row }: GridLine, { id, field_name }: FormField) => ({
  field_name,
  field_type: String(row[`${id}_field_type`]),
  option_list: row[`${id}_option_list`] as string[] | null,
  yes_no: row[`${id}_yes_no`] as string[] | null,
  optional_or_mad: row[`${id}_optional_or_mad`] as FormField['optional_or_mad'],
})

const changedFields = (fields: Fields, { place, row, cells }: GridLine) =>
  fields.filter(({ id }) => String(cells[id] ?? '') !== String(typedAt(row, id, place)))

/** Whether a line holds something that is not stored. */
export const isChanged = (fields: Fields, line: GridLine) => changedFields(fields, line).length > 0

/** The first cell that has to be filled in before the lines can be stored. Rows that nobody has touched may lack it. */
export function firstMissing(fields: Fields, lines: readonly GridLine[]) {
  for (const [index, line] of lines.entries()) {
    const field = fields.find((one) => isBlank(line.cells[one.id]) && isMandatory(questionOf(line, one)))
    if (field && (line.place === null || isChanged(fields, line))) return { index, id: field.id }
  }
  return undefined
}

/** Numeric fields keep whole numbers; a text that begins with none counts as no answer. */
function storedValue(type: unknown, typed: unknown) {
  if (type !== 'Numeric') return typed
  const number = Number.parseInt(String(typed), 10)
  return Number.isNaN(number) ? null : number
}

function filledRow(fields: Fields, { row, cells }: GridLine, place: number): StoredRow {
  const filled = { ...row }
  for (const { id } of fields) {
    filled[id] = storedValue(row[`${id}_field_type`], cells[id])
    filled[`${id}_${place}`] = cells[id]
  }
  return filled
}

/** The lines that come behind the rows that are stored. */
const linesBehind = (rows: readonly StoredRow[], lines: readonly GridLine[]) =>
  lines.filter(({ place }) => place === null || place >= rows.length)

/**
 * All rows to store. Others may have filled in the form since the lines were read: `stored` are its rows as they are now.
 * These keep their places and get only the cells that were changed here; new lines follow them.
 */
export function rowsToStore(
  fields: Fields,
  lines: readonly GridLine[],
  stored: readonly StoredRow[],
  stamp: Stamp,
): StoredRow[] {
  const lineAt = new Map(lines.map((line) => [line.place, line]))
  const kept = readLines(fields, stored, stamp).map((now, place) => {
    const line = lineAt.get(place)
    if (line) for (const { id } of changedFields(fields, line)) now.cells[id] = line.cells[id]
    return filledRow(fields, now, place)
  })
  const added = linesBehind(stored, lines).map((line, index) =>
    filledRow(fields, line, stored.length + index),
  )
  return [...kept, ...added]
}

/** Notes where new lines are about to be stored. */
export const markSent = (lines: readonly GridLine[], stored: readonly StoredRow[]) =>
  linesBehind(stored, lines).forEach((line, index) => (line.sentTo = stored.length + index))

const STAMP = ['updated_by', 'updated_at', 'updated_time']

/** After a save without an answer: new lines that are stored all the same take their places, and don't follow again. */
export function findSent(lines: readonly GridLine[], stored: readonly StoredRow[]): void {
  for (const line of lines) {
    const row = line.place === null && line.sentTo !== undefined && stored[line.sentTo]
    if (row && STAMP.every((key) => row[key] === line.row[key])) {
      Object.assign(line, { place: line.sentTo, row })
    }
  }
}
