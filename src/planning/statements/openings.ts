import type { StatementRow } from './statement'

interface Copy extends StatementRow {
  /** When it was copied; not every answer says so. */
  inserted_at?: string | null
}

/**
 * Tells copies by the time at which their statement was opened for a change: then all of its rows are copied, one after the
 * other, so that a particular which comes again belongs to the next time.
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
