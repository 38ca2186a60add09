import { $tenant } from '@/frame/requests/http'
import { createOnce } from '@/kit/requests/create-once'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { ifFound } from '@/kit/requests/rejections'
import { sameId, sameValues } from '@/kit/values/ids'
import { paidPeople, stillApplies, type NewPayroll, type Payroll, type PayrollEmployee } from './payroll'

const readActive = <Row>(table: string, entity: string) =>
  rowsOrNone<Row>($tenant.get(path`${table}?active=true&entity_id=${entity}`))

export const readPayrolls = (entity: string) => readActive<Payroll>('incentives', entity)

/**
 * Whether an employee is already paid on some of the days of a payroll record. `id` excludes the record itself.
 */
export async function isPaidThen(
  { id, employee_id, from_date, to_date }: Pick<Payroll, 'employee_id' | 'from_date'> & Partial<Payroll>,
  entity: string,
): Promise<boolean> {
  const found = await ifFound($tenant.get(path`validate_payroll/${employee_id}/${entity}`))
  if (found && !listOf(found).length) return false
  // Only the list says which of the records are active, and when they end.
  return (await readPayrolls(entity)).some(
    (other) =>
      sameId(other.employee_id, employee_id) &&
      !sameId(other.id, id) &&
      stillApplies(other, from_date) &&
      stillApplies({ to_date: to_date ?? null }, other.from_date),
  )
}

export const readEmployees = (entity: string) => readActive<PayrollEmployee>('employee', entity)

/** Returns a function that adds an employee to the payroll. Retries never create a second record. */
export const payrollAdder = () =>
  createOnce({
    find: async (sent: NewPayroll) =>
      (await readPayrolls(sent.entity)).filter(
        (payroll) => sameValues(payroll, sent, 'employee_id') && stillApplies(payroll, sent.from_date),
      ),
    known: () => [],
    create: async (incentive) => void (await $tenant.post('incentives', { incentive })),
    change: ({ id }, incentive) => $tenant.put(path`incentives/${id}`, { incentive }),
  })

/** Adds several employees to the payroll. If the response is lost, it checks whether all have been added. */
export const storePayrolls = (records: NewPayroll[]) =>
  createOnce({
    async find(sent: NewPayroll[]) {
      const payrolls = await readPayrolls(sent[0]!.entity)
      const isPaid = paidPeople(payrolls, ({ employee_id }) => String(employee_id))
      return sent.every(({ employee_id, from_date }) => isPaid(String(employee_id), from_date))
        ? payrolls
        : []
    },
    known: () => [],
    create: async (incentive) => void (await $tenant.post('add_payroll_multiple_insert', { incentive })),
  })(records)
