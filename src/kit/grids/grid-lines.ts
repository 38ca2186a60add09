/** One line of a grid: a record, or a part of one. */
export interface GridLine<Row, Part = Row> {
  row: Row
  /** Null for a record without parts. */
  part: Part | null
  /** Its index among all lines. */
  place: number
  /** The number of lines that the record's own cells span; 0 below the first one. */
  span: number
}

/** Returns the lines of some records. Without `parts` each record is one line. */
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
