import { addDays, addMonths, firstOfMonth, lastOfMonth, monthOfYear } from './days'
import { numberOf, twoDecimals } from './figures'
import type { ConsolidatedInstalment, Instalment, LiftEntry, Period, Typed } from './lift-entry'

export const PAYMENT_FREQUENCIES = [
  'Full in advance',
  'Monthly',
  'Quarterly',
  'Half Yearly',
  'Annual',
] as const
export type PaymentFrequency = (typeof PAYMENT_FREQUENCIES)[number]
type Stepped = Exclude<PaymentFrequency, 'Full in advance'>

const MONTHS: Record<Stepped, number> = { Monthly: 1, Quarterly: 3, 'Half Yearly': 6, Annual: 12 }

/** How the customer pays. */
export interface PaymentChoice {
  payment_frequency: PaymentFrequency | null
  payment_term_id: { id: number; term: string } | null
  tax_mstr_id: { id: number; taxper: Typed } | null
  /**
   * "moving" counts instalments from the start of each period. "fin" splits them at the months, quarters,
   * halves or years of the financial year.
   */
  paymentYrRadio: 'moving' | 'fin'
}

/** The rules for instalments, which differ between pages. */
export interface PaymentRules {
  /**
   * For payment by financial year: which instalments are dated on the first day of their period instead of
   * the first of that month. These are the first one of each period, only the first one of the lift, or none.
   */
  keepsFirstDay: Record<Stepped, 'each period' | 'lift' | 'none'>
  /** Returns the months paid for with an instalment and the price per month, if the page saves them. */
  monthsOf?(
    period: Period,
    paid: { basic_value: string; months: number },
    choice: PaymentChoice,
  ): Pick<Instalment, 'total_month' | 'per_month'>
}

/** The first instalment of each period is dated on the day the period begins. */
export const eachPeriodKeepsFirstDay: PaymentRules['keepsFirstDay'] = {
  Monthly: 'each period',
  Quarterly: 'each period',
  'Half Yearly': 'each period',
  Annual: 'each period',
}

interface Dated {
  payment_date: string
  due_date: string
}

const aMonthOn = (day: string) => addDays(addMonths(day, 1), -1)

const isPaidAfterwards = ({ payment_term_id: term }: PaymentChoice) => term?.term === 'After Completion'

/** Returns the total including tax, or 0 while no tax is chosen. */
export const totalWithTax = (basicValue: number, { tax_mstr_id: tax }: PaymentChoice): number =>
  tax && basicValue > 0 ? basicValue + (basicValue * numberOf(tax.taxper)) / 100 : 0

function amounts(basic_value: string, taxPercent: number) {
  const tax_amount = twoDecimals((Number(basic_value) * taxPercent) / 100)
  const total_value = twoDecimals(Number(basic_value) + Number(tax_amount))
  const tds_value = twoDecimals(Number(total_value) - Number(total_value) * 0.1)
  return { basic_value, tax_amount, total_value, tds_value }
}

/** Returns the dates of the single instalment for the frequency "Full in advance". */
function inAdvance(lift: LiftEntry, choice: PaymentChoice): Dated[] {
  const start = lift.amc_dataset[0]?.amc_start_date
  if (!start) return []
  const afterwards = isPaidAfterwards(choice)
  if (choice.paymentYrRadio === 'moving') {
    const due_date = aMonthOn(start)
    return [{ payment_date: afterwards ? due_date : start, due_date }]
  }
  const anchor = afterwards ? lastOfMonth(start) : firstOfMonth(start)
  return [{ payment_date: start > anchor ? start : anchor, due_date: aMonthOn(anchor) }]
}

/** Divides a period into instalments of `step` months, counted from its first day. */
function* byStep(start: string, total: number, step: number, afterwards: boolean) {
  let day = start
  for (let left = total; left > 0; left -= step) {
    const months = Math.min(step, left)
    const next = addMonths(day, months)
    yield { months, payment_date: afterwards ? addDays(next, -1) : day, due_date: aMonthOn(day) }
    day = next
  }
}

/** Divides a period into one instalment for each month, quarter, half or year of the financial year. */
function* byBucket(start: string, total: number, bucket: number, afterwards: boolean) {
  let day = firstOfMonth(start)
  for (let left = total; left > 0;) {
    const months = Math.min(bucket - (monthOfYear(day) % bucket), left)
    const next = addMonths(day, months)
    const anchor = afterwards ? addDays(next, -1) : day
    yield { months, payment_date: anchor, due_date: aMonthOn(anchor) }
    day = next
    left -= months
  }
}

/** Leaves out the instalments of free periods, unless the lift has no others, and numbers the rest again. */
function withoutFree(all: Instalment[]): Instalment[] {
  const priced = all.filter(({ basic_value }) => Number(basic_value) > 0)
  return priced.length ? priced.map((one, place) => ({ ...one, sno: place + 1 })) : all
}

