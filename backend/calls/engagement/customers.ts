/*
 * Answers a report that starts from the `customer_target` rows given by `visibleRows`, joins each
 * to its customer and turns ids into names through `records`.
 */
import type { Calls } from '../../engine/call'
import { visibleRows } from '../../engine/scope'
import { same } from '../../engine/values'
import { findTable } from '../../tables'

export const customerCalls: Calls = {
  // Returns one row for each customer and month with a target.
  'GET customer_reports': (call) => {
    const { records, query } = call
    const entity_id = query.one('entity_id')
    const nameOf = (table: string, id: unknown) => records.get(table, id)?.name ?? null
    return {
      data: visibleRows(call, findTable('customer_target')).flatMap((target) => {
        const customer = records.get('customer', target.customer_id)
        // An empty array makes `flatMap` drop the target. The comparison is with `false` itself,
        // so a target whose `active` is null or undefined still counts.
        if (!customer || target.active === false || !same(target.entity_id, entity_id)) return []
        return {
          Year: target.year,
          Month: target.month,
          division_name: nameOf('division', customer.division_id),
          subdivision: customer.subdivision,
          Customer_ucc: customer.ucc_name,
          Customer_name: customer.name,
          Employee_name: nameOf('employee', target.employee_id || customer.employee_id),
          Segment_name: customer.customer_type,
          Customer_target: target.target,
        }
      }),
    }
  },
}
