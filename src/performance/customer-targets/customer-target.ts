import { fittingRows, sameId, type Id } from '@/kit/values/ids'
import { firstFault } from '@/kit/values/numbers'

/** Stands in for the employee while a customer has none. */
export const NOBODY = 'New Employee'

export interface Salesman {
  employee_id: Id
  Salesman: string
}

/** What is to be sold to a customer in a month. */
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

/** The targets of a year, though more may have come. A customer who has only others begins anew. */
export function targetsIn(year: string, read: readonly TargetRow[]): TargetRow[] {
  const rows = fittingRows(read, { year })
  for (const row of read) {
    if (rows.some(({ customer_id }) => sameId(customer_id, row.customer_id))) continue
    rows.push({ ...row, id: null, employee_id: null, employee_name: NOBODY, Month: null, target: null })
  }
  return rows
}

/** A salesman who has been chosen stands in the place of the name. */
export const sellerOf = ({ employee_id, employee_name }: TargetRow) => Number(employee_name) || employee_id

/** Why these rows can't be stored among all of them; empty when they can. */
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
