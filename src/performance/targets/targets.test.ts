/*
 * Checks the targets at two levels. The first tests call the functions for levels, rows and days
 * directly, with small hand-made levels and targets that are cast to their types. The later ones
 * operate the page through a client, then compare the records in the backend and the requests that
 * were sent. `loseResponse` and `fail` disturb single requests, so that these tests also cover how
 * a save continues. Within such a test, each step relies on the state that the previous ones left
 * on the page.
 */
import { expect, it, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'
import { mount } from '../../../test/mount'
import { shownDate } from '@/kit/values/dates'
import type { RatingLevel } from '../scorecard/rating-set'
import type { Month } from '../year/appraisal-year'
import { buildDays, buildRows, copyDown, restep, stepOthers, withoutValues } from './build-rows'
import { checkRange, daysBetween } from './days'
import { deriveBase, deriveStep, ladder } from './ladder'
import { targetKinds } from './target-kinds'
import type { AssignedTarget, TargetRow } from './target-record'
import TargetEditor from './TargetEditor.vue'

/**
 * Marks the level whose id equals `base` with "Y". `levels(2)` puts the base in the middle of five
 * levels, and `levels(-1)` has no base level at all.
 */
const levels = (base: number) =>
  [0, 1, 2, 3, 4].map((id) => ({ id, changeflag: id === base ? 'Y' : null })) as RatingLevel[]

// A level is the base plus the step times its distance from the base level. For "percent", 20% of
// 100 is a step of 20, so the first level is 100 - 2 * 20 = 60. Without a base level, the first
// level takes the base value. If only the base or only the step is missing, it counts as 0. If
// both are missing, the levels are null, which must differ from the zeros of a base of "0".
test.each([
  ['amounts', 2, 100, 10, false, [80, 90, 100, 110, 120]],
  ['percent', 2, 100, 20, true, [60, 80, 100, 120, 140]],
  ['levels below zero', 2, 100, 60, true, [-20, 40, 100, 160, 220]],
  ['less is better', 2, '10', '-2', false, [14, 12, 10, 8, 6]],
  ['no base level', -1, 5, 1, false, [5, 6, 7, 8, 9]],
  ['only a step', 2, null, 3, false, [-6, -3, 0, 3, 6]],
  ['only a base', 2, '7', '', true, [7, 7, 7, 7, 7]],
  ['nothing', 2, null, '', false, [null, null, null, null, null]],
  ['a base of zero', 2, '0', '', false, [0, 0, 0, 0, 0]],
  ['tenths', 0, 2, 0.1, false, [2, 2.1, 2.2, 2.3, 2.4]],
  ['thirds', 0, 100, 33.33333, true, [100, 133.33333, 166.66666, 199.99999, 233.33332]],
] as const)('calculates the levels from the base: %s', (_, base, performance, step, percent, values) => {
  // `toEqual` compares numbers exactly, so "tenths" and "thirds" also fail if floating-point
  // remainders get into the levels.
  expect(ladder(levels(base), performance, step, percent)).toEqual(values)
})

test('derives the step from the next level, and the base from the other levels', () => {
  // The step is the difference from the base, or its share of the base: 220 - 200 is 20, which is
  // 10% of 200. The result is text with two decimals.
  expect([deriveStep(220, 200, false), deriveStep(220, 200, true), deriveStep(95, 100, true)]).toEqual([
    '20.00',
    '10.00',
    '-5.00',
  ])
  // There is no percentage of a base of 0, so the step is empty instead of infinite.
  expect(deriveStep(5, 0, true)).toBe('')
  // A missing base is only filled in if it completes even steps. Between 90 and 110 it is 100, and
  // 120 confirms the step of 10. Between 90 and 100 it would be 95, but then the next level would
  // have to be 105, not 110. A single other level says nothing about the step.
  expect([
    deriveBase([90, null, 110, 120], 1),
    deriveBase([90, null, 100, 110], 1),
    deriveBase([90, null], 1),
  ]).toEqual([100, null, null])
})

test.each<[string, { order: number[]; step?: number; steps: 'stored' | 'derived' }, unknown]>([
  ['listed from the lowest level up', { order: [0, 1, 2, 3, 4], steps: 'derived' }, '10.00'],
  ['listed from the highest level down', { order: [4, 3, 2, 1, 0], steps: 'derived' }, '10.00'],
  ['with the change that led to it', { order: [2, 0, 1, 3, 4], step: 10.001, steps: 'stored' }, 10.001],
  ['with an outdated change', { order: [0, 1, 2, 3, 4], step: 25, steps: 'stored' }, '10.00'],
])('restores a saved target and recalculates only edited months, %s', (_, { order, step, steps }, found) => {
  // The stored records contain the name of their level but not its id, so the descriptions must
  // match for the values to reach the right places.
  const named = levels(2).map((level) => ({ ...level, description: `Level ${level.id}` }))
  // April has the levels 80 to 120 in steps of 10. May has steps of 10.004, which a step rounded
  // to 10.00 cannot reproduce, so recalculating May by mistake would be noticed. June has records
  // but no values.
  const stored = order.map((place) => ({
    kpi_id: 1,
    emp_id: 1,
    calculation_frequency: 'Monthly',
    rating_description: `Level ${place}`,
    rating_changeflag: place === 2 ? 'Y' : null,
    apr: 80 + place * 10,
    may: 80 + place * 10.004,
    jun: null,
    ...(step && { apr_exp_val: step, may_exp_val: step, jun_exp_val: step }),
  }))
  const target = { employee_id: 1, kpi_id: 1, vr_monthly_target_dataset: stored } as unknown as AssignedTarget
  const months = ['Apr', 'May', 'Jun'].map((monthname) => ({ monthname })) as Month[]
  // No month is selected, but with `onlyChosen` off each month still gets a row. That is why
  // `rows[0]` to `rows[2]` are April, May and June.
  const choice = { frequency: 'Monthly', months: [], onlyChosen: false, steps, startsEmpty: false } as const
  const rows = buildRows([target], choice, named, months)
  expect(rows[0]).toMatchObject({ base_performance: 100, expected_change: found })

  stepOthers(rows, [rows[0]!], named, steps === 'derived')
  expect(rows[2]!.levels, 'a copy leaves months without a target empty').toEqual(Array(5).fill(null))
  rows[0]!.base_performance = '200'
  restep(rows, rows[0]!, named, steps === 'derived')
  // The values are rounded because the change of 10.001 leads to 200 - 2 * 10.001 = 179.998 for
  // the first level, while a step of 10.00 leads to 180.
  expect(rows[0]!.levels.map((value) => Math.round(Number(value)))).toEqual([180, 190, 200, 210, 220])
  // May belongs to the same KPI, but it was not edited, so its levels must stay exactly as they
  // were saved.
  expect(rows[1]!.levels).toEqual([0, 1, 2, 3, 4].map((place) => 80 + place * 10.004))
  // With derived steps, recalculating also turns the empty levels of June into 0. With stored
  // steps they stay null.
  expect(rows[2]!.levels).toEqual(Array(5).fill(steps === 'derived' ? 0 : null))
})

// The saved levels are a, b and c with 90, 100 and 110, and b is the base. A new d follows as 120,
// and an x in place of b is 100. An x between a and b stays empty, because 95 would not fit the
// step of 10 from b to c. If no name matches, only the base keeps its 100, and no step can be
// found.
test.each([
  ['above the others', 'a b c d', 1, [90, 100, 110, null], [90, 100, 110, 120]],
  ['in place of the base', 'a x c', 1, [90, 100, 110], [90, 100, 110]],
  ['between the others', 'a x b c', 2, [90, null, 100, 110], [90, null, 100, 110]],
  ['in place of all', 'x y z', 1, [null, 100, null], [null, 100, null]],
])('fills in new levels %s, if they follow from the saved ones', (_, names, base, opened, values) => {
  const present = names.split(' ').map((description, index) => ({ ...levels(base)[index]!, description }))
  // Each record serves as a monthly and as a daily one: `apr` and `may` hold the same value as
  // `freq_value` on two days. Both builders therefore return two rows with equal levels, and can
  // share the expectations below.
  const stored = [90, 100, 110].flatMap((value, place) =>
    ['2026-04-01', '2026-04-02'].map((freq_date) => ({
      kpi_id: 1,
      emp_id: 1,
      rating_description: 'abc'[place],
      rating_changeflag: place === 1 ? 'Y' : 'N',
      apr: value,
      may: value,
      freq_date,
      freq_value: value,
    })),
  )
  const withFrequency = (calculation_frequency: string) =>
    stored.map((row) => ({ ...row, calculation_frequency }))
  const pair = { employee_id: 1, kpi_id: 1 }
  const monthly = {
    ...pair,
    vr_monthly_target_dataset: withFrequency('Monthly'),
  } as unknown as AssignedTarget
  const daily = { ...pair, vr_daily_target_dataset: withFrequency('Daily') } as unknown as AssignedTarget
  const months = ['Apr', 'May'].map((monthname) => ({ monthname })) as Month[]
  const choice = {
    frequency: 'Monthly',
    months: [],
    onlyChosen: false,
    steps: 'stored',
    startsEmpty: false,
  } as const

  for (const rows of [
    buildRows([monthly], choice, present, months),
    buildDays([daily], daysBetween('2026-04-01', '2026-04-02'), present),
  ]) {
    expect(rows[1]!.levels).toEqual(opened)
    // The first row is edited, but the second one is checked. Its new level must follow from its
    // own values, so d becomes 110 + 10 = 120 whatever base is entered here.
    rows[0]!.base_performance = '50'
    restep(rows, rows[0]!, present)
    expect(rows[1]!.levels).toEqual(values)
  }
})

test('switches all periods of a KPI together, and copies only to the visible rows below', () => {
  // The rows start without `base_target_toggle`, so the expectation below converts it with
  // `Boolean`.
  const row = (kpi_id: number, period: string, shown = true) =>
    ({
      target: { employee_id: 1, kpi_id },
      period,
      shown,
      base_performance: 10,
      levels: [],
    }) as unknown as TargetRow
  const rows = [row(1, 'Apr'), row(1, 'May'), row(2, 'Apr', false), row(2, 'May')]
  rows[0]!.base_target_toggle = true
  // The switch was changed in one row only. `restep` passes it on to the other period of the same
  // KPI, but not to the second KPI.
  restep(rows, rows[0]!, levels(2))
  expect(rows.map(({ base_target_toggle }) => Boolean(base_target_toggle))).toEqual([
    true,
    true,
    false,
    false,
  ])
  rows[1]!.base_performance = 7
  // The copy starts at the second row. It leaves the row above at 10, skips the hidden third row
  // and reaches the fourth, although that belongs to another KPI.
  copyDown(rows, rows[1]!, 'base_performance', 'below', levels(2))
  expect(rows.map(({ base_performance }) => base_performance)).toEqual([10, 7, 10, 7])
})

test('edits custom targets only in their own months, and ignores those without a selected one', async () => {
  // The place in the list becomes the KPI id: 0 applies to June and December, 1 to September, and
  // 2 has an empty list, which means no restriction.
  const targets = [['Jun', 'Dec'], ['Sep'], []].map(
    (custom_month, kpi_id) => ({ employee_id: 1, kpi_id, custom_month }) as unknown as AssignedTarget,
  )
  const months = ['Jun', 'Sep', 'Dec'].map((monthname) => ({ monthname })) as Month[]
  const rowsFor = (...chosen: string[]) =>
    buildRows(
      targets,
      {
        frequency: 'Custom',
        months: chosen,
        onlyChosen: false,
        steps: 'stored',
        startsEmpty: false,
        customMonths: targetKinds.manyCustom.customMonths,
      },
      levels(2),
      months,
    )
  const shown = rowsFor('Jun', 'Sep').filter((row) => row.shown)
  expect(shown.map(({ target, period }) => [target.kpi_id, period])).toEqual([
    [0, 'Jun'],
    [1, 'Sep'],
    [2, 'Jun'],
    [2, 'Sep'],
  ])
  // Three targets with three months each make nine rows, as hidden months have rows too.
  // `levelRows` does not look at `shown`, so the values of hidden months also get into the new
  // target.
  expect(rowsFor('Jun')).toHaveLength(9)
  // None of the rows has a value, but the second target applies only to September. With June
  // selected it has no visible row, so it must not be reported as incomplete.
  expect(withoutValues(rowsFor('Jun'))).toEqual([targets[0], targets[2]])

  // The only target given here applies to June and December, while September is selected. No row
  // would be visible, so the editor shows a message.
  const inputs = { kind: 'manyCustom', pairs: [], year: '2026-27', levels: levels(2), months }
  const editor = mount(TargetEditor, () => ({ ...inputs, given: targets.slice(0, 1), periods: ['Sep'] }))
  await editor.see('These targets apply only to other months')
})

test('lists days across the end of a year, and rejects an incomplete, reversed or distant range', () => {
  // Both ends of the range are included.
  expect(daysBetween('2024-12-31', '2025-01-01')).toEqual([
    { date: '2024-12-31', month: 'Dec' },
    { date: '2025-01-01', month: 'Jan' },
  ])
  const year = { first: '2025-01-01', last: '2025-12-31' }
  // An empty text means that the range is accepted. The limits are part of the year, so a range of
  // just its first day passes. They are checked only if a year is given, and the messages show
  // dates with the day first.
  expect([
    checkRange(null, '2025-01-01'),
    checkRange('2025-01-02', '2025-01-01'),
    checkRange('2025-01-01', '2025-01-01', year),
    checkRange('2024-12-31', '2025-01-01', year),
    checkRange('2025-01-01', '2026-01-01', year),
  ]).toEqual([
    'Please Choose The From Date',
    'To Date should not less than From Date',
    '',
    'Not before 01-01-2025',
    'Not after 31-12-2025',
  ])
})

/** Assigns the KPI "Breakdowns" to Arjun in two departments, without a target. */
function prepare() {
  const backend = createBackend()
  const { id: employee_id, department_id } = backend.row('employee', { name: 'Arjun' })
  // New targets are matched by employee and KPI, not by department. With the KPI assigned in two
  // departments, a target that is saved once for each of them would be noticed.
  for (const place of [department_id, backend.row('department', { name: 'Sales' }).id])
    backend.insert('employee_kpis', {
      employee_id,
      department_id: place,
      kpi_id: 2,
      checked: true,
      entity_id: 1,
      effective_from: '2020-01-01',
    })
  // This reads the backend again at each call. It also returns targets that have ended, so the
  // newest one is the last.
  const headers = () =>
    backend.rows('set_target').filter((row) => row.emp_id === employee_id && row.kpi_id === 2)
  return { backend, headers }
}

it('saves a target completely and only once, even if responses are lost and requests fail', async () => {
  const { backend, headers } = prepare()
  const client = await openClient('/set_target_ViewLanding', { backend })
  await client.see('Choose Year')
  await client.click('Set Target')
  await client.see('KPI List')
  await client.click('KPI-2 - Breakdowns')
  await client.click('Arjun Mehta')
  const people = await client.beside('Set Target')
  await people.click('Set Target')
  await client.choose('Select Month', 'Apr', 'May')
  await client.click('Save')
  await client.see('Enter a target for Arjun Mehta, KPI-2 - Breakdowns')
  await client.click('ok')
  const name = 'Arjun Mehta, KPI-2 - Breakdowns, Apr'
  await client.fill(`${name}, Base Performance`, '100')
  await client.fill(`${name}, Expected Change`, '10')
  const may = name.replace('Apr', 'May')
  // May gets a change but no base on purpose. This leads to the warning below, and after
  // "Continue" May is saved without values.
  await client.fill(`${may}, Expected Change`, '10')

  // The backend creates the target, but the client does not learn its id. The next attempt must
  // find it with `findCreated`, because sending it again would create a second one.
  client.loseResponse('POST', 'tapi/set_target_multiple_insert')
  await client.click('Save')
  await client.see(`There is no "Base Performance" for ${may}`)
  await client.click('Continue')
  await (await client.beside('Set Effective Date')).click('Save')
  await client.see('The new targets could not be saved')
  // This attempt gets past the creation and stops at the values. The date is not asked for again,
  // because the same save continues.
  client.fail('POST', 'tapi/monthly_target_multiple_insert')
  await client.click('Save')
  await client.see('but their values are missing')
  // The base changes between two attempts. The values are built when they are sent, so the retry
  // must save 200, not the 100 of the failed request.
  await client.fill(`${name}, Base Performance`, '200')
  await client.click('Save')
  await client.see('Target Assigned Successfully.')

  expect(headers()).toHaveLength(1)
  // Only active records count, because each attempt to store the values first switches off those
  // that were saved before for the target.
  const stored = backend
    .rows('monthly_target')
    .filter((row) => row.set_target_id === headers()[0]!.id && row.active)
  // The base of 200 and the change of 10 give 200 - 2 * 10 = 180 for the first level and 220 for
  // the last.
  expect(stored.map(({ apr }) => apr)).toEqual([180, 190, 200, 210, 220])
  expect(stored.map(({ may }) => may)).toEqual(Array(5).fill(null))
})

it('changes targets of several frequencies, and keeps the previous ones in the history', async () => {
  const client = await openClient('/set_target_ViewLanding')
  await client.choose('Employee', 'Sanjay Patel')
  await client.click('Apply')
  await client.see('KPI-14 - Overdue bills')
  await (await client.beside('KPI-4 - Attendance')).click('View Target')
  await (await client.beside('Apr')).see('95.00')
  await client.click('Back')
  await client.click('Select all rows')
  await client.click('Edit targets (4)')
  const april = 'Sanjay Patel, KPI-4 - Attendance, Apr'
  await client.fill(`${april}, Expected Change`, '5')
  await client.fill(`${april}, Base Performance`, '90')
  // Each frequency is edited and saved on its own, in this order. The two monthly targets share
  // one save, so three rounds are enough for four targets.
  for (const frequency of ['Monthly', 'Yearly', 'Quarterly']) {
    await client.see(frequency)
    await client.click('Save')
    await (await client.beside('Set Effective Date')).click('Save')
    await (await client.beside('Target Assigned Successfully.')).click('ok')
  }
  await client.see('Choose Year')

  const employee_id = client.backend.row('employee', { name: 'Sanjay' }).id
  const targets = client.backend.rows('set_target')
  // A new target stores the id of the one that it replaces in `vr_set_target_id`. Together with
  // the missing end date, this tells it apart from the targets that existed before.
  const created = targets.filter(
    (row) => row.emp_id === employee_id && row.vr_set_target_id && !row.effective_to,
  )
  expect(created.map(({ frequency }) => frequency).sort()).toEqual([
    'Monthly',
    'Monthly',
    'Quarterly',
    'Yearly',
  ])
  const former = created.map((row) => targets.find(({ id }) => id === row.vr_set_target_id)!)
  expect(former.every(({ effective_to }) => effective_to)).toBe(true)
  // The targets are read once for each of the three frequencies, not once for each target.
  expect(client.sent('GET', 'tapi/multiple_employee_target_filter_kpi_year_edit')).toHaveLength(3)

  await (await client.beside('KPI-4 - Attendance')).click('History Target')
  await (await client.beside('Apr')).see('10.00')
  await client.click('Targets and actuals')
  // The flag `s` lets the dot match line breaks, since the heading and the value can be on
  // different lines.
  await client.see(/Employee No\..*Apr\s*95\.00/s)
})

it('keeps a target where less is better, except for what is edited', async () => {
  const client = await openClient('/set_target_ViewLanding')
  await client.choose('Employee', 'Sanjay Patel')
  await client.click('Apply')
  await (await client.beside('KPI-14 - Overdue bills')).click('Edit Target Sanjay Patel')
  await client.fill('Sanjay Patel, KPI-14 - Overdue bills, Q2, Expected Change', '-20')
  await client.click('Save')
  await (await client.beside('Set Effective Date')).click('Save')
  await client.see('Target Assigned Successfully.')
  // The save adds its target after the existing ones, so the last row is the new one.
  const { id } = client.backend.rows('set_target').at(-1)!
  const stored = client.backend.rows('monthly_target').filter((row) => row.set_target_id === id)
  // Quarters are stored in their last month, so Q1 is in `jun` and Q2 in `sep`. The base is 15 in
  // both. Q1 keeps its change of -10%, a step of -1.5. In Q2, -20% is a step of -3, so the first
  // level is 15 + 2 * 3 = 21 and the last is 15 - 2 * 3 = 9.
  expect(stored.map(({ jun, sep }) => [jun, sep])).toEqual([
    [18, 21],
    [16.5, 18],
    [15, 15],
    [13.5, 12],
    [12, 9],
  ])
})

it('keeps the days of a daily target that are not edited, and sends them in portions', async () => {
  const { backend, headers } = prepare()
  // The daily target borrows the year and the start of an existing one, so that the page finds it
  // in the selected year.
  const { year, effective_from } = backend.rows('set_target').at(-1)!
  const first = backend.insert('set_target', {
    entity_id: 1,
    emp_id: backend.row('employee', { name: 'Arjun' }).id,
    kpi_id: 2,
    year,
    frequency: 'Daily',
    effective_from,
  })
  const start = String(year).slice(0, 4)
  // April to December has 275 days. With five levels each, that makes 1375 values, more than fit
  // into one request.
  const days = daysBetween(`${start}-04-01`, `${start}-12-31`)
  for (const { date, month } of days)
    for (const { id: rating_id } of backend.rows('performance_rating'))
      backend.insert('daily_target', {
        set_target_id: first.id,
        emp_id: first.emp_id,
        kpi_id: 2,
        rating_id,
        calculation_frequency: 'Daily',
        freq_date: date,
        freq_month: month,
        freq_value: 10,
        entity_id: 1,
      })

  const client = await openClient('/set_target_ViewLanding', { backend })
  await client.choose('Employee', 'Arjun Mehta')
  await client.click('Apply')
  await (await client.beside('KPI-2 - Breakdowns')).click('Edit Target Arjun Mehta')
  await client.see('Choose the days and press process')
  // Only the second day is loaded into the grid. The other 274 must come from the saved target
  // through `otherDays`.
  const edited = days[1]!.date
  await client.fill('From Date', shownDate(edited))
  await client.fill('To Date', shownDate(edited))
  await client.click('process')
  await client.fill(`Arjun Mehta, KPI-2 - Breakdowns, ${shownDate(edited)}, Base Performance`, '25')
  await client.click('Save')
  // The first portion is stored, but its response is lost, so the attempt ends before the second
  // portion is sent.
  client.loseResponse('POST', 'tapi/daily_target_multiple_insert')
  await (await client.beside('Set Effective Date')).click('Save')
  await client.see('but their values are missing')
  await client.click('Save')
  await client.see('Target Assigned Successfully.')
  const sizes = client
    .sent('POST', 'tapi/daily_target_multiple_insert')
    .map(({ body }) => (body as { daily_target: object[] }).daily_target.length)
  // The first 1000 belong to the interrupted attempt. The retry starts again with all days and
  // sends 1000 and 375.
  expect(sizes).toEqual([1000, 1000, 375])

  const { id } = headers().at(-1)!
  const base = backend.row('performance_rating', { changeflag: 'Y' }).id
  // The interrupted attempt left 1000 records, which the retry switches off before it sends the
  // days again. Without the check of `active`, those days would appear twice.
  const stored = backend
    .rows('daily_target')
    .filter((row) => row.set_target_id === id && row.rating_id === base && row.active)
  const values = stored.map(({ freq_date, freq_month, freq_value }) => [freq_date, freq_month, freq_value])
  // Sorting compares the entries as text that begins with the date, which gives the order of
  // `days`. The month is compared as well, because `otherDays` works it out again from the date.
  expect(values.sort()).toEqual(days.map(({ date, month }) => [date, month, date === edited ? 25 : 10]))
})

it('does not let users edit their own targets, even if all rows are selected', async () => {
  const client = await openClient('/set_target_ViewLanding', { as: 'manager' })
  await client.choose('Department', 'Service')
  await client.click('Apply')
  const row = (name: string) => client.beside(`${name} KPI-4 - Attendance`)
  const offered = async (name: string) => (await row(name)).offers('Edit Target')
  expect([await offered('Imran Sheikh'), await offered('Vikram Nair')]).toEqual([true, false])
  // Selecting all rows must skip the manager's own ones, although they are in the list.
  await client.click('Select all rows')
  const found = Number(/of (\d+) entries/.exec(client.text())![1])
  const ticked = Number(/Edit targets \((\d+)\)/.exec(client.text())![1])
  const own = client.backend.rows('set_target').filter((row) => row.emp_id === 2 && !row.effective_to)
  // Employee 2 is the manager who is signed in. The rows that were not ticked must be exactly the
  // manager's current targets of the latest year, so no other row is left out either.
  expect(found - ticked).toBe(own.filter(({ year }) => year === own.at(-1)!.year).length)
})

it('keeps the filter options without a department, and the KPIs after "Reset"', async () => {
  const client = await openClient('/set_target_ViewLanding')
  await client.choose('Department', 'Service')
  await client.choose('Employee', 'Arjun Mehta')
  // Choosing the department again clears it, while the employee stays selected.
  await client.choose('Department', 'Service')
  await client.click('Apply')
  await client.see('Arjun Mehta')
  const [search] = client.sent('GET', 'tapi/set_target_filter_kpi_year_landing')
  // Without a department, the search sends a placeholder instead of leaving the parameter out. The
  // employee is still sent, under a name with brackets.
  expect(search!.query.getAll('department_id')).toEqual(['no_department_id'])
  expect(search!.query.getAll('employee_id[]')).toHaveLength(1)

  const reads = () =>
    ['employees/filter_by_department_settarget', 'employee_kpi_filter_by_sub_department_flag'].map(
      (address) => client.sent('GET', `tapi/${address}`).length,
    )
  expect(reads()).toEqual([2, 2])
  await client.click('Reset')
  // "Reset" loads the employees again, but keeps the list of KPIs that is already there.
  expect(reads()).toEqual([3, 2])
  await client.choose('Employee', 'Meera Iyer')
})

it('says that actuals no longer count if a change of frequency fails, and completes it later', async () => {
  const client = await openClient('/set_target_ViewLanding')
  await client.choose('Employee', 'Sanjay Patel')
  await client.click('Apply')
  await (await client.beside('KPI-4 - Attendance')).click('Changes Frequency')
  await client.click('Yes')
  await client.choose('New frequency', 'Yearly')
  await client.fill('Sanjay Patel, KPI-4 - Attendance, Y1, Base Performance', '90')
  // The actuals are given up in `prepare`, which runs before the targets are created. When the
  // creation is rejected, they no longer count although there is no new target, so the message has
  // to mention both.
  client.fail('POST', 'tapi/set_target_multiple_insert', 422)
  await client.click('Save')
  await (await client.beside('Set Effective Date')).click('Save')
  await client.see(/actuals entered for .* no longer count. The new targets could not be saved/)
  await client.click('Save')
  // After a rejection, the date is asked for again, unlike after a lost response, where the save
  // continues without it.
  await (await client.beside('Set Effective Date')).click('Save')
  await client.see('Target Assigned Successfully.')
})

it('warns before replacing a target that someone else has set in the meantime', async () => {
  const client = await openClient('/set_target_ViewLanding')
  const { backend } = client
  await client.choose('Employee', 'Sanjay Patel')
  await client.click('Apply')
  await (await client.beside('KPI-4 - Attendance')).click('Edit Target Sanjay Patel')
  await client.fill('Sanjay Patel, KPI-4 - Attendance, Apr, Base Performance', '90')

  const emp_id = backend.row('employee', { name: 'Sanjay' }).id
  const { year } = backend.rows('set_target').at(-1)!
  const current = () =>
    backend
      .rows('set_target')
      .filter((row) => row.emp_id === emp_id && row.kpi_id === 4)
      .filter((row) => row.year === year && !row.effective_to)
  // The id is left out of the copy, so that the colleague's target gets its own.
  const { id, ...former } = current()[0]!
  const colleague = await signIn('Administrator', 'acme', backend)
  // The colleague ends the target and sets another while the editor is still open with the old
  // one.
  await colleague('PUT', `/tapi/set_target/${id}`, { set_target: { effective_to: '2026-12-01' } })
  const theirs = backend.insert('set_target', { ...former, effective_from: '2026-12-01' })

  const save = async () => {
    await client.click('Save')
    await (await client.beside('Set Effective Date')).click('Save')
  }
  await save()
  await client.see('Someone else has set these targets in the meantime: Sanjay Patel, KPI-4 - Attendance.')
  await client.click('ok')
  // The refusal comes before anything is created or ended, so the colleague's target is still the
  // only current one.
  expect(current()).toEqual([theirs])
  await save()
  await client.see('Target Assigned Successfully.')
  // The refused attempt took over the id of the colleague's target. The second one therefore
  // replaces it without another warning, refers to it as its predecessor and ends it, which leaves
  // a single current target.
  expect(current()).toMatchObject([{ vr_set_target_id: theirs.id }])
})
