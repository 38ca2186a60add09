/** One line of a grid: a record, or a part of one. */
export interface GridLine<Row, Part = Row> {
  row: Row
  /** Null for a record without parts. */
  part: Part | null
  /** Among all lines. */
  place: number
  /** How many lines the cells of the record stand beside; 0 below the first one. */
  span: number
}

/** The lines of some records. Without `parts` each record is a line. */
export function gridLines<Row, Part>(
  rows: readonly Row[],
  parts?: (row: Row) => readonly Part[],
): GridLine<Row, Part>[] {
  const lines: GridLine<Row, Part>[] = []
  for (const row of rows) {
    const own = parts ? parts(row) : [row as unknown as Part]
    const shown = own.length ? own : [null]
    shown.forEach((part, index) =>
      lines.push({ row, part, place: lines.length, span: index ? 0 : shown.length }),
    )
  }
  return lines
}
