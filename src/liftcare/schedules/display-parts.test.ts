/*
 * Mounts the parts that show and edit lifts, visits, instalments and terms, and checks what a
 * person would see or cause. Most tests pass hand-built lifts to `mount` and then read the table
 * text, the emitted events or the changed lifts themselves. Tests that need routes or server
 * answers open a client first and show the component inside it. The builders below supply complete
 * records, so that each test spells out just the values it depends on.
 */
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { openClient } from '../../../test/client'
import { mount } from '../../../test/mount'
import { until } from '../../../test/person'
import LiftDetailTable from './LiftDetailTable.vue'
import type { LiftEntry, Period, Visit } from './lift-entry'
import PaymentTable from './PaymentTable.vue'
import { blankPeriod } from './periods'
import ScopeOfWork from './ScopeOfWork.vue'
import TermsAndConditionSelect from './TermsAndConditionSelect.vue'
import VisitScheduleEdit from './VisitScheduleEdit.vue'
import VisitScheduleShow from './VisitScheduleShow.vue'

/**
 * Entries come last and replace defaults whole, so a given `amc_dataset` is not merged with the
 * empty one. Each call makes new arrays, which keeps edits in one test away from the next.
 */
const lift = (lift_id: number, entries: Partial<LiftEntry> = {}): LiftEntry => ({
  lift_id,
  lift_code: `L${lift_id}`,
  policy_name: 'Full',
  building_name: 'Tower',
  block: 'A',
  lift_make: '-',
  route_no: '-',
  sales_tcv: '-',
  total_start_date: null,
  total_end_date: null,
  amc_dataset: [],
  visit_schedule: [],
  payment_table_dataset: [],
  ...entries,
})
const period = (entries: Partial<Period>): Period => ({ ...blankPeriod('2025-04-01'), ...entries })
/**
 * The default visit runs to 31 March 2026, the same day the edit tests pass as `payment_end_date`,
 * so it is valid until a test changes it.
 */
const visit = (entries: Partial<Visit>): Visit => ({
  lift_id: 1,
  policy_name: 'Full',
  visit_type_id: 1,
  visit_type_name: 'Service',
  frequency_id: 1,
  frequency_name: 'Quarterly',
  amc_date_add: 0,
  start_date: '2025-04-01',
  end_date: '2026-03-31',
  frequency_dates: [],
  ...entries,
})

/**
 * Reads body and footer rows of the whole document in order, as trimmed cell texts. A cell that
 * spans several rows appears only in the row where it starts.
 */
const lines = () =>
  [...document.querySelectorAll('tbody tr, tfoot tr')].map((line) =>
    [...line.children].map((cell) => cell.textContent.trim()),
  )

test('shows the periods of a lift, and whether a percentage is a hike or a conversion', () => {
  const conversion = { id: 3, renewaltype: 'Free to paid' }
  const paid = { id: 1, renewaltype: 'Comprehensive' }
  mount(LiftDetailTable, () => ({
    demerged_ids: ['3'],
    new_demerged_ids: [3],
    lift_amc_dataset: [
      lift(1),
      lift(3, {
        previous_contract_per_month: 0,
        amc_dataset: [
          period({ renewal_type_id: conversion, hike: 100, no_of_years: 1, basic_value: 1234567.5 }),
          period({ renewal_type_id: paid, hike: '12.50', per_month: '100.00', end_date: '2026-03-31' }),
          period({ hike: 0 }),
        ],
      }),
    ],
  }))
  // Lift 1 has no periods and so adds no row before these. Lift 3 still carries the number 2, its
  // position in the dataset.
  const [first, second, third] = lines()
  const place = ['2', 'L3', 'Full', '-', '-', '-', 'Tower', 'A', '-', '0.00']
  expect(first!.slice(0, 10)).toEqual(place)
  // The first ten cells describe the lift, the other nine its first period. Amounts are grouped
  // the Indian way, so 1234567.5 becomes 12,34,567.5. The percentage counts as a conversion
  // because of the renewal type, not because it is 100.
  expect(first!.slice(10)).toEqual([
    'Free to paid',
    '1',
    '-',
    '-',
    '01-04-2025',
    '-',
    '12,34,567.5',
    '-',
    '100% (conversion)',
  ])
  // Later rows hold just the nine period cells, since the lift cells are in the first row. Cutting
  // off five leaves end date, basic value, monthly amount and percentage.
  expect(second!.slice(5)).toEqual(['31-03-2026', '-', '100.00', '12.50% (hike)'])
  // A hike of 0 is shown as a dash, not as 0%.
  expect(third!.at(-1)).toBe('-')
  expect(document.querySelector<HTMLElement>('tbody.record')!.style.background).toBe('#ede853')
})

