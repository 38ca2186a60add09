import { sameId, toIds, type Id } from '@/kit/values/ids'

/**
 * Returns the rows that name a branch, such as its holidays or weekly days off. If none does, returns all
 * rows.
 */
export function rowsOfBranch<Row>(
  rows: readonly Row[],
  branch: Id | null,
  branchesOf: (row: Row) => Id[] | null,
): readonly Row[] {
  const own = rows.filter((row) => toIds(branchesOf(row)).some((id) => sameId(id, branch)))
  return own.length ? own : rows
}
