import type { StatementRow } from './statement'

interface Copy extends StatementRow {
  /** When the row was copied. Some responses do not include it. */
  inserted_at?: string | null
}

/**
 * Adds to each copy when its statement was opened for editing. All of its rows are copied then, one after the
 * other, so a particular that occurs again belongs to the next time.
 */
export function withOpenings<Row extends Copy>(copies: readonly Row[]) {
  const names = new Set<string>()
  let opened: string | null = null
  return copies
    .toSorted((one, other) => (one.inserted_at ?? '').localeCompare(other.inserted_at ?? ''))
    .map((row) => {
      if (names.has(row.particular)) names.clear()
      if (!names.size) opened = row.inserted_at ?? null
      names.add(row.particular)
      return { ...row, opened }
    })
}
