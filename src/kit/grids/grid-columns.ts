import { toRaw } from 'vue'
import { fieldOf, type PickEntries } from '../fields/pick-entries'
import { dayFault, parsePickerDate, readTimeStamp, storedDate, STORED_DATE } from '../values/dates'
import { isBlank } from '../values/ids'
import { numberFault, plainNumber, type NumberLimits } from '../values/numbers'
import { comparable } from '../values/same-text'
import type { GridLine } from './grid-lines'

/** Whom a copied value reaches: the cells below it, those to its right, or its whole column. */
export type CopyReach = 'down' | 'right' | 'all'

/** A copy that its screen does itself. */
export interface CopyAction<Part> {
  icon: string
  title: (part: Part) => string
  /** Whom it reaches, for those who do not see the grid. */
  reach: string
  copy: (part: Part) => void
}

type Items = PickEntries['items']

interface PickColumn<Part, Row> extends Pick<PickEntries, 'itemTitle' | 'itemValue'> {
  /** The same for all lines, or what each of them has to choose from. */
  items: Items | ((part: Part, row: Row) => Items)
  /** Said under a cell while it is empty. */
  needed?: string
}

interface NumberColumn<Part, Row> {
  limits?: NumberLimits | ((part: Part, row: Row) => NumberLimits)
  /** The key "-" is held back, also where the limits allow what is below 0. */
  unsigned?: boolean
  /** What a pasted text means, where it is no number as people type it. */
  pasted?: (text: string) => string
}

type Entry<Part, Row> =
  | { entry?: undefined }
  | { entry: 'text' }
  | ({ entry: 'number' } & NumberColumn<Part, Row>)
  | { entry: 'date'; days?: (part: Part, row: Row) => { min?: string; max?: string } }
  | ({ entry: 'pick' } & PickColumn<Part, Row>)

/** A column of a grid: what it shows and who may change it. Without `entry` it can only be read. */
export type GridColumn<Row, Part = Row> = Entry<Part, Row> & {
  /** Field that it shows. */
  value: string
  text: string
  /** The beginning of its text that the columns beside it share: it stands above them, in a line of its own. */
  over?: string
  /** It names its line; without any the first column does. */
  names?: boolean
  /** It is left out on a phone, for what is told beside the grid as well. */
  spare?: boolean
  /** It belongs to the record, and its cell stands beside all lines of it. */
  spans?: boolean
  /** Cells that can only be read; a text says why. */
  locked?: (part: Part, row: Row) => boolean | string
  /** What stands in a cell that is only read, in place of the field itself. */
  shows?: (part: Part, row: Row) => unknown
  copies?: readonly (CopyReach | CopyAction<Part>)[]
  /** A last line adds it up. */
  sum?: boolean
  /** Figures stand at the end of their cells; numbers that are typed do so anyway. */
  align?: 'end'
  /** In pixels; what is entered has enough room without it. */
  width?: number
  placeholder?: string
  sorted?: 'ascending' | 'descending'
}

const ownerOf = <Row, Part>({ spans }: GridColumn<Row, Part>, { row, part }: GridLine<Row, Part>) =>
  (spans ? row : part) as object | null

export function readCell<Row, Part>(column: GridColumn<Row, Part>, line: GridLine<Row, Part>): unknown {
  const owner = ownerOf(column, line)
  return owner && Reflect.get(owner, column.value)
}

/** The fields of each record or part into which something was entered. */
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

/** Whether something can be entered in a cell. */
export const isOpen = <Row, Part>(column: GridColumn<Row, Part>, line: GridLine<Row, Part>) =>
  column.entry !== undefined &&
  (column.spans ? line.span > 0 : line.part !== null) &&
  !column.locked?.(line.part as Part, line.row)

