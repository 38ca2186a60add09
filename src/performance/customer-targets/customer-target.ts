import { matchingRows, sameId, type Id } from '@/kit/values/ids'
import { firstFault } from '@/kit/values/numbers'

/** The `employee_name` of a customer who has no target yet. */
export const NEW_EMPLOYEE = 'New Employee'

export interface Salesman {
  employee_id: Id
  Salesman: string
}

/** The sales target for a customer in one month. */
export interface TargetRow {
  id: Id | null
  customer_id: Id
  customer_name: string
  employee_id: Id | null
  employee_name: Id | string | null
  Month: string | null
  target: number | string | null
  Salesman: Salesman[] | null
  year?: string | null
}

/** Returns the targets of one year. Customers who only have targets in other years get an empty row. */
export function targetsIn(year: string, read: readonly TargetRow[]): TargetRow[] {
  const rows = matchingRows(read, { year })
  for (const row of read) {
    if (rows.some(({ customer_id }) => sameId(customer_id, row.customer_id))) continue
    rows.push({ ...row, id: null, employee_id: null, employee_name: NEW_EMPLOYEE, Month: null, target: null })
  }
  return rows
}

/** Returns the person to save: the salesman, whose id `employee_name` then holds, or the employee. */
export const sellerOf = ({ employee_id, employee_name }: TargetRow) => Number(employee_name) || employee_id

/** Returns why the changed rows cannot be saved, or an empty string. */
export function targetFault(changed: readonly TargetRow[], rows: readonly TargetRow[]): string {
  for (const row of changed) {
    const { customer_name, customer_id, Month } = row
    if (!Month) return `Choose the month for ${customer_name}`
    if (!sellerOf(row)) return `Choose the employee for ${customer_name}`
    const ofMonth = rows.filter((one) => sameId(one.customer_id, customer_id) && one.Month === Month)
    if (ofMonth.length > 1) return `${customer_name} has more than one target for ${Month}`
  }
  return firstFault(changed.map(({ customer_name, target }) => [customer_name, target]))
}
