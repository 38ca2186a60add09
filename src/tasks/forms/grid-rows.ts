import { isMandatory } from '@/kit/answers/answer-lines'
import { numberFault, plainNumber } from '@/kit/values/numbers'
import type { FieldLine } from '../checklists/form-lines'
import type { FormField, StoredRow } from './master-form'

/** Who has made a row, and when. */
export interface Stamp {
  updated_by: string
  updated_at: string
  updated_time: string
}

/** A row that is being filled in. */
export interface GridLine {
  /** Its place among the rows that were read; null for a new line. */
  place: number | null
  /** Its place when it was last sent. */
  sentTo?: number
  /** What it was when it was read or made. */
  row: StoredRow
  /** What has been entered since, by the id of its field. */
  entered: Record<string, string>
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

export const newLine = (fields: Fields, stamp: Stamp): GridLine => ({
  place: null,
  row: blankRow(fields, stamp),
  entered: {},
})

export const readLines = (rows: readonly StoredRow[]): GridLine[] =>
  rows.map((row, place) => ({ place, row, entered: {} }))

const before = ({ row, place }: GridLine, id: number) => String(row[`${id}_${place}`] ?? row[id] ?? '')

/** What a cell shows. */
export const textIn = (line: GridLine, id: number) => line.entered[id] ?? before(line, id)

/** What a cell asks, as its field was when the row was made; a row can be older than the field. */
export function questionOf({ row }: GridLine, field: FormField): FieldLine {
  const { id, field_name } = field
  if (!(`${id}_field_type` in row)) return field
  return {
    field_name,
    field_type: row[`${id}_field_type`] as FieldLine['field_type'],
    option_list: row[`${id}_option_list`] as FieldLine['option_list'],
    yes_no: row[`${id}_yes_no`] as FieldLine['yes_no'],
    optional_or_mad: row[`${id}_optional_or_mad`] as FieldLine['optional_or_mad'],
  }
}

/** What was entered, without that which was taken back. Once it has been sent, the back end may hold it all the same. */
const changesOf = (line: GridLine) =>
  Object.entries(line.entered).filter(
    ([id, text]) => line.sentTo !== undefined || text !== before(line, Number(id)),
  )

/** Whether a line holds something that is not stored. */
export const isChanged = (line: GridLine) => changesOf(line).length > 0

/** Whether a line has to be stored. */
const isWritten = (line: GridLine) => line.place === null || isChanged(line)

/** What is wrong with a cell, in words for its user; what was stored as a number before is not judged. */
export function faultIn(line: GridLine, field: FormField): string {
  const question = questionOf(line, field)
  const text = textIn(line, field.id)
  if (!text) return isMandatory(question) ? 'Field is required' : ''
  return question.field_type === 'Numeric' ? numberFault(line.entered[field.id], { negative: true }) : ''
}

/** The first cell that keeps the lines from being stored. Rows that nobody has touched may stay as they are. */
export function firstFault(fields: Fields, lines: readonly GridLine[]) {
  for (const [index, line] of lines.entries()) {
    if (!isWritten(line)) continue
    const field = fields.find((one) => faultIn(line, one))
    if (field) return { index, id: field.id }
  }
  return undefined
}

/** Numeric fields keep whole numbers; a text that begins with none counts as no answer. */
function storedValue(type: unknown, typed: unknown) {
  if (type !== 'Numeric') return typed
  const number = Number.parseInt(plainNumber(String(typed)), 10)
  return Number.isNaN(number) ? null : number
}

/** Writes lines as rows for a place, with the fields that the form has got since they were made. */
function rowWriter(fields: Fields, stamp: Stamp) {
  const blank = blankRow(fields, stamp)
  return (line: GridLine, place: number): StoredRow => {
    const row = { ...blank, ...line.row }
    const entered = Object.fromEntries(changesOf(line))
    for (const { id } of fields) {
      const typed = entered[id] ?? line.row[`${id}_${line.place}`] ?? row[id]
      delete row[`${id}_${line.place}`]
      row[id] = storedValue(row[`${id}_field_type`], typed)
      row[`${id}_${place}`] = typed
    }
    return row
  }
}

const STAMP = ['updated_by', 'updated_at', 'updated_time']

/** Rows are told apart by their place and by who has made them when; older ones may lack that. */
const isSame = (row: StoredRow, stored?: StoredRow) =>
  stored !== undefined && STAMP.every((key) => row[key] === undefined || row[key] === stored[key])

/** The place at which the row of a line is stored; -1 when it isn't. */
function placeIn(stored: readonly StoredRow[], { row, place, sentTo }: GridLine): number {
  const expected = sentTo ?? place ?? -1
  return isSame(row, stored[expected]) ? expected : -1
}

/**
 * All rows to store, and where the new and changed lines stand among them. Others may have filled in the form since the
 * lines were read: `stored` are its rows as they are now. These keep their places and get only the cells that were changed
 * here; new lines follow them.
 */
export function rowsToStore(
  fields: Fields,
  lines: readonly GridLine[],
  stored: readonly StoredRow[],
  stamp: Stamp,
): { rows: StoredRow[]; places: Map<GridLine, number> } {
  const all = readLines(stored)
  const places = new Map<GridLine, number>()
  for (const line of lines.filter(isWritten)) {
    const place = placeIn(stored, line)
    places.set(line, place < 0 ? all.length : place)
    if (place < 0) all.push(line)
    else all[place]!.entered = Object.fromEntries(changesOf(line))
  }
  return { rows: all.map(rowWriter(fields, stamp)), places }
}

/** The lines that somebody has written over who had read the rows before: they are gone, or as they were. */
export const linesLost = (lines: readonly GridLine[], stored: readonly StoredRow[]) =>
  lines.filter((line) => {
    const place = placeIn(stored, line)
    if (place < 0) return true
    const now = { place, row: stored[place]!, entered: {} }
    return Object.entries(line.entered).some(([id, text]) => {
      const former = before(line, Number(id))
      return text !== former && before(now, Number(id)) === former
    })
  })