/** What a cell shows that can only be read. */
export function textOf<Row, Part>(column: GridColumn<Row, Part>, line: GridLine<Row, Part>): unknown {
  if (!column.spans && line.part === null) return '-'
  if (column.shows) return column.shows(line.part as Part, line.row)
  const value = readCell(column, line)
  if (column.entry === 'date') return parsePickerDate(value)
  return column.entry === 'pick' && !isBlank(value) ? titleOf(entryOf(column, line, value), column) : value
}

/** What can be chosen in a cell. */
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

/** What a cell keeps of a text that is typed or pasted; undefined when it can do nothing with it. */
export function valueOfText<Row, Part>(
  column: GridColumn<Row, Part>,
  line: GridLine<Row, Part>,
  text: string,
): unknown {
  if (text.trim() === '') return null
  if (column.entry === 'number') return plainNumber(text)
  if (column.entry === 'date') {
    const day = storedDate(text.replace(/[./]/g, '-')) ?? readTimeStamp(text)?.format(STORED_DATE)
    const { min = '', max = '9999' } = column.days?.(line.part as Part, line.row) ?? {}
    return day && day >= min && day <= max ? day : undefined
  }
  if (column.entry !== 'pick') return text
  const wanted = comparable(text)
  const found = rowsOf(column, line).find((item) => comparable(titleOf(item, column)) === wanted)
  return found === undefined ? undefined : fieldOf(found, column.itemValue ?? 'id')
}

/** A text from elsewhere as it would be typed into a column. */
export const pastedText = <Row, Part>(column: GridColumn<Row, Part>, text: string) =>
  (column.entry === 'number' && column.pasted?.(text)) || text

/** What a number in a cell may be. */
export function limitsOf<Row, Part>(column: GridColumn<Row, Part>, { part, row }: GridLine<Row, Part>) {
  if (column.entry !== 'number') return undefined
  return typeof column.limits === 'function' ? column.limits(part as Part, row) : column.limits
}

/** What is wrong with what was entered in a cell; empty when nothing is. What was read stays as it came. */
export function faultOf<Row, Part>(column: GridColumn<Row, Part>, line: GridLine<Row, Part>): string {
  const owner = ownerOf(column, line)
  if (!owner || !entered.get(toRaw(owner))?.has(column.value)) return ''
  const value = readCell(column, line)
  if (column.entry === 'number') return numberFault(value, limitsOf(column, line))
  if (column.entry !== 'date' || !value) return ''
  const { min, max } = column.days?.(line.part as Part, line.row) ?? {}
  return dayFault(String(value), min, max)
}

/** The column that stays in view. */
export const leadColumn = <Row, Part>(columns: readonly GridColumn<Row, Part>[]) =>
  columns.find(({ names }) => names) ?? columns[0]

const ROOM = { number: 90, text: 140, date: 140, pick: 150 }
const BUTTON = 36

/** What is entered can be read beside its copy buttons. */
export function columnWidth<Row, Part>({ width, entry, copies }: GridColumn<Row, Part>) {
  if (width) return { width: `${width}px`, minWidth: `${width}px` }
  return entry && { minWidth: `${ROOM[entry] + BUTTON * (copies?.length ?? 0)}px` }
}

/** What the columns have above their headings, each with the number of those that share it; nothing where none does. */
export function headingsAbove<Row, Part>(columns: readonly GridColumn<Row, Part>[]) {
  const above: { text?: string; first: string; span: number }[] = []
  for (const { over, value } of columns) {
    const last = above.at(-1)
    if (over && last?.text === over) last.span++
    else above.push({ text: over, first: value, span: 1 })
  }
  return above.some(({ text }) => text) ? above : []
}

/** "Bank", "Arjun Mehta, Attendance, Apr": what people call a line. */
export function nameOf<Row, Part>(columns: readonly GridColumn<Row, Part>[], line: GridLine<Row, Part>) {
  const naming = columns.filter(({ names }) => names)
  return (naming.length ? naming : columns.slice(0, 1))
    .map((column) => textOf(column, line))
    .filter((text) => !isBlank(text))
    .join(', ')
}
