import { logFailure } from '../requests/log'
import { saveFile } from './files'
import { sheetCell } from './sheet-cells'
import type { FilledCell, FilledSheet, SheetLine } from './sheet-lines'
import { sheetWidths } from './sheet-widths'

export type SheetValue = FilledCell | null

export interface FirstSheet {
  /** Heading texts as typed. */
  headings: string[]
  /** The same as lower-case letters and digits ("Sub Department" gives "subdepartment"): the keys of the rows. */
  names: string[]
  /** The rows below the headings that hold anything. */
  rows: SheetRow[]
}

/** One sheet of several; the keys of its rows are the headings as typed. */
export interface NamedSheet extends FirstSheet {
  /** The name on its tab. */
  name: string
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

/** The first sheets of a file, as many as it has of them. */
async function readLines(file: File | Blob, amount: number): Promise<FilledSheet[]> {
  if (file.size > LARGEST) throw new SheetError('The file is larger than 20 MB')
  try {
    const content = await file.arrayBuffer()
    const isWorkbook = isNewWorkbook(content) || isOldWorkbook(content)
    if (!isWorkbook && !('name' in file && /\.(csv|xls)$/i.test(file.name))) throw new Error('No workbook')
    const { readFilledSheets } = await import('./sheet-lines')
    return readFilledSheets(content, isWorkbook, amount)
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

/** What stands in a sheet, below its first row that holds anything: that one has the headings. */
function tableOf(
  [top, ...lines]: SheetLine[],
  title: string,
  keyOf: (heading: string) => string,
): FirstSheet {
  if (!top) throw new SheetError(`${title} is empty`)

  const places = [...new Set([top, ...lines].flatMap(({ cells }) => [...cells.keys()]))].sort((a, b) => a - b)
  if (lines.length * places.length > MOST_CELLS) {
    throw new SheetError(`${title} is too large. Split it into several workbooks.`)
  }

  const headings = places.map((place) => String(top.cells.get(place) ?? `UnknownColumn No ${place}`))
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

/** Reads the first sheet of a workbook. */
export async function readFirstSheet(file: File | Blob): Promise<FirstSheet> {
  const [first] = await readLines(file, 1)
  return tableOf(first?.lines ?? [], 'The first sheet', columnName)
}

/** Reads the first sheets of a workbook, whatever their names; fewer than these are no such workbook. */
export async function readSheets(file: File | Blob, amount: number): Promise<NamedSheet[]> {
  const sheets = await readLines(file, amount)
  if (sheets.length < amount) throw new SheetError(`The workbook has fewer than ${amount} sheets`)
  return sheets.map(({ name, lines }) => ({
    name,
    ...tableOf(lines, `The sheet ${name}`, (heading) => heading),
  }))
}

/** The rows as cells, below their headings. */
const cellsOf = <Row extends object>(columns: readonly SheetColumn<Row>[], rows: readonly Row[]) => [
  columns.map(({ text }) => ({ value: text, type: String, fontWeight: 'bold' as const })),
  ...rows.map((row, index) =>
    columns.map(({ value, align }) =>
      sheetCell(typeof value === 'function' ? value(row, index) : Reflect.get(row, value), align === 'end'),
    ),
  ),
]

/** The rows as a workbook. */
export async function makeSheet<Row extends object>(
  columns: readonly SheetColumn<Row>[],
  rows: readonly Row[],
  sheet = 'Sheet1',
): Promise<Blob> {
  const { default: write } = await import('write-excel-file/browser')
  const cells = cellsOf(columns, rows)
  return write(cells, { stickyRowsCount: 1, sheet, columns: sheetWidths(cells) }).toBlob()
}

/** A workbook of several sheets, by their names; the rows below the headings have them as keys. */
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

/** Hands the rows to the user as the workbook "<name>.xlsx". */
export async function writeSheet<Row extends object>(
  name: string,
  ...content: Parameters<typeof makeSheet<Row>>
): Promise<void> {
  saveFile(await makeSheet(...content), `${name}.xlsx`)
}
