import { derivedList, type ListedRows } from '@/kit/lists/listed-rows'
import type { Id } from '@/kit/values/ids'
import { common_fn_distinct_array } from '@/kit/values/list-rows'

/** Returns a list with each employee or KPI once, even if the server lists it for each assignment. */
export const eachOnce = <Row extends { id: Id }>(list: ListedRows<Row>) =>
  derivedList(() => common_fn_distinct_array(list.rows, ['id']), list)