function instalmentsOf(lift: LiftEntry, choice: PaymentChoice, { keepsFirstDay, monthsOf }: PaymentRules) {
  const { payment_frequency: frequency } = choice
  const taxPercent = numberOf(choice.tax_mstr_id?.taxper)
  const all: Instalment[] = []
  const add = ({ payment_date, due_date }: Dated, basicValue: number, period: Period, months: number) => {
    const basic_value = twoDecimals(basicValue)
    all.push({
      sno: all.length + 1,
      lift_id: lift.lift_id,
      payment_date,
      due_date,
      ...amounts(basic_value, taxPercent),
      ...monthsOf?.(period, { basic_value, months }, choice),
    })
  }

  const [first] = lift.amc_dataset
  if (!frequency || !first?.amc_start_date) return all
  if (frequency === 'Full in advance') {
    const basic = lift.amc_dataset.reduce((sum, { basic_value }) => sum + numberOf(basic_value), 0)
    for (const dated of inAdvance(lift, choice)) add(dated, basic, first, first.total_month)
    return all
  }

  const isMoving = choice.paymentYrRadio === 'moving'
  const afterwards = isPaidAfterwards(choice)
  const divide = isMoving ? byStep : byBucket
  const keeper = keepsFirstDay[frequency]
  for (const period of lift.amc_dataset) {
    const start = period.amc_start_date
    if (!start) continue
    let isFirst = true
    for (const { months, ...dated } of divide(start, period.total_month, MONTHS[frequency], afterwards)) {
      const keeps = isFirst && (keeper === 'each period' || (keeper === 'lift' && all.length === 0))
      if (!isMoving && keeps && start > dated.payment_date) dated.payment_date = start
      add(dated, numberOf(period.per_month) * months, period, months)
      isFirst = false
    }
  }
  return withoutFree(all)
}

/** Returns the lifts with new instalments. They stay unchanged while the tax or the frequency is missing. */
export const withInstalments = (
  lifts: readonly LiftEntry[],
  choice: PaymentChoice,
  rules: PaymentRules,
): LiftEntry[] =>
  choice.tax_mstr_id && choice.payment_frequency
    ? lifts.map((lift) => ({ ...lift, payment_table_dataset: instalmentsOf(lift, choice, rules) }))
    : [...lifts]

/** The rate of a tax that is no longer in use is only known to 0.01 %. */
const RATE_ROUNDING = 0.0001

/**
 * Whether a lift's instalments still fit its periods and the tax, given those calculated now. They must add
 * up to the same price and the same tax, and begin and end in the same months. A cent per month is allowed,
 * because the price per month is rounded, and so is the tax. Without periods, nothing is known, so the
 * instalments stay.
 */
export function fitsPeriods({ payment_table_dataset: paid }: LiftEntry, calculated: LiftEntry): boolean {
  const { amc_dataset, payment_table_dataset: expected } = calculated
  if (!expected.length || !paid.length) return !expected.length
  const totalOf = (rows: readonly Instalment[], amount: 'basic_value' | 'tax_amount') =>
    rows.reduce((sum, row) => sum + Number(row[amount]), 0)
  const gapOf = (amount: 'basic_value' | 'tax_amount') =>
    Math.abs(totalOf(expected, amount) - totalOf(paid, amount))
  const monthsOf = (rows: readonly Instalment[]) =>
    [rows[0], rows.at(-1)].map((row) => row?.payment_date?.slice(0, 7)).join()
  const months = amc_dataset.reduce((sum, { total_month }) => sum + total_month, 0)
  const taxRounding = (months + expected.length) / 100 + totalOf(expected, 'basic_value') * RATE_ROUNDING
  return (
    monthsOf(paid) === monthsOf(expected) &&
    gapOf('basic_value') <= months / 100 &&
    gapOf('tax_amount') <= taxRounding
  )
}

/** Adds up the instalments of all lifts by day. */
export function consolidated(lifts: readonly LiftEntry[]): ConsolidatedInstalment[] {
  const days = new Map<string, [basic: number, tax: number, total: number]>()
  for (const { payment_table_dataset } of lifts)
    for (const { payment_date, basic_value, tax_amount, total_value } of payment_table_dataset) {
      const [basic, tax, total] = days.get(payment_date) ?? [0, 0, 0]
      days.set(payment_date, [basic + +basic_value, tax + +tax_amount, total + +total_value])
    }
  return [...days]
    .sort(([one], [other]) => (one < other ? -1 : 1))
    .map(([payment_date, [basic, tax, total]], place) => ({
      sno: place + 1,
      payment_date,
      basic_value: twoDecimals(basic),
      tax_amount: twoDecimals(tax),
      total_value: twoDecimals(total),
    }))
}
