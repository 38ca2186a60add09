import type { Row } from '../../engine/table'

/**
 * Of somebody's rows that follow one another, the one that applied on a day. A row that has ended keeps its last day;
 * one that is inactive without such a day was taken back.
 */
export const inForce = (rows: readonly Row[], day: string, from = 'effective_from', to = 'effective_to') =>
  rows.findLast(
    (row) =>
      (row.active || row[to]) && String(row[from] ?? '') <= day && (!row[to] || day <= String(row[to])),
  )
