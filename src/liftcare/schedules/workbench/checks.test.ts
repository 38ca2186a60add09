/*
 * Exercises the checks on lift schedules, the copying of common periods to several lifts and the
 * limits on moving between steps. The `lift` helper builds an entry with one period and varies
 * just the end date and the renewal type. Checks are called directly for their messages, and also
 * as steps of a repeatable submission.
 */
import { expect, test, vi } from 'vitest'
import { repeatable } from '@/kit/requests/chain'
import type { LiftEntry } from '../lift-entry'
import { blankPeriod } from '../periods'
import { allPlanned, endFault, paymentAgreed, periodFault } from './checks'
import { commonPeriods, draftLifts, periodsFor } from './draft-periods'
import { isWithinReach } from './step-moves'

const lift = (total_end_date: string | null, type: string | null = 'Paid'): LiftEntry => ({
  lift_id: 1,
  lift_code: 'L1',
  policy_name: '-',
  building_name: '-',
  block: '-',
  lift_make: '-',
  route_no: '-',
  sales_tcv: 0,
  visit_schedule: [],
  payment_table_dataset: [],
  total_start_date: null,
  amc_dataset: [{ ...blankPeriod(), renewal_type_id: type ? { id: 1, renewaltype: type } : null }],
  total_end_date,
})

test.each([
  ['without lifts', [], 'Please select Amc date for all lifts'],
  ['with a lift without an end', [lift('2026-03-31'), lift(null)], 'Please select Amc date for all lifts'],
  ['with different ends', [lift('2026-03-31'), lift('2026-04-30')], 'Amc end dates are different'],
  ['with the same date, once including a time', [lift('2026-03-31'), lift('2026-03-31 00:00:00')], ''],
])('checks the end dates %s', (_, lifts, fault) => {
  expect(endFault(lifts)).toBe(fault)
})

test('requires a renewal type for every period', () => {
  const faultOf = periodFault('Incomplete')
  // Both lifts end on the same day, so the message can only come from the missing type.
  expect(faultOf([lift('2026-03-31'), lift('2026-03-31', null)])).toBe('Incomplete')
  expect(faultOf([lift('2026-03-31'), lift('2026-04-30')])).toBe('Amc end dates are different')
})

test('checks an interrupted submission again before it continues', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const payment = {
    payment_frequency: null,
    payment_term_id: null,
    tax_mstr_id: null,
    paymentYrRadio: 'moving' as const,
    credit_days: null,
  }
  // The steps keep this object and read it on each run, so the changes made below reach them.
  const schedule = { lifts: [lift('2026-03-31')], total_basic_value: 0, payment }
  const submit = vi.fn().mockRejectedValueOnce(new Error('not sent'))
  const steps = [allPlanned(schedule), paymentAgreed(schedule), { failure: 'Not submitted.', run: submit }]
  const { run } = repeatable(steps)
  await run()
  schedule.total_basic_value = 100
  expect(await run()).toMatchObject({ error: { message: 'please Select Payment Schedule' } })
  schedule.total_basic_value = 0
  schedule.lifts = [lift(null)]
  expect(await run()).toMatchObject({ error: { message: 'Please select Amc date for all lifts' } })
  schedule.lifts = [lift('2026-03-31')]
  expect(await run()).toBeNull()
  // Once for the rejected first run and once for the last. The two runs with a fault stopped
  // before this step.
  expect(submit).toHaveBeenCalledTimes(2)
})

test('keeps different prices when periods are copied to all lifts, unless a price is entered or they are free', () => {
  const priced = (...prices: number[]) => {
    const one = lift('2027-03-31')
    const periods = prices.map((basic_value) => ({ ...one.amc_dataset[0]!, basic_value }))
    return { ...one, amc_dataset: periods }
  }
  const drafts = draftLifts([priced(0, 50_000), priced(36_000, 50_000), priced(45_000)])
  const common = commonPeriods(drafts)
  // A function, because the common periods are edited below and have to be copied again.
  const copied = () =>
    drafts.map((draft) => periodsFor(draft, common).map(({ basic_value }) => Number(basic_value)))
  // The first period has two different prices, 36,000 and 45,000, so its common price is 0 and
  // each lift keeps its own. In the second, 50,000 is the only price above 0, so it is common to
  // all, even to the third lift, which had no second period.
  expect(copied()).toEqual([
    [0, 50_000],
    [36_000, 50_000],
    [45_000, 50_000],
  ])
  common[0]!.basic_value = '40000'
  // A price of 0 alone would bring back each lift's own price. The free type makes the 0 count.
  common[1]!.renewal_type_id = { id: 2, renewaltype: 'Free' }
  common[1]!.basic_value = 0
  expect(copied()).toEqual(drafts.map(() => [40_000, 0]))
})

test('lets "Next" open one new step, and headings only those already reached', () => {
  const reached = new Set([0, 1, 2])
  const opened = (isForward: boolean) =>
    [0, 1, 2, 3, 4].filter((place) => isWithinReach(place, reached, isForward))
  expect(opened(false)).toEqual([0, 1, 2])
  // Step 3 directly follows the last one reached, while 4 would skip a step.
  expect(opened(true)).toEqual([0, 1, 2, 3])
})
