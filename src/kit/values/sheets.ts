import { saveFile } from './files'
import { logFailure } from '../requests/log'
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
}

/** The file is no workbook that can be read; the message is for the user. */
export class SheetError extends Error {}

const LARGEST = 20 * 1024 * 1024
/** More would keep the browser busy for minutes. */
const MOST_CELLS = 5_000_000
/** What a cell can hold; a workbook with longer ones does not open. */
const LONGEST_TEXT = 32_767

export const columnName = (heading: string) => heading.toLowerCase().replace(/[^a-z0-9]/g, '')

/** Workbooks know no time zone: the library reads and writes their clock time as UTC. */
const fromSheet = (date: Date) =>
  new Date(
    date.getUTCFullYear(),
    date.getUTCMonth(),
    date.getUTCDate(),
    date.getUTCHours(),
    date.getUTCMinutes(),
    date.getUTCSeconds(),
  )
const toSheet = (date: Date) =>
  new Date(
    Date.UTC(
      date.getFullYear(),
      date.getMonth(),
      date.getDate(),
      date.getHours(),
      date.getMinutes(),
      date.getSeconds(),
    ),
  )

async function readLines(file: File | Blob): Promise<SheetValue[][]> {
  if (file.size > LARGEST) throw new SheetError('The file is larger than 20 MB')
  try {
    const content = await file.arrayBuffer()
    if (isOlder(file, content)) return (await import('./older-sheets')).readOlderLines(content)
    const { readSheet } = await import('read-excel-file/browser')
    return (await readSheet(content, { trim: false })) as SheetValue[][]
  } catch (error) {
    logFailure('Sheets', error)
    throw new SheetError('The file cannot be read. Choose an Excel workbook (.xlsx).')
  }
}

/** Whether a file is of the kinds before .xlsx. A new workbook is a zip archive, whatever its name. */
function isOlder(file: File | Blob, content: ArrayBuffer) {
  const [first, second] = new Uint8Array(content)
  const isZip = first === 0x50 && second === 0x4b
  return !isZip && 'name' in file && /\.(csv|xls)$/i.test(file.name)
}

/** Reads the first sheet of a workbook; its first row that holds anything has the headings. */
export async function readFirstSheet(file: File | Blob): Promise<FirstSheet> {
  const lines = await readLines(file)
  const top = lines.findIndex((line) => line.some((cell) => cell !== null))
  if (top < 0) throw new SheetError('The first sheet is empty')

  if (lines.length * lines[top]!.length > MOST_CELLS) throw new SheetError('The first sheet is too large')

  const headings = lines[top]!.map((cell, index) => String(cell ?? `UnknownColumn No ${index}`))
  const names = headings.map(columnName)
  const rows = lines.flatMap((line, index) => {
    if (index <= top || line.every((cell) => cell === null)) return []
    const cells = names.map((name, column): [string, SheetValue] => {
      const cell = line[column] ?? null
      return [name, cell instanceof Date ? fromSheet(cell) : cell]
    })
    return { number: index + 1, cells: Object.fromEntries(cells) }
  })
  return { headings, names, rows }
}

function sheetCell(value: unknown) {
  if (value === null || value === undefined || value === '') return null
  if (typeof value === 'number' && Number.isFinite(value)) return { value, type: Number }
  if (typeof value === 'boolean') return { value, type: Boolean }
  if (value instanceof Date) {
    const timed = value.getHours() + value.getMinutes() > 0
    return { value: toSheet(value), type: Date, format: timed ? 'dd-mm-yyyy hh:mm' : 'dd-mm-yyyy' }
  }
  // A cell said to be text stays text: "=1+1" is never worked out.
  return { value: String(value).slice(0, LONGEST_TEXT), type: String }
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
    columns.map(({ value }) =>
      sheetCell(typeof value === 'function' ? value(row, index) : Reflect.get(row, value)),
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
