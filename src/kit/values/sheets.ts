import { logFailure } from '../requests/log'
import { saveFile } from './files'
import { readNumber } from './numbers'
import { sheetCell } from './sheet-cells'
import type { FilledCell, FilledSheet, MergedCells, SheetLine } from './sheet-lines'
import { sheetWidths } from './sheet-widths'

export type SheetValue = FilledCell | null

export interface FirstSheet {
  /** The headings as typed. */
  headings: string[]
  /** The headings as lower-case letters and digits: "Sub Department" becomes "subdepartment". */
  names: string[]
  /** The rows below the headings that are not empty. */
  rows: SheetRow[]
}

/** One of several sheets. The keys of its rows are the headings as typed. */
export interface NamedSheet extends FirstSheet {
  /** The name on its tab. */
  name: string
}

export interface SheetRow {
  /** The row's number in the sheet, for messages. */
  number: number
  /** The values by column, with null for empty cells. Dates have the clock time that the sheet shows. */
  cells: Record<string, SheetValue>
}

export interface SheetColumn<Row> {
  text: string
  /** A field of the row, or a function of the row and its index. */
  value: string | ((row: Row, index: number) => unknown)
  /** "end" for numbers. Those given as text then become numbers that can be added up. */
  align?: 'start' | 'center' | 'end'
}

/** Thrown if a file is not a workbook that can be read. The message is meant for the user. */
export class SheetError extends Error {}

/** The beginning of the name of a column without a heading. */
const NO_HEADING = 'UnknownColumn No'

const LARGEST = 20 * 1024 * 1024
/** More cells would keep the browser busy for minutes. */
const MOST_CELLS = 5_000_000

export const columnName = (heading: string) => heading.toLowerCase().replace(/[^a-z0-9]/g, '')

/** Workbooks have no time zone, and the library reads their clock time as UTC. */
const fromSheet = (date: Date) =>
  new Date(
    date.getUTCFullYear(),
    date.getUTCMonth(),
    date.getUTCDate(),
    date.getUTCHours(),
    date.getUTCMinutes(),
    date.getUTCSeconds(),
  )

/**
 * Returns the first sheets of a file, or fewer if it does not have so many. Without `amount`, returns only the
 * first visible one.
 */
async function readLines(file: File | Blob, amount?: number): Promise<FilledSheet[]> {
  if (file.size > LARGEST) throw new SheetError('The file is larger than 20 MB.')
  try {
    const content = await file.arrayBuffer()
    const isWorkbook = isNewWorkbook(content) || isOldWorkbook(content)
    if (!isWorkbook && !('name' in file && /\.(csv|xls)$/i.test(file.name))) throw new Error('No workbook')
    const { readFilledSheets, readVisibleSheet } = await import('./sheet-lines')
    return amount ? readFilledSheets(content, isWorkbook, amount) : readVisibleSheet(content, isWorkbook)
  } catch (error) {
    logFailure('Sheets', error)
    throw new SheetError('The file cannot be read. Choose an Excel workbook (.xlsx).')
  }
}

/** Workbooks are detected by content: .xlsx files are zip archives, and older ones have a signature. */
const isNewWorkbook = (content: ArrayBuffer) => startsWith(content, 0x50, 0x4b)
const isOldWorkbook = (content: ArrayBuffer) => startsWith(content, 0xd0, 0xcf)
const startsWith = (content: ArrayBuffer, ...mark: number[]) =>
  mark.every((byte, place) => new Uint8Array(content, 0, Math.min(2, content.byteLength))[place] === byte)

/** The headings of lists with only one column. */
const ONLY_HEADINGS = ['name', 'region']

/** Returns the rows from the headings on. Titles and notes above them fill only one cell each. */
function withoutTitle(lines: SheetLine[]): SheetLine[] {
  const start = lines.findIndex(
    ({ cells }) => cells.size > 1 || ONLY_HEADINGS.includes(columnName(String([...cells.values()][0]))),
  )
  return lines.slice(Math.max(start, 0))
}

/** Files hold the value of merged cells only in the first one. Copies it to the other rows that are not empty. */
function fillMerged(lines: SheetLine[], merged: MergedCells[], isShared: (cell: FilledCell) => boolean) {
  const rows = new Map(lines.map(({ number, cells }) => [number, cells]))
  for (const { column, first, last } of merged) {
    const value = rows.get(first)?.get(column)
    if (value === undefined || !isShared(value)) continue
    for (let number = first + 1; number <= last; number++) {
      const cells = rows.get(number)
      if (cells && !cells.has(column)) cells.set(column, value)
    }
  }
}

