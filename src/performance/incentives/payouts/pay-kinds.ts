import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { rowsOrNone } from '@/kit/requests/list-of'
import { partlySaved } from '@/kit/requests/partly-saved'
import { refreshed } from '@/kit/requests/shared-record'
import { dayBefore, latestOf, today } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { switchOffAll } from '../../switch-off'
import { batchTag, type PayFrequency, type PayPeriod } from './periods'

/** An employee who is paid for ratings. */
export interface RatingPayee {
  incentive_id: Id
  employee_id: Id
}
export interface GoalPayee {
  non_app_inc_id: Id
  emp_id: Id
  kpi_id: Id
}

/** An incentive or a period, with its employee and, for goals, its KPI. */
interface PaidRow {
  id: Id
  employee_id?: Id
  emp_id?: Id
  kpi_id?: Id
}

export interface PayKind<Payee> {
  /** The request that lists incentives, and its parameters for all employees. */
  incentives: string
  all: object
  /** Whether an incentive or a period belongs to a payee. */
  isOf: (row: PaidRow, payee: Payee) => boolean
  /** The field of a payee that holds the id of the incentive. */
  incentive: 'incentive_id' | 'non_app_inc_id'
  /** The request that lists periods. It takes the same parameters as `incentives`. */
  periods: string
  /** The request that saves periods, and the field that contains them. */
  store: string
  record: string
  /** The request that ends the current periods, and its parameter for the ids of their incentives. */
  end: string
  owners: string
  ownerOf: (payee: Payee) => Id
  keys: (payee: Payee) => object
  prefix: string
  /** Whether the pay-out report leaves out periods without a date. */
  needsDates?: boolean
}

export const ratingPay: PayKind<RatingPayee> = {
  incentives: 'incentive_detail/basic_filter',
  all: {
    designation_id: 'no_designation_id',
    branch_id: 'no_branch_id',
    department_id: 'no_department_id',
    subdepartment_id: 'no_subdepartment_id',
    employee_id: 'no_employee_id',
  },
  isOf: (row, { employee_id }) => sameId(row.employee_id, employee_id),
  incentive: 'incentive_id',
  periods: 'frequency_detail/basic_filter',
  store: 'frequency_detail_bulkrecord_insert',
  record: 'frequency_detail',
  end: 'frequency_detail/update',
  owners: 'incentive_ids',
  ownerOf: ({ incentive_id }) => incentive_id,
  keys: ({ incentive_id, employee_id }) => ({ incentive_id, employee_id }),
  prefix: 'frequency_',
}

export const goalPay: PayKind<GoalPayee> = {
  incentives: 'non_appraisals_employee_kpi_multi_filter',
  all: {
    department_id: 'no_department_id',
    branch_id: 'no_branch_id',
    subdepartment_id: 'no_subdepartment_id',
    employee_id: 'no_employee_id',
    kpi_id: 'no_kpi_id',
    effective_to: 'isNotNull',
  },
  isOf: (row, { emp_id, kpi_id }) => sameId(row.emp_id, emp_id) && sameId(row.kpi_id, kpi_id),
  incentive: 'non_app_inc_id',
  needsDates: true,
  periods: 'pay_out_employee_kpi_multi_filter',
  store: 'non__appraisal__pay__out_multiple_insert',
  record: 'non__appraisal__pay__out',
  end: 'non_appraisals_pay_out_detail_update',
  owners: 'non_app_inc_id',
  ownerOf: ({ non_app_inc_id }) => non_app_inc_id,
  keys: ({ non_app_inc_id, emp_id, kpi_id }) => ({ non_app_inc_id, emp_id, kpi_id }),
  prefix: 'Non_Appraisal_Pay_Out_',
}

interface Payment {
  type: PayFrequency
  periods: readonly PayPeriod[]
  effective_from: string
  /** The signed-in user. This is a number, except when the dates for ratings are changed. */
  created_by: number | string
}

const payRows = <Payee>(
  { keys, prefix }: PayKind<Payee>,
  payees: readonly Payee[],
  { type, periods, effective_from, created_by }: Payment,
) => {
  const unique_string = batchTag(prefix, new Date())
  return payees.flatMap((payee) =>
    periods.map(({ sub_type, month, date }) => ({
      ...keys(payee),
      created_by,
      effective_from,
      type,
      sub_type,
      date,
      unique_string,
      month,
      entity: session.text('ENTITY_ID'),
    })),
  )
}

export async function storePeriods<Payee>(kind: PayKind<Payee>, payees: readonly Payee[], payment: Payment) {
  await $tenant.post(kind.store, { [kind.record]: payRows(kind, payees, payment) })
  const undated = payment.periods.filter(({ date }) => !date).map(({ sub_type }) => sub_type)
  if (kind.needsDates && undated.length) {
    global_push_toast(
      'warning',
      `The pay-out report leaves out periods without a date: ${undated.join(', ')}.`,
    )
  }
}

const readActive = <Row>({ all }: { all: object }, address: string) =>
  rowsOrNone<Row>(
    $tenant.get(address, { params: { ...all, active: true, entity_id: session.text('ENTITY_ID') } }),
  )

/** Returns the payees with their current incentives. Others may have replaced those loaded by the screen. */
export function withCurrentIncentives<Payee extends object>(kind: PayKind<Payee>, payees: readonly Payee[]) {
  return refreshed([...payees], async () => {
    const incentives = await readActive<PaidRow>(kind, kind.incentives)
    return payees.map((payee) => {
      const own = incentives.filter((incentive) => kind.isOf(incentive, payee)).map(({ id }) => id)
      const isHeld = own.some((id) => sameId(id, kind.ownerOf(payee)))
      return isHeld || !own.length ? payee : { ...payee, [kind.incentive]: own.at(-1)! }
    })
  })
}

export const yesterday = () => dayBefore(today())

/** Ends the periods of some incentives on a day. */
export const endPeriods = <Payee>(
  kind: PayKind<Payee>,
  payees: readonly Payee[],
  effective_to = yesterday(),
) =>
  switchOffAll(new Set(payees.map(kind.ownerOf)), kind.end, (owners) => ({
    effective_to,
    updated_by: session.text('USER_ID'),
    [kind.owners]: owners,
    entity_id: session.text('ENTITY_ID'),
  }))

/**
 * Ends the current periods of the payees on a day, or on their first day if that is later. Returns whether there
 * were any.
 */
export async function endCurrentPeriods<Payee extends object>(
  kind: PayKind<Payee>,
  payees: readonly Payee[],
  day: string,
): Promise<boolean> {
  const periods = await readActive<PaidRow & Payee & { effective_from: string | null }>(kind, kind.periods)
  const current = periods.filter((period) => payees.some((payee) => kind.isOf(period, payee)))
  if (!current.length) return false
  await endPeriods(kind, current, latestOf(day, ...current.map(({ effective_from }) => effective_from)))
  return true
}

/**
 * Saves the periods of payees who have none yet. Any that they do have end first: a colleague or a failed attempt
 * may have saved them.
 */
export async function storeFirstPeriods<Payee extends object>(
  kind: PayKind<Payee>,
  chosen: readonly Payee[],
  payment: Payment,
) {
  const payees = await withCurrentIncentives(kind, chosen)
  const haveEnded = await endCurrentPeriods(kind, payees, dayBefore(payment.effective_from))
  await storePeriods(kind, payees, payment).catch((error) => {
    if (haveEnded) partlySaved('The previous dates have ended, but the new ones were not saved.')(error)
    throw error
  })
}
