import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { NewPayroll, Payroll, PayrollEmployee } from './payroll'

const readActive = async <Row>(table: string) =>
  listOf<Row>(await $tenant.get(path`${table}?active=true&entity_id=${session.text('ENTITY_ID')}`))

export const readPayrolls = () => readActive<Payroll>('incentives')
export const readEmployees = () => readActive<PayrollEmployee>('employee')

/** New records, or one. If the answer is lost, it looks whether all these people are on the payroll now. */
export function storePayroll(address: string, incentive: NewPayroll | NewPayroll[]) {
  const find = async () => {
    const paid = new Set((await readPayrolls()).map(({ employee_id }) => String(employee_id)))
    return [incentive].flat().every(({ employee_id }) => paid.has(String(employee_id))) || undefined
  }
  const create = async () => Boolean(await $tenant.post(address, { incentive }))
  return createOnce(find, create)(incentive)
}
