import { shownText } from '../values/dates'
import { comparable } from '../values/same-text'

/** How a list shows one field of its rows. */
export interface Column<Row = Record<string, unknown>> {
  /** Heading. */
  text: string
  /** Field of the row; also names the cell's slot (`item.<value>`). */
  value: string
  width?: number | string
  align?: 'start' | 'center' | 'end'
  /** True unless said otherwise. */
  sortable?: boolean
  /** Names the row; that is its first text, unless a column says so. */
  lead?: boolean
  /**
   * Stays in view at the end where the list is too wide: what is typed into its rows, or what people come for. What stays
   * behind such a column needs a width in pixels, the row buttons too: their column is then told with the others.
   */
  stays?: boolean
  /** The text to show and to search; rows are sorted by it where the field is neither text nor number. */
  format?(value: unknown, row: Row): string
}

/** What a host can put into its list. */
export interface TableSlots<Row> {
  /** Between the tabs and the search field. */
  bar?(): unknown
  /** What a row offers besides its buttons; a column with the value "actions" moves them from the end to its place. */
  actions?(props: { row: Row; number: number }): unknown
  /** What a row shows below itself once it is opened. */
  more?(props: { row: Row; number: number }): unknown
  /** The way to add the first record. */
  empty?(): unknown
  /** At the left of the foot. */
  foot?(): unknown
  /** A cell: `item.<column value>`. */
  [cell: `item.${string}`]: (props: { row: Row; value: unknown; text: string; number: number }) => unknown
  /** Behind a heading: `head.<column value>`. */
  [head: `head.${string}`]: () => unknown
}

interface Sort {
  column: string
  descending?: boolean
}

/** What a list shows of its rows; a list paged by the back end reads anew whenever this changes. */
export interface ListQuery {
  /** Counted from 1. */
  page: number
  size: number
  search: string
  sort?: Sort
}

/** The column of the rows' numbers, whether the list or the host has counted them. */
export const SERIAL = 'sno'

export const firstQuery = (size = 10): ListQuery => ({ page: 1, size, search: '' })

const order = new Intl.Collator('en', { numeric: true, sensitivity: 'base' })

const plainText = (value: unknown): string => {
  if (value === null || value === undefined) return ''
  return Array.isArray(value) ? value.map(plainText).join(', ') : shownText(String(value))
}

export const cellValue = <Row extends object>(column: Column<Row>, row: Row): unknown =>
  Reflect.get(row, column.value)

export function cellText<Row extends object>(column: Column<Row>, row: Row): string {
  const value = cellValue(column, row)
  return column.format ? column.format(value, row) : plainText(value)
}

/** One lower-case text for each row, made once; a search then looks into nothing else. */
export const searchTexts = <Row extends object>(
  rows: readonly Row[],
  columns: readonly Column<Row>[],
  numbered: boolean,
): string[] =>
  rows.map((row, index) => {
    const texts = columns.map((column) => cellText(column, row))
    if (numbered) texts.unshift(String(index + 1))
    return texts.join('\n').toLowerCase()
  })

/** Sorts numbers by size and everything else by its text, ignoring case. */
export function compareValues(a: unknown, b: unknown): number {
  if (typeof a === 'number' && typeof b === 'number') return a - b
  return order.compare(String(a), String(b))
}

/** Places of the rows (their index in the list) in the order to show; rows without a value come last. */
export function sortedPlaces<Row extends object>(
  rows: readonly Row[],
  columns: readonly Column<Row>[],
  sort?: Sort,
): number[] {
  const places = rows.map((_, index) => index)
  const column = columns.find(({ value }) => value === sort?.column)
  if (!column) return sort?.column === SERIAL && sort.descending ? places.reverse() : places

  const keys = rows.map((row) => {
    const value = cellValue(column, row)
    return typeof value === 'number' || typeof value === 'string' ? value : cellText(column, row)
  })
  const direction = sort?.descending ? -1 : 1
  return places.sort((a, b) => {
    if (keys[a] === '' || keys[b] === '') return Number(keys[a] === '') - Number(keys[b] === '')
    return direction * compareValues(keys[a], keys[b])
  })
}

export function foundPlaces(places: readonly number[], texts: readonly string[], search: string) {
  const wanted = comparable(search)
  return wanted ? places.filter((place) => texts[place]!.includes(wanted)) : places
}

export const lastPage = (total: number, size: number) => Math.max(1, Math.ceil(total / size))

/** One page of rows that are all at hand; the last one where there are fewer pages. */
export function pageOf<Row>(rows: readonly Row[], { page, size }: Pick<ListQuery, 'page' | 'size'>): Row[] {
  const first = (Math.min(page, lastPage(rows.length, size)) - 1) * size
  return rows.slice(first, first + size)
}
