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

export const columnName = (heading: string) => heading.toLowerCase().replace(/[^a-z0-9]/g, '')

/** Workbooks know no time zone; the library gives their clock time as UTC. */
const toLocal = (date: Date) =>
  new Date(
    date.getUTCFullYear(),
    date.getUTCMonth(),
    date.getUTCDate(),
    date.getUTCHours(),
    date.getUTCMinutes(),
    date.getUTCSeconds(),
  )

const toSheet = (date: Date) => new Date(date.getTime() - date.getTimezoneOffset() * 60_000)

/** Reads the first sheet of an Excel workbook; throws a SheetError when that cannot be done. */
export async function readFirstSheet(file: Blob): Promise<FirstSheet> {
  if (file.size > LARGEST) throw new SheetError('The file is larger than 20 MB')
  const { readSheet } = await import('read-excel-file/universal')
  const lines = await readSheet(file, { trim: false }).catch(() => {
    throw new SheetError('The file is not an Excel workbook (.xlsx) that can be read')
  })
  const [head, ...body] = lines
  if (!head) throw new SheetError('The first sheet is empty')

  const headings = head.map((cell, index) => String(cell ?? `UnknownColumn No ${index}`))
  const names = headings.map(columnName)
  const rows = body
    .map((line, index) => ({
      number: index + 2,
      cells: Object.fromEntries(
        names.map((name, column) => {
          const cell = (line[column] ?? null) as SheetValue
          return [name, cell instanceof Date ? toLocal(cell) : cell]
        }),
      ),
    }))
    .filter(({ cells }) => Object.values(cells).some((cell) => cell !== null))
  return { headings, names, rows }
}

function sheetCell(value: unknown) {
  if (value === null || value === undefined || value === '') return null
  if (typeof value === 'number' && Number.isFinite(value)) return { value, type: Number }
  if (typeof value === 'boolean') return { value, type: Boolean }
  if (value instanceof Date) return { value: toSheet(value), type: Date, format: 'dd-mm-yyyy' }
  // Said to be text, it stays text: "=1+1" is never worked out.
  return { value: String(value), type: String }
}

/** Hands the rows to the user as the workbook "<name>.xlsx". */
export async function writeSheet<Row extends object>(
  name: string,
  columns: readonly SheetColumn<Row>[],
  rows: readonly Row[],
): Promise<void> {
  const { default: write } = await import('write-excel-file/browser')
  const head = columns.map(({ text }) => ({ value: text, type: String, fontWeight: 'bold' as const }))
  const body = rows.map((row, index) =>
    columns.map(({ value }) =>
      sheetCell(typeof value === 'function' ? value(row, index) : Reflect.get(row, value)),
    ),
  )
  await write([head, ...body], { stickyRowsCount: 1 }).toFile(`${name}.xlsx`)
}
