/*
 * Turns the schedule from the page into the plain rows that `recordSets` sends. The same functions
 * feed the fingerprints that decide whether a set is due, so equal entries must give equal rows on
 * every call. Lengths and prices of periods become numbers here, while the record's id is added
 * later, when a set is written.
 */
import { session } from '@/frame/session/session'
import { numberOf, twoDecimals, wholePart } from '../figures'
import type { LiftEntry } from '../lift-entry'
import type { Schedule } from '../workbench/use-schedule'

// The rows that are saved for quotations and contracts, without the id of their quotation or contract.

const entity = () => ({ entity_id: session.number('ENTITY_ID') })

/** Returns the rows for all periods. `more` returns additional fields for the periods of a lift. */
export const periodRows = (lifts: readonly LiftEntry[], more: (lift: LiftEntry) => object) =>
  lifts.flatMap((lift) =>
    lift.amc_dataset.map((period) => ({
      lift_id: lift.lift_id,
      ...entity(),
      renewal_type_id: period.renewal_type_id?.id ?? null,
      no_of_years: wholePart(period.no_of_years),
      no_of_months: wholePart(period.no_of_months),
      no_of_days: wholePart(period.no_of_days),
      total_month: period.total_month,
      amc_start_date: period.amc_start_date,
      start_date: period.amc_start_date,
      end_date: period.end_date,
      basic_value: numberOf(period.basic_value),
      per_month: numberOf(period.per_month),
      hike: numberOf(period.hike),
      ...more(lift),
    })),
  )

/** Returns the lift's previous price per month, or null if it is not known. */
export const previousPrice = ({ previous_contract_per_month: price }: LiftEntry) => ({
  previous_per_month: numberOf(price) ? twoDecimals(numberOf(price)) : null,
})

/**
 * Leaves out `frequency_dates`, because loading works them out again through `withOwnDays`.
 */
export const visitRows = (lifts: readonly LiftEntry[]) =>
  lifts.flatMap(({ lift_id, visit_schedule }) =>
    visit_schedule.map(({ visit_type_id, frequency_id, start_date, end_date }) => ({
      lift_id,
      visit_type_id,
      frequency_id: Number(frequency_id),
      start_date,
      end_date,
    })),
  )

/**
 * Contains the totals, so a changed price makes the payment schedule due again even if none of its
 * own entries changed. A term or tax that is not selected is sent as null.
 */
export const paymentRow = ({ payment, span, total_basic_value, total_value_with_tax }: Schedule) => ({
  ...entity(),
  created_by: session.number('USER_ID'),
  credit_days: wholePart(payment.credit_days),
  basic_value: total_basic_value,
  total_value_with_tax,
  ...span,
  payment_frequency: payment.payment_frequency,
  payment_term_id: payment.payment_term_id?.id ?? null,
  tax_id: payment.tax_mstr_id?.id ?? null,
  year_type: payment.paymentYrRadio,
})

/**
 * Of the remaining fields in `more`, just `total_month` and `per_month` are sent, and only if the
 * instalment has `total_month`; spreading `false` adds nothing.
 */
export const instalmentRows = (lifts: readonly LiftEntry[]) =>
  lifts.flatMap(({ lift_id, payment_table_dataset }) =>
    payment_table_dataset.map(({ payment_date, basic_value, tax_amount, total_value, ...more }) => ({
      lift_id,
      ...entity(),
      payment_date,
      basic_value: Number(basic_value),
      tax_amount: Number(tax_amount),
      total_value: Number(total_value),
      ...('total_month' in more && { total_month: more.total_month, per_month: more.per_month }),
    })),
  )

/**
 * Sends `total_value` as `total_amount`, the name under which `loadedAgreement` reads it back. The
 * numbering is dropped because loading numbers the rows by date again.
 */
export const togetherRows = ({ consolidated }: Schedule) =>
  consolidated.map(({ payment_date, basic_value, tax_amount, total_value }) => ({
    payment_date,
    basic_value,
    tax_amount,
    total_amount: total_value,
  }))