/** Returns the content of a sheet. `isShared` says which values of merged cells count for all of their rows. */
function tableOf(
  sheet: Omit<FilledSheet, 'name'>,
  title: string,
  keyOf: (heading: string) => string,
  isShared: (cell: FilledCell) => boolean = () => true,
): FirstSheet {
  const [top, ...lines] = withoutTitle(sheet.lines)
  if (!top) throw new SheetError(`${title} is empty.`)
  fillMerged(lines, sheet.merged, isShared)

  const places = [...new Set([top, ...lines].flatMap(({ cells }) => [...cells.keys()]))].sort((a, b) => a - b)
  if (lines.length * places.length > MOST_CELLS) {
    throw new SheetError(`${title} is too large. Split it into several workbooks.`)
  }

  const headings = places.map((place) => String(top.cells.get(place) ?? `${NO_HEADING} ${place}`))
  const keys = headings.map(keyOf)
  const rows = lines.map(({ number, cells }) => {
    const values = places.map((place, column): [string, SheetValue] => {
      const cell = cells.get(place) ?? null
      return [keys[column]!, cell instanceof Date ? fromSheet(cell) : cell]
    })
    return { number, cells: Object.fromEntries(values) }
  })
  return { headings, names: headings.map(columnName), rows }
}

/** Reads the first visible sheet of a workbook, or the first one if all are hidden. */
export async function readFirstSheet(file: File | Blob): Promise<FirstSheet> {
  const [first = { lines: [], merged: [] }] = await readLines(file)
  // A merged number may be the total of its rows.
  return tableOf(first, 'The first sheet', columnName, (cell) => Number.isNaN(readNumber(cell)))
}

/** Reads the first sheets of a workbook, whatever their names. Throws if there are fewer. */
export async function readSheets(file: File | Blob, amount: number): Promise<NamedSheet[]> {
  const sheets = await readLines(file, amount)
  if (sheets.length < amount) throw new SheetError(`The workbook has fewer than ${amount} sheets.`)
  return sheets.map(({ name, ...sheet }) => ({
    name,
    ...tableOf(sheet, `The sheet ${name}`, (heading) => heading),
  }))
}

/**
 * Returns a message with the headings of columns that contain values, although the upload does not know them,
 * or an empty string. `isKnown` gets the headings as lower-case letters and digits.
 */
export function columnsLeftOut(
  { headings, names, rows }: FirstSheet,
  isKnown: (name: string) => boolean,
): string {
  const hasValues = (place: number) =>
    rows.some(({ cells }) => (cells[names[place]!] ?? cells[headings[place]!] ?? null) !== null)
  const others = headings.filter(
    (heading, place) => !heading.startsWith(NO_HEADING) && !isKnown(names[place]!) && hasValues(place),
  )
  return others.length ? `Columns not imported: ${others.join(', ')}` : ''
}

/** Returns the rows as cells, with the headings above them. */
const cellsOf = <Row extends object>(columns: readonly SheetColumn<Row>[], rows: readonly Row[]) => [
  columns.map(({ text }) => ({ value: text, type: String, fontWeight: 'bold' as const })),
  ...rows.map((row, index) => {
    const cells = columns.map(({ value, align }) =>
      sheetCell(typeof value === 'function' ? value(row, index) : Reflect.get(row, value), align === 'end'),
    )
    // By default, the other cells would be beside the last line of the text.
    const isHigh = cells.some((cell) => cell && 'height' in cell)
    return isHigh ? cells.map((cell) => cell && { ...cell, alignVertical: 'top' as const }) : cells
  }),
]

/** Returns the rows as a workbook. */
export async function makeSheet<Row extends object>(
  columns: readonly SheetColumn<Row>[],
  rows: readonly Row[],
  sheet = 'Sheet1',
): Promise<Blob> {
  const { default: write } = await import('write-excel-file/browser')
  const cells = cellsOf(columns, rows)
  return write(cells, { stickyRowsCount: 1, sheet, columns: sheetWidths(cells) }).toBlob()
}

/** Returns a workbook with several sheets, by name. The headings are the keys of the rows. */
export async function makeSheets(
  sheets: Record<string, { headings: readonly string[]; rows?: readonly object[] }>,
): Promise<Blob> {
  const { default: write } = await import('write-excel-file/browser')
  const drawn = Object.entries(sheets).map(([sheet, { headings, rows = [] }]) => {
    const data = cellsOf(
      headings.map((text) => ({ text, value: text })),
      rows,
    )
    return { sheet, data, stickyRowsCount: 1, columns: sheetWidths(data) }
  })
  return write(drawn).toBlob()
}

/** A heading that spans several cells. Pass null for the other cells that it covers. */
export interface WideCell {
  text: string
  columns?: number
  rows?: number
}

const isWide = (value: unknown): value is WideCell =>
  value instanceof Object && !(value instanceof Date) && 'text' in value

/** Downloads lines of cells as the workbook "<name>.xlsx". */
export async function writeLines(
  name: string,
  lines: readonly (readonly unknown[])[],
  sheet: string,
): Promise<void> {
  const { default: write } = await import('write-excel-file/browser')
  const cells = lines.map((line) =>
    line.map((value) =>
      isWide(value)
        ? {
            value: value.text,
            type: String,
            fontWeight: 'bold' as const,
            align: 'center' as const,
            columnSpan: value.columns,
            rowSpan: value.rows,
          }
        : sheetCell(value),
    ),
  )
  saveFile(await write(cells, { sheet, columns: sheetWidths(cells) }).toBlob(), `${name}.xlsx`)
}

/** Downloads the rows as the workbook "<name>.xlsx". */
export async function writeSheet<Row extends object>(
  name: string,
  ...content: Parameters<typeof makeSheet<Row>>
): Promise<void> {
  saveFile(await makeSheet(...content), `${name}.xlsx`)
}
