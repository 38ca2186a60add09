import type { Column } from '@/kit/lists/record-rows'
import { wholeAmount } from '@/kit/values/amounts'
import { shownDate } from '@/kit/values/dates'
import { numberOf } from '../../schedules/figures'
import { withDecimals } from '../../schedules/shown'
import type { Typed } from '../../schedules/lift-entry'
import type { ContractLift } from './contract-lifts'

/** A lift, or the total row, which has a label instead of a number. */
export type LiftLine = ContractLift & { sno: number | string }

const TOTAL = 'Total:'

type Amount = 'basic_value' | 'total_value' | 'schedule_till' | 'outstanding_till'
type Shown = Extract<keyof ContractLift, string>

/** Values in the total row are shown unchanged, and missing ones stay empty. */
const column = (
  value: Shown,
  text: string,
  shows: (held: unknown) => string = (held) => String(held || '-'),
): Column<LiftLine> => ({
  value,
  text,
  format: (held, { sno }) => (sno === TOTAL ? String(held ?? '') : shows(held)),
})
const day = (value: Shown, text: string) => column(value, text, (held) => shownDate(held) || '-')
const amount = (value: Amount, text: string): Column<LiftLine> => ({
  ...column(value, text, (held) => withDecimals(held as Typed)),
  align: 'end',
})

const COLUMNS = {
  sno: { value: 'sno', text: 'S.No' } as Column<LiftLine>,
  lift: { ...column('lift_code', 'Lift Code'), lead: true },
  policy: column('policy_name', 'Policy'),
  route: column('route_no', 'Route No'),
  contract: column('contract_no', 'Contract No'),
  start: day('amc_start_date', 'AMC Start Date'),
  end: day('amc_end_date', 'AMC End Date'),
  basic: amount('basic_value', 'Basic Value'),
  total: amount('total_value', 'Total Value'),
  scheduled: amount('schedule_till', 'Scheduled Till'),
  outstanding: amount('outstanding_till', 'Outstanding Till'),
  status: column('lift_status', 'Lift Status'),
  building: column('building_name', 'Building'),
  block: column('block_name', 'Block'),
  actions: { value: 'actions', text: 'Action' } as Column<LiftLine>,
}

/** Returns the columns with these names, in this order. */
export const liftColumns = (names: string): Column<LiftLine>[] =>
  names.split(' ').map((name) => COLUMNS[name as keyof typeof COLUMNS])

const sum = (lines: readonly LiftLine[], amount: Amount) => {
  const values = lines.map((line) => numberOf(line[amount])).filter((value) => value > 0)
  return values.length ? wholeAmount(values.reduce((one, other) => one + other)) : '-'
}

/** Returns a function that creates the total row, with the sums of these amounts. */
export const sumsOf =
  (...amounts: Amount[]) =>
  (lines: readonly LiftLine[]): Partial<LiftLine> => ({
    sno: TOTAL,
    ...Object.fromEntries(amounts.map((amount) => [amount, sum(lines, amount)])),
  })