test('shows the accrued and advance amounts of merged lifts', async () => {
  const brought = { merged_date: '2025-04-01', accured: '1200.75', inadvance: '1234567' }
  const person = mount(LiftDetailTable, () => ({
    adjust: 1,
    lift_amc_dataset: [lift(1, { ...brought, amc_dataset: [period({})] })],
  }))
  await person.click('adjust L1')
  // The accrued amount loses its decimals without rounding: 1200.75 gives 1200, where rounding
  // would give 1201.
  await person.see('1.Accured: 1200 2.In Advance: 12,34,567')
})

test('shows the dates of visits on request, and dashes for a lift without visits', async () => {
  const person = mount(VisitScheduleShow, () => ({
    lift_amc_dataset: [lift(1, { visit_schedule: [visit({ frequency_dates: ['2025-04-11'] })] }), lift(2)],
  }))
  expect(lines()[1]).toEqual(['2', 'L2', 'Full', '-', '-', '-', '-', '-'])
  await person.click('View Frequency Dates')
  await person.see('11-04-2025')
})

test('copies a start date to all visits, even an empty one', async () => {
  // The component writes into the lifts it is given, so the test reads the results from this same
  // reactive array.
  const lifts = reactive([lift(1, { visit_schedule: [visit({})] }), lift(2, { visit_schedule: [visit({})] })])
  const starts = () => lifts.map(({ visit_schedule: [one] }) => one!.start_date)
  const person = mount(VisitScheduleEdit, () => ({ lift_dataset: lifts, payment_end_date: '2026-03-31' }))
  await person.fill('Start Date', '05-04-2025')
  await person.click('copy to all')
  expect(starts()).toEqual(['2025-04-05', '2025-04-05'])
  // Reset empties the field to copy from but leaves the dates already copied. The next copy
  // therefore writes null to both lifts.
  await person.click('reset')
  expect(starts()).toEqual(['2025-04-05', '2025-04-05'])
  await person.click('copy to all')
  expect(starts()).toEqual([null, null])
})

test('copies no start date from before the maintenance of a lift, and asks before one is lost', async () => {
  const later = { total_start_date: '2025-06-01', visit_schedule: [visit({ amc_date_add: 10 })] }
  const lifts = reactive([lift(1, { visit_schedule: [visit({})] }), lift(2, later)])
  const saved = vi.fn()
  const person = mount(VisitScheduleEdit, () => ({
    lift_dataset: lifts,
    payment_end_date: '2026-03-31',
    onSaveVisitDialog: saved,
  }))
  await person.see('First visit after the start: Service 10 days')
  await person.fill('Start Date', '05-05-2025')
  await person.click('save')
  await person.see('Save without copying?')
  await person.click('Back')
  await person.click('copy to all')
  // Lift 1 has no start of maintenance and takes 5 May as typed. Lift 2 starts on 1 June, so it
  // gets that day instead. The 10 days of `amc_date_add` appear in the hint but are not added
  // here.
  expect(lifts.map(({ visit_schedule: [one] }) => one!.start_date)).toEqual(['2025-05-05', '2025-06-01'])
  await person.click('save')
  await until(() => saved.mock.calls.length === 1, 'the save')
})

/** Opens the visits of a lift that is paid for until 31 March 2026. */
function editVisit() {
  const lifts = reactive([lift(1, { visit_schedule: [visit({})] })])
  const saved = vi.fn()
  const person = mount(VisitScheduleEdit, () => ({
    lift_dataset: lifts,
    payment_end_date: '2026-03-31',
    onSaveVisitDialog: saved,
  }))
  return { lifts, saved, person }
}

