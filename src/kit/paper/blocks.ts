/** A part of a document. `writePdf` prints a list of them, and `PaperBlocks` shows it on the screen. */
export type PaperBlock =
  | { heading: string }
  | { text: string; strong?: boolean; align?: PaperAlign }
  | { facts: readonly (readonly [name: string, value: string])[] }
  | PaperTable
  | PaperHalves
  /** Blocks that stay on one page. They have to be short enough for it. */
  | { together: readonly PaperBlock[] }
  /** A PNG or JPEG as a data URL, with its width in points. */
  | { picture: string; width: number; align?: PaperAlign }

export type PaperAlign = 'start' | 'center' | 'end'

/** A table that repeats its header on every page. */
export interface PaperTable {
  columns: readonly PaperColumn[]
  /** A cell for each column. Cells that another one spans are left empty. */
  rows: readonly (readonly (string | PaperCell)[])[]
  /** Draws lines around every cell, not only below the rows. */
  framed?: boolean
  /** Whether to keep the table on one page. It has to be short enough for it. */
  whole?: boolean
}

export interface PaperColumn {
  text: string
  /** A heading above this column and its neighbours with the same group. */
  group?: string
  /** Its share of the width; 1 by default. */
  grow?: number
  /** The alignment of the cells: "end" for numbers. */
  align?: PaperAlign
  /** The alignment of the heading; by default that of the cells. */
  head?: PaperAlign
}

export interface PaperCell {
  text: string
  strong?: boolean
  /** The number of columns and rows that the cell spans. */
  columns?: number
  rows?: number
}

/** Two lists of blocks side by side: addresses, or text next to a picture. */
export interface PaperHalves {
  halves: readonly [readonly PaperBlock[], readonly PaperBlock[]]
  /** Their shares of the width; [1, 1] by default. */
  grow?: readonly [number, number]
  framed?: boolean
}

/** A cell with the number of columns and rows that it spans. */
export interface PlacedCell extends PaperCell {
  columns: number
  rows: number
  align: PaperAlign
}

/** The cells of a row; null where another cell spans the place. */
export type PlacedRow = (PlacedCell | null)[]

/** Returns one row of headings, or two if some columns have a group. */
export function headRows(columns: readonly PaperColumn[]): PlacedRow[] {
  const grouped = columns.some(({ group }) => group)
  const own = columns.map(({ text, group, align = 'start', head = align }): PlacedCell => ({
    text,
    align: head,
    columns: 1,
    rows: grouped && !group ? 2 : 1,
  }))
  if (!grouped) return [own]
  const above = columns.map(({ group }, place) => {
    if (!group) return own[place]!
    if (columns[place - 1]?.group === group) return null
    const end = columns.findIndex((column, later) => later > place && column.group !== group)
    const reach = (end < 0 ? columns.length : end) - place
    return { text: group, align: 'center' as const, columns: reach, rows: 1 }
  })
  return [above, own.map((cell, place) => (columns[place]!.group ? cell : null))]
}

export function bodyRows({ columns, rows }: PaperTable): PlacedRow[] {
  const placed: PlacedRow[] = rows.map(() => Array<PlacedCell | null>(columns.length).fill(null))
  const taken = rows.map(() => new Set<number>())
  rows.forEach((row, line) =>
    columns.forEach(({ align = 'start' }, place) => {
      if (taken[line]!.has(place)) return
      const given = row[place] ?? ''
      // The server may send codes as numbers.
      const own = given instanceof Object ? given : { text: String(given) }
      const cell = { columns: 1, rows: 1, align, ...own }
      placed[line]![place] = cell
      for (const below of taken.slice(line, line + cell.rows))
        for (let beside = place; beside < place + cell.columns; beside += 1) below.add(beside)
    }),
  )
  return placed
}
