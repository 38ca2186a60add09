import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { wasRefused } from '@/kit/requests/lost-answers'
import { dayjs, STORED_DATE } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { batchTag, type PayFrequency, type PayPeriod } from './periods'

/** Whose periods are set: employees with an incentive on their ratings, or pairs with one on a goal. */
export interface RatingPayee {
  incentive_id: Id
  employee_id: Id
}
export interface GoalPayee {
  non_app_inc_id: Id
  emp_id: Id
  kpi_id: Id
}

export interface PayKind<Payee> {
  /** Where the periods are stored, and the member that holds them. */
  store: string
  record: string
  /** Where those in force are ended, and the member that names their owners. */
  end: string
  owners: string
  ownerOf: (payee: Payee) => Id
  keys: (payee: Payee) => object
  prefix: string
}

export const ratingPay: PayKind<RatingPayee> = {
  store: 'frequency_detail_bulkrecord_insert',
  record: 'frequency_detail',
  end: 'frequency_detail/update',
  owners: 'incentive_ids',
  ownerOf: ({ incentive_id }) => incentive_id,
  keys: ({ incentive_id, employee_id }) => ({ incentive_id, employee_id }),
  prefix: 'frequency_',
}

export const goalPay: PayKind<GoalPayee> = {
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
  effective_from: string | null
  /** The signed-in user, as a number except in one of the dialogs. */
  created_by: number | string
}

export const payRows = <Payee>(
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

export const storePeriods = <Payee>(kind: PayKind<Payee>, payees: readonly Payee[], payment: Payment) =>
  $tenant.post(kind.store, { [kind.record]: payRows(kind, payees, payment) })

export const yesterday = () => dayjs().subtract(1, 'day').format(STORED_DATE)

/**
 * Ends the periods in force, as of yesterday; new ones have to follow. Those of a try whose answer was lost end on the day
 * they began.
 */
export const endPeriods = <Payee>(kind: PayKind<Payee>, payees: readonly Payee[], begun: string | null) =>
  $tenant.get(kind.end, {
    params: {
      effective_to: begun ?? yesterday(),
      updated_by: session.text('USER_ID'),
      [kind.owners]: payees.map(kind.ownerOf),
      entity_id: session.text('ENTITY_ID'),
    },
  })

/** Stores the first periods of people, once: those of a try whose answer was lost end before the next one. */
export function storeFirstPeriods<Payee>(kind: PayKind<Payee>) {
  let perhapsStored: readonly Payee[] = []
  let begun: string | null = null
  return async (payees: readonly Payee[], payment: Payment) => {
    if (perhapsStored.length) await endPeriods(kind, perhapsStored, begun)
    perhapsStored = payees
    begun = payment.effective_from
    try {
      await storePeriods(kind, payees, payment)
    } catch (error) {
      if (wasRefused(error)) perhapsStored = []
      throw error
    }
  }
}
