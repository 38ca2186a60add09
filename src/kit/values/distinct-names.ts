import { comparable } from './same-text'

/** Returns a function that names rows, with their code if another row has the same name: "Anita Das (E014)". */
export function distinctNames<Row>(
  rows: readonly Row[],
  nameOf: (row: Row) => string,
  codeOf: (row: Row) => string | null | undefined,
): (row: Row) => string {
  const amounts = new Map<string, number>()
  for (const row of rows) {
    const name = comparable(nameOf(row))
    amounts.set(name, (amounts.get(name) ?? 0) + 1)
  }
  return (row) => {
    const name = nameOf(row)
    const code = codeOf(row)
    return code && amounts.get(comparable(name))! > 1 ? `${name} (${code})` : name
  }
}
