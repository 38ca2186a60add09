import type { Id } from '../values/ids'
import { readTimeStamp } from '../values/dates'
import { derivedList, type ListedRows } from './listed-rows'

/**
 * Returns the rows with the latest first: by a date if one is named, otherwise by id. Rows without the date
 * come last.
 */
export function latestFirst<Row extends { id: Id }>(rows: readonly Row[], date?: keyof Row): Row[] {
  const keyed = rows.map((row) => ({
    row,
    time: date ? (readTimeStamp(row[date])?.valueOf() ?? -Infinity) : 0,
  }))
  return keyed
    .sort((one, other) => {
      if (one.time !== other.time) return one.time < other.time ? 1 : -1
      return Number(other.row.id) - Number(one.row.id)
    })
    .map(({ row }) => row)
}

/** Returns a list with the latest rows first. See `latestFirst`. */
export const latestFirstList = <Row extends { id: Id }>(
  list: ListedRows<Row>,
  date?: NoInfer<keyof Row>,
): ListedRows<Row> => derivedList(() => latestFirst(list.rows, date), list)
