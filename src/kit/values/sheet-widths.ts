/** A cell as the library for writing workbooks takes it. */
interface WrittenCell {
  value?: unknown
  format?: string
  columnSpan?: number
}

/** The widest and the narrowest column, in letters. */
export const WIDEST = 60
const NARROWEST = 6
/** Extra space for the lines between the columns, and for bold headings. */
const ROOM = 2

/** Returns how many letters a cell shows. */
function lengthOf({ value, format }: WrittenCell): number {
  if (value instanceof Date) return format?.length ?? 0
  if (typeof value !== 'number' || !format) {
    return String(value ?? '')
      .split('\n')
      .reduce((longest, line) => Math.max(longest, line.length), 0)
  }
  const [whole = '', decimals = ''] = format.split('.')
  const digits = Math.trunc(Math.abs(value)).toString().length + Number(value < 0)
  return digits + (whole.includes(',') ? Math.floor(digits / 2) : 0) + (decimals ? decimals.length + 1 : 0)
}

/** Returns column widths that fit the content. A date or number without enough space would show as "###". */
export function sheetWidths(lines: readonly (readonly (WrittenCell | null)[])[]): { width: number }[] {
  const lengths: number[] = []
  for (const line of lines)
    line.forEach((cell, place) => {
      const length = cell && (cell.columnSpan ?? 1) === 1 ? lengthOf(cell) : 0
      lengths[place] = Math.max(lengths[place] ?? 0, length)
    })
  return lengths.map((length) => ({ width: Math.min(Math.max(length, NARROWEST), WIDEST) + ROOM }))
}
