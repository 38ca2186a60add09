import { logFailure } from '../requests/log'
import { saveFile } from './files'
import { sheetCell } from './sheet-cells'
import type { SheetLine } from './sheet-lines'

export type SheetValue = string | number | boolean | Date | null

export interface FirstSheet {
  /** Heading texts as typed. */
  headings: string[]
  /** The same as lower-case letters and digits ("Sub Department" gives "subdepartment"): the keys of the rows. */
  names: string[]
  /** The rows below the headings that hold anything. */
  rows: SheetRow[]
}

export interface SheetRow {
  /** The row's number in the sheet, for messages. */
  number: number
  /** Values by column name; an empty cell is null. Dates read the same here as in the sheet. */
  cells: Record<string, SheetValue>
}

export interface SheetColumn<Row> {
  text: string
  /** A field of the row, or the value worked out from the row and its place (from 0). */
  value: string | ((row: Row, index: number) => unknown)
  /** Figures stand at the end: also those given as text can be added up. */
  align?: 'start' | 'center' | 'end'
}

/** The file is no workbook that can be read; the message is for the user. */
export class SheetError extends Error {}

const LARGEST = 20 * 1024 * 1024
/** More would keep the browser busy for minutes. */
const MOST_CELLS = 5_000_000

export const columnName = (heading: string) => heading.toLowerCase().replace(/[^a-z0-9]/g, '')

/** Workbooks know no time zone: the library reads their clock time as UTC. */
const fromSheet = (date: Date) =>
  new Date(
    date.getUTCFullYear(),
    date.getUTCMonth(),
    date.getUTCDate(),
    date.getUTCHours(),
    date.getUTCMinutes(),
    date.getUTCSeconds(),
  )
async function readLines(file: File | Blob): Promise<SheetLine[]> {
  if (file.size > LARGEST) throw new SheetError('The file is larger than 20 MB')
  try {
    const content = await file.arrayBuffer()
    const isWorkbook = isNewWorkbook(content) || isOldWorkbook(content)
    if (!isWorkbook && !('name' in file && /\.(csv|xls)$/i.test(file.name))) throw new Error('No workbook')
    const { readFilledLines } = await import('./sheet-lines')
    return readFilledLines(content, isWorkbook)
  } catch (error) {
    logFailure('Sheets', error)
    throw new SheetError('The file cannot be read. Choose an Excel workbook (.xlsx).')
  }
}

/** Whatever its name: workbooks since .xlsx are zip archives, those before it have a mark of their own. */
const isNewWorkbook = (content: ArrayBuffer) => startsWith(content, 0x50, 0x4b)
const isOldWorkbook = (content: ArrayBuffer) => startsWith(content, 0xd0, 0xcf)
const startsWith = (content: ArrayBuffer, ...mark: number[]) =>
  mark.every((byte, place) => new Uint8Array(content, 0, Math.min(2, content.byteLength))[place] === byte)

/** Reads the first sheet of a workbook; its first row that holds anything has the headings. */
export async function readFirstSheet(file: File | Blob): Promise<FirstSheet> {
  const [top, ...lines] = await readLines(file)
  if (!top) throw new SheetError('The first sheet is empty')

  const places = [...new Set([top, ...lines].flatMap(({ cells }) => [...cells.keys()]))].sort((a, b) => a - b)
  if (lines.length * places.length > MOST_CELLS) {
    throw new SheetError('The first sheet is too large. Split it into several workbooks.')
  }

  const headings = places.map((place) => String(top.cells.get(place) ?? `UnknownColumn No ${place}`))
  const names = headings.map(columnName)
  const rows = lines.map(({ number, cells }) => {
    const values = places.map((place, column): [string, SheetValue] => {
      const cell = cells.get(place) ?? null
      return [names[column]!, cell instanceof Date ? fromSheet(cell) : cell]
    })
    return { number, cells: Object.fromEntries(values) }
  })
  return { headings, names, rows }
}

/** The rows as a workbook. */
export async function makeSheet<Row extends object>(
  columns: readonly SheetColumn<Row>[],
  rows: readonly Row[],
  sheet = 'Sheet1',
): Promise<Blob> {
  const { default: write } = await import('write-excel-file/browser')
  const head = columns.map(({ text }) => ({ value: text, type: String, fontWeight: 'bold' as const }))
  const body = rows.map((row, index) =>
    columns.map(({ value, align }) =>
      sheetCell(typeof value === 'function' ? value(row, index) : Reflect.get(row, value), align === 'end'),
    ),
  )
  return write([head, ...body], { stickyRowsCount: 1, sheet }).toBlob()
}

/** A cell that takes the place of others to its right and below it; those are left empty. */
export interface WideCell {
  text: string
  columns?: number
  rows?: number
}

const isWide = (value: unknown): value is WideCell =>
  value instanceof Object && !(value instanceof Date) && 'text' in value

/** Hands lines of cells to the user as the workbook "<name>.xlsx". */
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
            ...{ value: value.text, type: String, fontWeight: 'bold' as const, align: 'center' as const },
            ...{ columnSpan: value.columns, rowSpan: value.rows },
          }
        : sheetCell(value),
    ),
  )
  saveFile(await write(cells, { sheet }).toBlob(), `${name}.xlsx`)
}

/** Hands the rows to the user as the workbook "<name>.xlsx". */
export async function writeSheet<Row extends object>(
  name: string,
  ...content: Parameters<typeof makeSheet<Row>>
): Promise<void> {
  saveFile(await makeSheet(...content), `${name}.xlsx`)
}