test('rejects visits that begin after the last day', async () => {
  const { lifts, saved, person } = editVisit()
  await person.fill('Start Date', '01-04-2026')
  await person.click('copy to all')
  expect(lifts[0]!.visit_schedule[0]!.start_date).toBe('2025-04-01')
  // A date typed at the lift itself does not go through the copy, so saving has to check the last
  // day again.
  await person.fill('L1, Start Date', '01-04-2026')
  await person.click('save')
  await person.see('L1, Start Date: Not after 31-03-2026')
  expect(saved).not.toHaveBeenCalled()
  // Clears the date that was typed but never copied, as saving would otherwise ask about it.
  await person.click('reset')
  // The last day itself is still allowed.
  await person.fill('L1, Start Date', '31-03-2026')
  await person.click('save')
  await until(() => saved.mock.calls.length === 1, 'the save')
})

test('neither copies nor saves mistyped dates of visits', async () => {
  const { lifts, saved, person } = editVisit()
  await person.fill('Start Date', '31-02-2026')
  await person.click('copy to all')
  expect(lifts[0]!.visit_schedule[0]!.start_date).toBe('2025-04-01')
  await person.click('reset')
  expect(await person.valueOf('Start Date')).toBe('')
  await person.fill('L1, Start Date', '31-02-2026')
  await person.click('save')
  await person.see('Please enter valid date')
  expect(saved).not.toHaveBeenCalled()
  await person.fill('L1, Start Date', '28-02-2026')
  await person.click('save')
  await until(() => saved.mock.calls.length > 0, 'the save')
  // The wait above accepts one or more saves, so this line is what catches a save emitted twice.
  expect(saved).toHaveBeenCalledOnce()
})

test('rounds the totals of instalments to whole amounts', () => {
  const row = {
    sno: 1,
    payment_date: '2025-04-01',
    basic_value: '1000.50',
    tax_amount: '',
    total_value: '99',
  }
  const payments = reactive([row])
  mount(PaymentTable, () => ({ payment_dataset: payments }))
  // The row keeps its fraction, while the total rounds 1000.5 up to 1,001. An empty tax amount
  // counts as 0.
  expect(lines()).toEqual([
    ['1', '01-04-2025', '1,000.5', '0', '99'],
    ['Total:', '', '1,001', '0', '99'],
  ])
})

test('shows only a total of dashes if there are no instalments', () => {
  mount(PaymentTable, () => ({ payment_dataset: [] }))
  expect(lines()).toEqual([['Total:', '', '-', '-', '-']])
})

test('opens the page of a lift with the way back to the record', async () => {
  const client = await openClient('/lift')
  const scope = { sno: 1, lift_id: 1, lift_code: 'L1', policy_name: 'Full' }
  const flags = { approval_flag: true, approval_process_flag: false, cancel_flag: true }
  const record = { quotation_id: 7, name: 'Quotation', type: 'View', ...flags }
  await client.show('/scope', ScopeOfWork, { lift_Dataset: [scope], ...record })
  // Waits for the row first, or the missing edit button would also pass on a page that is still
  // empty.
  await client.see('L1')
  expect(client.offers('Edit L1')).toBe(false)
  await client.click('View L1')
  const query = 'id=7&name=/Quotation/View/&flag=true&user_approval_flag=true&approval_send_flag=false'
  await client.at(`/lift_view/1?${query}&cancel_flag=true`)
})

test('selects all terms until the user deselects them', async () => {
  const client = await openClient('/lift')
  const emitted: number[][] = []
  const onTerms_id = (ids: number[]) => emitted.push(ids)
  await client.show('/terms', TermsAndConditionSelect, { module: 'Quotation', onTerms_id })
  // An empty list is emitted before the terms have arrived, so the test waits for a longer one
  // before it remembers the full selection.
  await until(() => emitted.at(-1)!.length > 1, 'the terms')
  const all = emitted.at(-1)!
  await client.click('Select')
  expect([emitted[0], emitted.at(-1)]).toEqual([[], []])
  await client.click('Select')
  expect(emitted.at(-1)).toEqual(all)
})

test.each([403, 404])('has no terms to choose from if the server answers %i', async (status) => {
  const client = await openClient('/lift')
  // Set before the component is shown, because it loads the terms without a click.
  client.fail('GET', 'tapi/terms_and_conditions/Quotation', status)
  const onTerms_id = vi.fn()
  await client.show('/terms', TermsAndConditionSelect, { module: 'Quotation', onTerms_id })
  await client.see('No terms yet')
  expect(onTerms_id).toHaveBeenLastCalledWith([], true)
})
