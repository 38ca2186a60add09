import { comparable } from './same-text'

/** Returns a function that names rows. Names that several rows have get a code: "Anita Das (E014)". */
export function distinctNames<Row>(
  rows: readonly Row[],
  nameOf: (row: Row) => string,
  codeOf: (row: Row) => string | null | undefined,
): (row: Row) => string {
  const counts = new Map<string, number>()
  for (const row of rows) {
    const name = comparable(nameOf(row))
    counts.set(name, (counts.get(name) ?? 0) + 1)
  }
  return (row) => {
    const name = nameOf(row)
    const code = codeOf(row)
    return code && counts.get(comparable(name))! > 1 ? `${name} (${code})` : name
  }
}
