import type { Row } from '../../engine/table'

/**
 * Returns the row that applied on a day, from successive rows of one person. A row that has ended keeps its
 * last day. An inactive row without a last day was withdrawn.
 */
export const inForce = (rows: readonly Row[], day: string, from = 'effective_from', to = 'effective_to') =>
  rows.findLast(
    (row) =>
      (row.active || row[to]) && String(row[from] ?? '') <= day && (!row[to] || day <= String(row[to])),
  )
