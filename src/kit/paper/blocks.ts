/** What stands on a page, from above to below. `writePdf` prints it, and `PaperBlocks` draws it on the screen. */
export type PaperBlock =
  | { heading: string }
  | { text: string; strong?: boolean; align?: PaperAlign }
  | { facts: readonly (readonly [name: string, value: string])[] }
  | PaperTable
  | PaperHalves
  /** These stand on one page; they have to be short enough for it. */
  | { together: readonly PaperBlock[] }
  /** A PNG or JPEG as a data address, and its width in points. */
  | { picture: string; width: number; align?: PaperAlign }

export type PaperAlign = 'start' | 'center' | 'end'

/** Its head stands on every page. */
export interface PaperTable {
  columns: readonly PaperColumn[]
  /** A cell for each column; those that another one reaches over are left empty. */
  rows: readonly (readonly (string | PaperCell)[])[]
  /** Lines around every cell, not only below the rows. */
  framed?: boolean
  /** Short enough for one page, and not to be torn apart. */
  whole?: boolean
}

export interface PaperColumn {
  text: string
  /** Stands above the headings of all neighbours that name the same group. */
  group?: string
  /** Share of the width; 1 unless said otherwise. */
  grow?: number
  /** Figures stand at the end. */
  align?: PaperAlign
  /** Where the heading stands, unless it stands as the cells do. */
  head?: PaperAlign
}

export interface PaperCell {
  text: string
  strong?: boolean
  /** How many columns and rows it reaches over. */
  columns?: number
  rows?: number
}

/** Two lists beside each other: addresses, or a text beside a picture. */
export interface PaperHalves {
  halves: readonly [readonly PaperBlock[], readonly PaperBlock[]]
  /** Their shares of the width; [1, 1] unless said otherwise. */
  grow?: readonly [number, number]
  framed?: boolean
}

/** A cell in its place. */
export interface PlacedCell extends PaperCell {
  columns: number
  rows: number
  align: PaperAlign
}

/** A place is null where another cell reaches over it. */
export type PlacedRow = (PlacedCell | null)[]

/** One row of headings, or two where columns have a group. */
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
      // Codes can arrive as numbers.
      const own = given instanceof Object ? given : { text: String(given) }
      const cell = { columns: 1, rows: 1, align, ...own }
      placed[line]![place] = cell
      for (const below of taken.slice(line, line + cell.rows))
        for (let beside = place; beside < place + cell.columns; beside += 1) below.add(beside)
    }),
  )
  return placed
}
