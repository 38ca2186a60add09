import { isMandatory } from '@/kit/answers/answer-lines'
import { numberFault, plainNumber } from '@/kit/values/numbers'
import type { FieldLine } from '../checklists/form-lines'
import type { FormField, StoredRow } from './master-form'

/** Who created a row, and when. */
export interface Stamp {
  updated_by: string
  updated_at: string
  updated_time: string
}

/** A row that is being filled in. */
export interface GridLine {
  /** Its position among the loaded rows, or null for a new line. */
  place: number | null
  /** Its position when it was last sent. */
  sentTo?: number
  /** The row as it was loaded or created. */
  row: StoredRow
  /** The text entered since, by field id. */
  entered: Record<string, string>
  /** Whether Enter has added the line. It is only saved if something is entered. */
  isSpare?: boolean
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

/** Returns the text that a cell shows. */
export const textIn = (line: GridLine, id: number) => line.entered[id] ?? before(line, id)

/**
 * Returns the field as it was when the row was created, but with its current options. A field that was added
 * after the row is returned as it is now.
 */
export function questionOf({ row }: GridLine, field: FormField): FieldLine {
  const { id, field_name, field_type, option_list, yes_no } = field
  if (!(`${id}_field_type` in row)) return field
  if (row[`${id}_field_type`] === field_type)
    return {
      field_name,
      field_type,
      option_list,
      yes_no,
      optional_or_mad: row[`${id}_optional_or_mad`] as FieldLine['optional_or_mad'],
    }
  return {
    field_name,
    field_type: row[`${id}_field_type`] as FieldLine['field_type'],
    option_list: row[`${id}_option_list`] as FieldLine['option_list'],
    yes_no: row[`${id}_yes_no`] as FieldLine['yes_no'],
    optional_or_mad: row[`${id}_optional_or_mad`] as FieldLine['optional_or_mad'],
  }
}

/**
 * Returns the entries that differ from the saved row. Once a line has been sent, all entries count, because
 * the server may have saved an earlier one.
 */
const changesOf = (line: GridLine) =>
  Object.entries(line.entered).filter(
    ([id, text]) => line.sentTo !== undefined || text !== before(line, Number(id)),
  )

/** Whether a line has unsaved entries. */
export const isChanged = (line: GridLine) => changesOf(line).length > 0

/** Whether a line has to be saved. */
const isWritten = (line: GridLine) => line.place === null || isChanged(line)

/** Returns what is wrong with a cell, or an empty string. Numbers that are already saved are accepted. */
export function faultIn(line: GridLine, field: FormField): string {
  const question = questionOf(line, field)
  const text = textIn(line, field.id)
  if (!text) return isMandatory(question) ? 'Field is required' : ''
  return question.field_type === 'Numeric' ? numberFault(line.entered[field.id], { negative: true }) : ''
}

/** Returns the first cell that prevents saving. Unchanged rows are not checked. */
export function firstFault(fields: Fields, lines: readonly GridLine[]) {
  for (const [index, line] of lines.entries()) {
    if (!isWritten(line)) continue
    const field = fields.find((one) => faultIn(line, one))
    if (field) return { index, id: field.id }
  }
  return undefined
}

/** Returns the value to save. Numeric fields keep the whole number at the start of the text, or null. */
function storedValue(type: unknown, typed: unknown) {
  if (type !== 'Numeric') return typed
  const number = Number.parseInt(plainNumber(String(typed)), 10)
  return Number.isNaN(number) ? null : number
}

/** Returns a function that builds the row to save at a position, including fields added after the row. */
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

/** Whether two rows have the same author and time of creation. Old rows may lack these. */
const isSame = (row: StoredRow, stored?: StoredRow) =>
  stored !== undefined && STAMP.every((key) => row[key] === undefined || row[key] === stored[key])

/** Returns the position at which a line is saved, or -1 if it is not. */
function placeIn(stored: readonly StoredRow[], { row, place, sentTo }: GridLine): number {
  const expected = sentTo ?? place ?? -1
  return isSame(row, stored[expected]) ? expected : -1
}

/**
 * Returns all rows to save, and the positions of the new and changed lines. `stored` are the latest rows,
 * which others may have changed. They keep their positions and get only the cells changed here. New lines
 * follow them.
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

/** Returns the lines that someone else has overwritten: they are missing or have their old values again. */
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
