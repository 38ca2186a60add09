import { toRaw } from 'vue'
import { fieldOf, type PickEntries } from '../fields/pick-entries'
import { isTouch } from '../look/touch'
import { dayFault, parsePickerDate } from '../values/dates'
import { isBlank } from '../values/ids'
import { numberFault, plainNumber, type NumberLimits } from '../values/numbers'
import { dayOf } from '../values/read-cells'
import { comparable } from '../values/same-text'
import type { GridLine } from './grid-lines'

/** Where a value is copied to: the cells below, those to the right, or the whole column. */
export type CopyReach = 'down' | 'right' | 'all'

/** A copy button whose action the screen defines. */
export interface CopyAction<Part> {
  icon: string
  title: (part: Part) => string
  /** Says where the value is copied to, for screen readers. */
  reach: string
  copy: (part: Part) => void
}

type Items = PickEntries['items']

interface PickColumn<Part, Row> extends Pick<PickEntries, 'itemTitle' | 'itemValue' | 'empty'> {
  /** The entries to choose from: the same for all lines, or a function that returns those of a line. */
  items: Items | ((part: Part, row: Row) => Items)
}

interface NumberColumn<Part, Row> {
  limits?: NumberLimits | ((part: Part, row: Row) => NumberLimits)
  /** Whether "-" cannot be typed, even if the limits allow negative numbers. */
  unsigned?: boolean
  /** Converts pasted text that is not a number as users type it. */
  pasted?: (text: string) => string
}

type Entry<Part, Row> =
  | { entry?: undefined }
  | { entry: 'text' }
  | ({ entry: 'number' } & NumberColumn<Part, Row>)
  | { entry: 'date'; days?: (part: Part, row: Row) => { min?: string; max?: string } }
  | ({ entry: 'pick' } & PickColumn<Part, Row>)

/** A column of a grid. Without `entry` it is read-only. */
export type GridColumn<Row, Part = Row> = Entry<Part, Row> & {
  /** The field that it shows. */
  value: string
  text: string
  /** The start of its heading, if neighbouring columns share it. It is shown once above them. */
  over?: string
  /** Whether it names its line. If no column does, the first one is used. */
  names?: boolean
  /** Whether a phone leaves it out. For information that users can do without there. */
  spare?: boolean
  /** Whether it belongs to the record. Its cell then spans all lines of the record. */
  spans?: boolean
  /** The message below a cell while it is empty. */
  needed?: string
  /** Whether a cell is read-only. A string gives the reason. */
  locked?: (part: Part, row: Row) => boolean | string
  /** Returns what a read-only cell shows instead of the field itself. */
  shows?: (part: Part, row: Row) => unknown
  copies?: readonly (CopyReach | CopyAction<Part>)[]
  /** Whether a last line shows its sum. */
  sum?: boolean
  /** Aligns numbers to the end of their cells. Columns for typing numbers do so anyway. */
  align?: 'end'
  /** In pixels. Columns that can be edited are wide enough by default. */
  width?: number
  placeholder?: string
  /** Lets the user sort the records by this value. */
  sorts?: (row: Row) => unknown
  /** The direction in which the host has sorted the rows by this column. */
  sorted?: 'ascending' | 'descending'
}

const ownerOf = <Row, Part>({ spans }: GridColumn<Row, Part>, { row, part }: GridLine<Row, Part>) =>
  (spans ? row : part) as object | null

export function readCell<Row, Part>(column: GridColumn<Row, Part>, line: GridLine<Row, Part>): unknown {
  const owner = ownerOf(column, line)
  return owner && Reflect.get(owner, column.value)
}

/** The fields of each record or part that the user has edited. */
const entered = new WeakMap<object, Set<string>>()

export function writeCell<Row, Part>(
  column: GridColumn<Row, Part>,
  line: GridLine<Row, Part>,
  value: unknown,
) {
  const owner = ownerOf(column, line)!
  const fields = entered.get(toRaw(owner)) ?? new Set()
  entered.set(toRaw(owner), fields.add(column.value))
  Reflect.set(owner, column.value, value)
}

/** Whether a cell can be edited. */
export const isOpen = <Row, Part>(column: GridColumn<Row, Part>, line: GridLine<Row, Part>) =>
  column.entry !== undefined &&
  (column.spans ? line.span > 0 : line.part !== null) &&
  !column.locked?.(line.part as Part, line.row)

/** Returns what a read-only cell shows. */
export function textOf<Row, Part>(column: GridColumn<Row, Part>, line: GridLine<Row, Part>): unknown {
  if (!column.spans && line.part === null) return '-'
  if (column.shows) return column.shows(line.part as Part, line.row)
  const value = readCell(column, line)
  if (column.entry === 'date') return parsePickerDate(value)
  return column.entry === 'pick' && !isBlank(value) ? titleOf(entryOf(column, line, value), column) : value
}

