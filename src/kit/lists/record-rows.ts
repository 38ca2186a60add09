import { plainMarks } from '../values/alike'
import { shownText } from '../values/dates'
import { comparable } from '../values/same-text'
import type { statusColours } from './status-colours'

/** A column of a list: which field of the rows it shows, and how. */
export interface Column<Row = Record<string, unknown>> {
  /** The heading. */
  text: string
  /** The field of the row. It also names the slot for the cells (`item.<value>`). */
  value: string
  width?: number | string
  align?: 'start' | 'center' | 'end'
  /** True by default. */
  sortable?: boolean
  /** Whether it names the row. By default the first column with text does. */
  lead?: boolean
  /**
   * Whether it stays in view if the list is too wide: for fields to type into, or for the values that matter
   * most. All columns after it that stay in view need a width in pixels. The row buttons do too, so `columns`
   * has to include theirs.
   */
  stays?: boolean
  /** Shows the text as a chip in the colours of its status. A function returns colours of its own. */
  chip?: boolean | typeof statusColours
  /** Makes phone numbers or email addresses links, which call or write to the person. */
  contact?: 'phone' | 'email'
  /** Returns the text to show and search. Also used for sorting, unless the field is text or a number. */
  format?(value: unknown, row: Row): string
}

/** The slots of a list. */
export interface TableSlots<Row> {
  /** Between the tabs and the search field. */
  bar?(): unknown
  /**
   * What a row offers besides its buttons. Both are at the end, or in the column with the value "actions".
   */
  actions?(props: { row: Row; number: number }): unknown
  /** Shown below a row when it is opened. */
  more?(props: { row: Row; number: number }): unknown
  /** A way to add the first record. */
  empty?(): unknown
  /** At the start of the footer. */
  foot?(): unknown
  /** Replaces a cell: `item.<column value>`. */
  [cell: `item.${string}`]: (props: { row: Row; value: unknown; text: string; number: number }) => unknown
  /** After a heading: `head.<column value>`. */
  [head: `head.${string}`]: () => unknown
}

interface Sort {
  column: string
  descending?: boolean
}

/** The page, search text and order in which a list is shown. */
export interface ListQuery {
  /** Starts at 1. */
  page: number
  size: number
  search: string
  sort?: Sort
}

/** The column with the row numbers, whether the list or the host has counted them. */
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

/** Returns one lower-case text for each row, so that a search does not have to format the cells again. */
export const searchTexts = <Row extends object>(
  rows: readonly Row[],
  columns: readonly Column<Row>[],
  numbered: boolean,
): string[] =>
  rows.map((row, index) => {
    const texts = columns.map((column) => cellText(column, row))
    if (numbered) texts.unshift(String(index + 1))
    return searchable(texts)
  })

/**
 * Joins the texts of a row, so that a search finds them. Several spaces count as one, because a screen shows
 * them as one.
 */
const searchable = (texts: readonly string[]) =>
  plainMarks(texts.map((text) => text.replace(/\s+/g, ' ')).join('\n')).toLowerCase()

/** Compares numbers by value and everything else as text, ignoring case and accents. */
export function compareValues(a: unknown, b: unknown): number {
  if (typeof a === 'number' && typeof b === 'number') return a - b
  return order.compare(String(a), String(b))
}

const MONTHS = 'april may june july august september october november december january february march'.split(
  ' ',
)

/** Returns the place of a month in the financial year, or -1 if the value is not the name of one. */
function monthPlace(value: unknown): number {
  const name = String(value).toLowerCase()
  return MONTHS.findIndex((month) => name === month || name === month.slice(0, 3))
}

/** Returns the indexes of the rows in the order in which to show them. Rows without a value come last. */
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
  const areMonths = keys.every((key) => monthPlace(key) >= 0)
  if (areMonths) keys.forEach((key, place) => (keys[place] = monthPlace(key)))
  const direction = sort?.descending ? -1 : 1
  return places.sort((a, b) => {
    if (keys[a] === '' || keys[b] === '') return Number(keys[a] === '') - Number(keys[b] === '')
    return direction * compareValues(keys[a], keys[b])
  })
}

/** Characters between the digits of a phone number. Line breaks are not among them: they separate the cells. */
const BETWEEN_DIGITS = /[ ()+-]+/g

/** Returns the digits of a phone number without the prefix 0 or 91, or null if the text is something else. */
function phoneDigits(text: string): string | null {
  const digits = text.replace(BETWEEN_DIGITS, '')
  return /^\d{10,}$/.test(digits) ? digits.replace(/^(0|91)(?=\d{10}$)/, '') : null
}

/** Returns the places of the rows that contain the search text. Phone numbers may be written differently. */
export function foundPlaces(places: readonly number[], texts: readonly string[], search: string) {
  const wanted = plainMarks(comparable(search).replace(/\s+/g, ' '))
  if (!wanted) return places
  const phone = phoneDigits(wanted)
  return places.filter((place) =>
    phone ? texts[place]!.replace(BETWEEN_DIGITS, '').includes(phone) : texts[place]!.includes(wanted),
  )
}

export const lastPage = (total: number, size: number) => Math.max(1, Math.ceil(total / size))

/** Returns one page of the rows, or the last page if there are fewer. */
export function pageOf<Row>(rows: readonly Row[], { page, size }: Pick<ListQuery, 'page' | 'size'>): Row[] {
  const first = (Math.min(page, lastPage(rows.length, size)) - 1) * size
  return rows.slice(first, first + size)
}