/** Returns the entries to choose from in a cell. */
export const itemsOf = <Row, Part>({ items }: PickColumn<Part, Row>, { part, row }: GridLine<Row, Part>) =>
  typeof items === 'function' ? items(part as Part, row) : items

function rowsOf<Row, Part>(column: PickColumn<Part, Row>, line: GridLine<Row, Part>) {
  const items = itemsOf(column, line)
  return 'rows' in items ? items.rows : items
}
const titleOf = (item: unknown, { itemTitle = 'name' }: Pick<PickEntries, 'itemTitle'>) =>
  fieldOf(item, itemTitle)
const entryOf = <Row, Part>(column: PickColumn<Part, Row>, line: GridLine<Row, Part>, value: unknown) =>
  rowsOf(column, line).find((item) => String(fieldOf(item, column.itemValue ?? 'id')) === String(value))

/** Returns the value for the typed text: null if it is blank, undefined if it does not fit the cell. */
export function valueOfText<Row, Part>(
  column: GridColumn<Row, Part>,
  line: GridLine<Row, Part>,
  text: string,
): unknown {
  if (text.trim() === '') return null
  if (column.entry === 'number') return plainNumber(text)
  if (column.entry === 'date') {
    const day = dayOf(text)
    const { min = '', max = '9999' } = column.days?.(line.part as Part, line.row) ?? {}
    return day && day >= min && day <= max ? day : undefined
  }
  if (column.entry !== 'pick') return text
  const wanted = comparable(text)
  const found = rowsOf(column, line).find((item) => comparable(titleOf(item, column)) === wanted)
  return found === undefined ? undefined : fieldOf(found, column.itemValue ?? 'id')
}

/** Returns pasted text as a user would type it into the column. */
export const pastedText = <Row, Part>(column: GridColumn<Row, Part>, text: string) =>
  (column.entry === 'number' && column.pasted?.(text)) || text

/** Returns the limits of a number in a cell. */
export function limitsOf<Row, Part>(column: GridColumn<Row, Part>, { part, row }: GridLine<Row, Part>) {
  if (column.entry !== 'number') return undefined
  return typeof column.limits === 'function' ? column.limits(part as Part, row) : column.limits
}

/**
 * Returns what is wrong with an entry, or an empty string. Loaded values that were not edited are accepted.
 */
export function faultOf<Row, Part>(column: GridColumn<Row, Part>, line: GridLine<Row, Part>): string {
  const owner = ownerOf(column, line)
  if (!owner || !entered.get(toRaw(owner))?.has(column.value)) return ''
  const value = readCell(column, line)
  if (column.entry === 'number') return numberFault(value, limitsOf(column, line))
  if (column.entry !== 'date' || !value) return ''
  const { min, max } = column.days?.(line.part as Part, line.row) ?? {}
  return dayFault(String(value), min, max)
}

/** Returns the column that stays in view when the table scrolls. */
export const leadColumn = <Row, Part>(columns: readonly GridColumn<Row, Part>[]) =>
  columns.find(({ names }) => names) ?? columns[0]

const ROOM = { number: 90, text: 140, date: 140, pick: 150 }
const BUTTON = 36
/** On touch screens buttons are larger, and dates have one that clears them. */
const TOUCH_ROOM = { ...ROOM, date: 164 }
const TOUCH_BUTTON = 44

/** Returns a width that leaves room for the entry beside its copy buttons. */
export function columnWidth<Row, Part>({ width, entry, copies }: GridColumn<Row, Part>) {
  if (width) return { width: `${width}px`, minWidth: `${width}px` }
  const [room, button] = isTouch() ? [TOUCH_ROOM, TOUCH_BUTTON] : [ROOM, BUTTON]
  return entry && { minWidth: `${room[entry] + button * (copies?.length ?? 0)}px` }
}

/**
 * Returns the cells above the headings, with the start of a heading that several columns share. Empty if
 * there is none.
 */
export function headingsAbove<Row, Part>(columns: readonly GridColumn<Row, Part>[]) {
  const above: { text?: string; first: string; span: number }[] = []
  for (const { over, value } of columns) {
    const last = above.at(-1)
    if (over && last?.text === over) last.span++
    else above.push({ text: over, first: value, span: 1 })
  }
  return above.some(({ text }) => text) ? above : []
}

/** Returns what users call a line: "Bank", or "Arjun Mehta, Attendance, Apr". */
export function nameOf<Row, Part>(columns: readonly GridColumn<Row, Part>[], line: GridLine<Row, Part>) {
  const naming = columns.filter(({ names }) => names)
  return (naming.length ? naming : columns.slice(0, 1))
    .map((column) => textOf(column, line))
    .filter((text) => !isBlank(text))
    .join(', ')
}
