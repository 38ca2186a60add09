/*
 * Checks how target and actual values become editable rows, and how the pages load and save them.
 * The first tests call functions such as `actualRows` and `copyActual` with KPIs built by hand, or
 * mount only the grid. The later ones open whole pages on a test backend, partly with a colleague
 * who saves at the same time or with requests that fail. `NAMES` and `months` describe a year from
 * April to March, and tests of both kinds use them. Pages are given the current year by `yearOf`,
 * while the rules are tested with fixed dates.
 */
import { expect, it, test } from 'vitest'
import { reactive } from 'vue'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import type { Row } from '../../../backend/engine/table'
import { stopClock } from '../../../test/clock'
import { openClient } from '../../../test/client'
import { mount } from '../../../test/mount'
import { settle } from '../../../test/person'
import { dayjs, shownDate } from '@/kit/values/dates'
import { yearOf, type Frequency, type Month } from '../year/appraisal-year'
import type { LoadedActuals, SelfRating } from './actual-record'
import { actualFault, actualRows, copyActual } from './actual-rows'
import ActualGrid from './ActualGrid.vue'
import { isAhead } from './cell-rules'
import { replacedTogether } from './daily-actuals'
import { readActuals, readDays } from './read-actuals'
import SetActualDaily from './SetActualDaily.vue'
import SetActualMonthly from './SetActualMonthly.vue'
import SetTargetMonthly from './SetTargetMonthly.vue'

const NAMES = 'Apr May Jun Jul Aug Sep Oct Nov Dec Jan Feb Mar'.split(' ')
/**
 * `mnthid` counts on through the performance year, while `monthno` is the number in the calendar.
 * April has 4 and 4, but January, at index 9, has 13 and ((9 + 3) % 12) + 1 = 1.
 */
const months: Month[] = NAMES.map((monthname, index) => ({
  monthname,
  mnthid: index + 4,
  monthno: ((index + 3) % 12) + 1,
}))

/**
 * Holds only what the tested rules read, hence the cast. Columns such as "apr_actual" are absent
 * unless a test passes them, and `actualRows` turns them into empty strings. `rated` uses the same
 * employee and KPI ids, so its ratings apply to this KPI by default.
 */
const kpi = (fields: Partial<LoadedActuals>) =>
  ({ origin_emp_id: 1, origin_kpi_id: 2, custom_month: ['Jun', 'Dec'], ...fields }) as LoadedActuals
const rated = (app_flag: string, kpi_id = 2): SelfRating => ({ emp_id: 1, kpi_id, app_flag })

/** Returns the periods whose actuals can be edited. */
function open(frequency: Frequency, today: string, year = '2024-25', ratings: SelfRating[] = []) {
  // A time without a zone is read as local time, whereas a date alone would be read as UTC. West
  // of Greenwich, "2024-09-01" would then still be 31 August and open fewer months.
  const rules = { ratings, year, today: new Date(`${today}T12:00`) }
  const rows = actualRows([kpi({ target_calculation_frequency: frequency })], frequency, months, rules)
  const names = rows.filter(({ locked }) => !locked).map(({ period }) => period)
  return names.join(' ')
}

// A month opens once it is over: on 15 August, July is the last one, and August follows on 1
// September. A quarter opens as soon as its last month begins, so Q2 is accepted on 1 September
// already. The yearly actual is open in August, while H1 is not.
test.each([
  ['Monthly', '2024-08-15', '2024-25', 'Apr May Jun Jul'],
  ['Monthly', '2024-09-01', '2024-25', 'Apr May Jun Jul Aug'],
  ['Monthly', '2025-03-31', '2024-25', 'Apr May Jun Jul Aug Sep Oct Nov Dec Jan Feb'],
  ['Monthly', '2025-04-05', '2024-25', NAMES.join(' ')],
  ['Monthly', '2026-02-10', '2024-25', 'Apr May Jun Jul Aug Sep Oct Nov Dec Jan'],
  ['Monthly', '2024-08-15', '2025-26', 'Apr May Jun'],
  ['Custom', '2024-08-15', '2024-25', 'Jun'],
  ['Quarterly', '2024-08-15', '2024-25', 'Q1'],
  ['Quarterly', '2024-09-01', '2024-25', 'Q1 Q2'],
  ['HalfYearly', '2024-08-15', '2024-25', ''],
  ['Yearly', '2024-08-15', '2024-25', 'Y1'],
] as const)(
  'accepts %s actuals on %s for the year %s in these periods: "%s"',
  (frequency, today, year, periods) => {
    expect(open(frequency, today, year)).toBe(periods)
  },
)

test.each([
  ['2026-01-15', ''],
  ['2026-06-01', 'Jan Feb Mar Apr May'],
  ['2027-02-10', 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'],
])(
  'accepts monthly actuals on %s in these months of 2026, if years begin in January: "%s"',
  (today, open) => {
    // Sorting by calendar number puts January first. `toSorted` returns a new array, so the
    // `months` shared with other tests keep their order. Within this test, `open` is the expected
    // text and hides the function of that name.
    const calendar = months.toSorted((one, other) => one.monthno - other.monthno)
    const day = new Date(`${today}T12:00`)
    const names = calendar.filter((month) => !isAhead(month, calendar, 'Monthly', '2025-26', day))
    expect(names.map(({ monthname }) => monthname).join(' ')).toBe(open)
  },
)

// The expected texts follow the order of `frequencies`. A rating locks the periods within it and
// those that contain it: "Aug" locks August, Q2, H1 and Y1, while "H1" locks April to September,
// Q1, Q2, H1 and Y1. A rating of "Y1" locks only the yearly actual.
test.each([
  ['H1', 'Oct Nov Dec Jan Feb Mar', 'Q3 Q4', 'H2', ''],
  ['Q1', 'Jul Aug Sep Oct Nov Dec Jan Feb Mar', 'Q2 Q3 Q4', 'H1 H2', ''],
  ['Q4', 'Apr May Jun Jul Aug Sep Oct Nov Dec', 'Q1 Q2 Q3', 'H1', ''],
  ['Aug', 'Apr May Jun Jul Sep Oct Nov Dec Jan Feb Mar', 'Q1 Q3 Q4', 'H2', ''],
  ['Y1', NAMES.join(' '), 'Q1 Q2 Q3 Q4', 'H1 H2', ''],
] as const)('decides which actuals can still be edited once %s has been rated', (flag, ...expected) => {
  const frequencies = ['Monthly', 'Quarterly', 'HalfYearly', 'Yearly'] as const
  // The second rating is for another KPI and must not lock April, which stays open in the case
  // "Q4", for example.
  const ratings = [rated(flag), rated('Apr', 99)]
  // On this date no period of the year is ahead any more, so every lock comes from a rating.
  expect(frequencies.map((frequency) => open(frequency, '2025-04-05', '2024-25', ratings))).toEqual(expected)
})

// A period is marked only if it ended before the KPI was assigned. With 10 August, Q1 is marked
// but Q2 is not, as the employee had the KPI for part of it.
test.each([
  ['Monthly', '2020-06-10', 'Apr May'],
  ['Quarterly', '2020-08-10', 'Q1'],
  ['Quarterly', '2020-11-10', 'Q1 Q2'],
  ['HalfYearly', '2020-11-10', 'H1'],
  ['Yearly', '2020-11-10', ''],
] as const)(
  'marks %s targets of a KPI assigned on %s as not applicable in: "%s"',
  (frequency, mappping_from, periods) => {
    const rows = actualRows(
      [kpi({ target_calculation_frequency: frequency, mappping_from })],
      frequency,
      months,
    )
    expect(
      rows
        .filter(({ notValid }) => notValid)
        .map(({ period }) => period)
        .join(' '),
    ).toBe(periods)
  },
)

test('marks no month as not applicable in the years after the KPI was assigned', () => {
  const marked = (year: string) => {
    // The current date can be used here because it affects only `locked`, not `notValid`.
    const rules = { ratings: [], year, today: new Date() }
    const own = kpi({ target_calculation_frequency: 'Monthly', mappping_from: '2020-06-10' })
    return actualRows([own], 'Monthly', months, rules).filter(({ notValid }) => notValid).length
  }
  // The KPI begins in June 2020, so April and May are marked in 2020-21, and none a year later.
  expect(['2020-21', '2021-22'].map(marked)).toEqual([2, 0])
})

test('copies an actual to the unlocked rows below, or only to those of the same period', () => {
  // Three people with four quarters each make twelve rows. Index 5 is Q2 of the second person, 9
  // is Q2 of the third, and 10 is Q3 of the third.
  const people = [1, 2, 3].map((origin_emp_id) =>
    kpi({ origin_emp_id, target_calculation_frequency: 'Quarterly' }),
  )
  const copied = (samePeriod: boolean) => {
    const rows = actualRows(people, 'Quarterly', months)
    // Without rules no row is locked, so the lock is set by hand.
    rows[10]!.locked = 'Already rated'
    rows[5]!.actual = 'x'
    copyActual(rows, rows[5]!, samePeriod)
    return rows.flatMap(({ actual }, index) => (actual === 'x' ? index : []))
  }
  // Q2 of the first person, at index 1, stays empty in both cases because it is above the source.
  // The locked row 10 is skipped, but copying goes on to row 11 after it.
  expect([copied(true), copied(false)]).toEqual([
    [5, 9],
    [5, 6, 7, 8, 9, 11],
  ])
})

test('rejects a new actual that is not a number, but not an old one', () => {
  const old = { target_calculation_frequency: 'Monthly', assigned_kpi: 'Sales', apr_actual: '-' } as const
  // The "-" in April is both the actual and the stored value, so it counts as unchanged and is not
  // checked.
  const rows = actualRows([kpi(old)], 'Monthly', months)
  expect(actualFault(rows)).toBe('')
  // May now has "-" where an empty string was stored, which makes it the first changed row. April
  // is the source and remains unchanged, so the message begins with May.
  copyActual(rows, rows[0]!, false)
  expect(actualFault(rows)).toMatch(/^Sales, May: /)
})

test('copies an actual only to rows that the search shows', async () => {
  const rows = reactive(actualRows([kpi({ target_calculation_frequency: 'Quarterly' })], 'Quarterly', months))
  // Two sets of four quarters put Q2 at the indexes 1 and 5. The grid is limited to Q2, so its
  // first button belongs to row 1, and the hidden rows between them must stay empty.
  rows.push(...actualRows([kpi({ target_calculation_frequency: 'Quarterly' })], 'Quarterly', months))
  const grid = mount(ActualGrid, () => ({ rows, period: 'Q2' }))
  await grid.see('Q2')
  rows[1]!.actual = 7
  document.querySelector<HTMLElement>('[data-column="actual"] button')!.click()
  expect(rows.map(({ actual }) => actual)).toEqual(['', 7, '', '', '', 7, '', ''])
})

test('pastes a row of actuals, such as percentages, down the periods of its KPI, and no further', async () => {
  const people = ['Meera', 'Imran'].map((emp_full_name) =>
    kpi({ emp_full_name, assigned_kpi: 'Sales', target_calculation_frequency: 'Quarterly' }),
  )
  const rows = reactive(actualRows(people, 'Quarterly', months))
  mount(ActualGrid, () => ({ rows }))
  await settle()
  // Builds a plain event and attaches the clipboard to it by hand. `getData` returns the text
  // whatever format is asked for, and the event bubbles so that handlers further up receive it
  // too.
  const paste = (line: string, text: string) =>
    document
      .querySelector(`[aria-label="${line}, Actuals"]`)!
      .dispatchEvent(
        Object.assign(new Event('paste', { bubbles: true }), { clipboardData: { getData: () => text } }),
      )
  paste('Meera, Sales, Q1', '5\t6\t96.40%')
  paste('Imran, Sales, Q3', '1\t2\t3')
  // Meera's three values fill Q1 to Q3, and "96.40%" becomes "96.4". Imran's three values start at
  // Q3, where only two periods are left. Only the first is entered, and Q4 stays empty.
  expect(rows.map(({ actual }) => actual)).toEqual(['5', '6', '96.4', '', '', '', '1', ''])
})

test('replaces daily actuals together only for employees with the same KPIs', () => {
  // Each text is an employee id and a KPI id, and "1 5" occurs twice. Employees 1 and 2 share the
  // KPIs 5 and 6, so they form one group. Employee 3 has only KPI 6: in the same group, the two
  // lists would also cover KPI 5 for this employee, which is not among the records.
  const records = ['1 5', '2 5', '1 6', '2 6', '1 5', '3 6'].map((pair) => {
    const [emp_id, kpi_id] = pair.split(' ').map(Number) as [number, number]
    return { emp_id, kpi_id }
  })
  expect(replacedTogether(records)).toEqual([
    { emp_id: [1, 2], kpi_id: [5, 6] },
    { emp_id: [3], kpi_id: [6] },
  ])
})

it('opens the tab that has actuals, and says why a period cannot be edited', async () => {
  const client = await openClient('/kpi_updation_landing')
  await client.choose('Employee', 'Meera Iyer')
  await client.click('Apply')
  await (await client.beside('KPI-5 - Training hours')).click('Edit Actuals Meera Iyer')
  // The test selects no tab, so the yearly row can be visible only if the page has opened that tab
  // by itself.
  await (await client.beside('Y1')).see('Already rated')
})

it('keeps the filters, the year and the list while the actuals of an employee are open', async () => {
  const client = await openClient('/kpi_updation_landing')
  // The year before the current one shows that the choice is carried along, and not merely a
  // default shown again.
  const year = yearOf(dayjs().subtract(1, 'year').toDate(), months)
  await client.choose('Choose Year', year)
  await client.choose('Department', 'Service')
  await client.choose('Employee', 'Imran Sheikh')
  await client.click('Apply')
  await (await client.beside('KPI-5 - Training hours')).click('All KPIs of Imran Sheikh')
  await client.see('KPI Updation')
  await client.see(`Choose Year ${year}`)
  await client.click('Back')
  await client.at('/kpi_updation_landing')
  // The list must be back without another click on "Apply".
  await client.see('KPI-5 - Training hours')
  expect(client.reads(`Department Service`)).toBe(true)
  expect(client.reads(`Choose Year ${year}`)).toBe(true)
})

it('saves every actual once, even if responses are lost and requests fail', async () => {
  const backend = createBackend()
  const { id: emp_id } = backend.row('employee', { name: 'Asha' })
  const target = { kpi_id: 2, emp_id, year: yearOf(new Date(), months), entity: 1 }
  backend.insert('employee_kpis', { employee_id: emp_id, kpi_id: 2, checked: true, entity_id: 1 })
  backend.insert('set_target', { ...target, frequency: 'Quarterly', effective_from: '2020-01-01' })
  // Gives one text per stored row, such as "Jun -12", so a row that was saved twice would appear
  // as an additional entry.
  const results = (kpi_id = 2) =>
    backend
      .rows('monthly_actual')
      .filter((row) => row.emp_id === emp_id && row.kpi_id === kpi_id && row.year === target.year)
      .map(({ month, actual }) => `${String(month)} ${String(actual)}`)
      .sort()
  // With all monthly actuals saved, the first POST requests come from the quarterly tab.
  const { id: monthly } = backend.row('tbl_kpi_additions', { kpi_name: 'Attendance' })
  for (const month of NAMES)
    if (!results(monthly).some((result) => result.startsWith(month)))
      backend.insert('monthly_actual', { ...target, kpi_id: monthly, month, actual: '' })

  const client = await openClient('/employee_kpi_updation', { backend })
  await client.see('Attendance')
  await client.click('Quarterly 1')
  await client.fill('Breakdowns, Q1 Actuals', '-12')
  // One actual is stored although its response is lost, and another request fails outright. The
  // next save has to tell them apart, adding what is missing without inserting the stored one
  // again.
  client.loseResponse('POST', 'tapi/monthly_actual')
  client.fail('POST', 'tapi/monthly_actual')
  await client.click('Save')
  await client.see('actuals were not saved')
  await client.fill('Breakdowns, Q2 Actuals', '7')
  await client.click('Save')
  await client.see('You have Saved Actuals')
  // Each quarter is stored under its last month: Q1 as June and Q2 as September. The quarters
  // without a value are saved as empty rows, and the texts are in alphabetical order.
  expect(results()).toEqual(['Dec ', 'Jun -12', 'Mar ', 'Sep 7'])
})

it('saves a monthly actual if the server sends only what it has promised', async () => {
  const backend = createBackend({ withProposals: false })
  const { id: emp_id } = backend.row('employee', { name: 'Asha' })
  const year = yearOf(new Date(), months)
  for (const name of ['Breakdowns', 'Attendance']) {
    const { id: kpi_id } = backend.row('tbl_kpi_additions', { kpi_name: name })
    // Asha has the KPI "Attendance" in two departments.
    backend.insert('employee_kpis', { employee_id: emp_id, kpi_id, checked: true, entity_id: 1 })
    backend.insert('set_target', { emp_id, kpi_id, year, frequency: 'Monthly', entity_id: 1 })
  }
  const client = await openClient('/employee_kpi_updation', { backend })
  await client.fill('Attendance, May Actuals', '64')
  await client.fill('Breakdowns, May Actuals', '3')
  // Arranged once the fields are filled in, so the 404 meets a request made while saving. The save
  // has to succeed without that answer.
  client.fail('GET', 'tapi/get_load_targets_actuals', 404)
  await client.click('Save')
  await client.see('You have Saved Actuals')
  const entered = backend.rows('monthly_actual').filter((row) => row.emp_id === emp_id && row.month === 'May')
  // Exactly one row per KPI is expected, although Asha has "Attendance" twice. The values are in
  // the order in which the rows were stored.
  expect(entered.filter((row) => row.year === year).map(({ actual }) => actual)).toEqual(['64', '3'])
})

it('loads actuals only once if an employee has a KPI in two departments', async () => {
  const { backend } = await openClient('/welcome')
  const { id: employee_id } = backend.row('employee', { name: 'Imran' })
  const { id: kpi_id } = backend.row('tbl_kpi_additions', { kpi_name: 'Calls closed' })
  backend.insert('employee_kpis', { employee_id, kpi_id, department_id: 4, checked: true, entity_id: 1 })
  // So many pairs need two requests.
  const many = Array.from({ length: 200 }, () => ({ employee_id, kpi_id }))
  // Matching against an array also checks its length, so the 200 equal pairs must result in a
  // single record, even across two requests.
  const { data } = await readActuals(yearOf(new Date(), months), many)
  expect(data).toMatchObject([{ origin_emp_id: employee_id, origin_kpi_id: kpi_id }])

  const { year, freq_date } = backend.row('daily_target', { emp_id: employee_id })
  // The range is a single day, so the two equal pairs below must give one record. A second one
  // could only be a duplicate.
  const days = { from_date: String(freq_date), to_date: String(freq_date) }
  expect(await readDays(String(year), many.slice(0, 2), days)).toMatchObject([
    { target_freq_date: freq_date },
  ])
})

it('keeps actuals that others have entered in the meantime, and warns before replacing them', async () => {
  const backend = createBackend()
  const { id: emp_id } = backend.row('employee', { name: 'Asha' })
  const { id: kpi_id } = backend.row('tbl_kpi_additions', { kpi_name: 'Attendance' })
  const year = yearOf(new Date(), months)
  const stored = (month: string) =>
    backend
      .rows('monthly_actual')
      .find(
        (row) => row.emp_id === emp_id && row.kpi_id === kpi_id && row.year === year && row.month === month,
      )
  // The colleague changes actuals by their id, so both months need a stored row from the start.
  for (const month of ['Apr', 'May'])
    if (!stored(month))
      backend.insert('monthly_actual', { emp_id, kpi_id, year, month, actual: 1, entity_id: 1 })
  const colleague = await signIn('Administrator', 'acme', backend)
  const enterElsewhere = (month: string, actual: string) =>
    colleague('PUT', `/tapi/monthly_actual/${stored(month)!.id}`, { monthly__actual: { actual } })

  const client = await openClient('/employee_kpi_updation', { backend })
  await client.see('Attendance')
  // April changes after the page has loaded it. The user edits only May, so the outdated April on
  // the page must not be written over "71".
  await enterElsewhere('Apr', '71')
  await client.fill('Attendance, May Actuals', '72')
  await client.click('Save')
  await client.see('You have Saved Actuals')
  expect(['Apr', 'May'].map((month) => stored(month)!.actual)).toEqual(['71', '72'])
  await client.click('ok')

  await client.see('Attendance')
  // This time the colleague changes the same month that the user edits. The first save only warns
  // and leaves "73" in place, and pressing "Save" again replaces it.
  await enterElsewhere('May', '73')
  await client.fill('Attendance, May Actuals', '74')
  await client.click('Save')
  await client.see('Someone else has changed these in the meantime: Attendance, May.')
  expect(stored('May')!.actual).toBe('73')
  await client.click('Save')
  await client.see('You have Saved Actuals')
  expect(stored('May')!.actual).toBe('74')
})

it('says why a KPI with a daily target gets no monthly one', async () => {
  const client = await openClient('/home')
  const { id: employee_id } = client.backend.row('employee', { name: 'Imran' })
  const { id: kpi_id } = client.backend.row('tbl_kpi_additions', { kpi_name: 'Calls closed' })
  // The component is shown without its page, so the setup of the year is passed in by hand. No
  // levels are needed, as no target is entered.
  const yearSetup = { year: '2026-27', levels: { rows: [] }, months: { rows: months } }
  await client.show('/targets', SetTargetMonthly, { pairs: [{ employee_id, kpi_id }], yearSetup })
  await client.see('Choose what the targets are for')
  await client.choose('Select Month', 'April')
  await client.see('The current target has the frequency "Daily". To replace it, use the page "Set target".')
})

it('replaces only the target of the year in which the new one begins', async () => {
  const backend = createBackend()
  const { id: employee_id } = backend.row('employee', { name: 'Arjun' })
  const pair = { kpi_id: 2, entity_id: 1 }
  backend.insert('employee_kpis', { ...pair, employee_id, checked: true, effective_from: '2020-01-01' })
  // The target of an earlier year has no end date. It must still have none after all the new
  // targets are saved.
  const before = { ...pair, emp_id: employee_id, year: '2020-21', frequency: 'Monthly' }
  backend.insert('set_target', { ...before, effective_from: '2020-04-01' })
  const year = yearOf(new Date(), months)
  const levels = { rows: backend.rows('performance_rating').filter((row) => row.entity_id === 1) }
  const client = await openClient('/home', { backend })
  // Shows the component under a new path for each target. No effective date is typed in, so the
  // one that the dialog suggests is used.
  const set = async (path: string, base: string, shownYear = year) => {
    const yearSetup = { year: shownYear, levels, months: { rows: months } }
    await client.show(path, SetTargetMonthly, { pairs: [{ employee_id, kpi_id: 2 }], yearSetup })
    await client.choose('Select Month', 'April')
    await client.fill('Arjun Mehta, KPI-2 - Breakdowns, Apr, Base Performance', base)
    await client.click('Save')
    await (await client.beside('Set Effective Date')).click('Save')
    await client.see('Target assigned Successfully.!')
    await client.click('ok')
  }
  await set('/first', '10')
  // The first of these requests shows which targets belong to the year.
  client.fail('GET', 'tapi/employee_target_filter_kpi_year', 403)
  await set('/second', '12')
  const next = yearOf(dayjs().add(1, 'year').toDate(), months)
  backend.insert('set_target', { ...before, year: next, effective_from: `${next.slice(0, 4)}-04-01` })
  await set('/third', '14')
  const own = backend.rows('set_target').filter((row) => row.emp_id === employee_id && row.kpi_id === 2)
  // The rows are in the order of their insertion: the old year, the first and second target, the
  // one for next year, and the third target. Only the first two targets of the current year have
  // ended, each replaced by its successor.
  expect(own.map((row) => [row.year, Boolean(row.effective_to)])).toEqual([
    ['2020-21', false],
    [year, true],
    [year, true],
    [next, false],
    [year, false],
  ])

  await set('/fourth', '16', next)
  const last = backend.rows('set_target').findLast((row) => row.emp_id === employee_id && row.kpi_id === 2)
  // With next year shown, the suggested date is the first of April of that year, for example
  // "2027-04-01" for "2027-28".
  expect(last).toMatchObject({ year: next, effective_from: `${next.slice(0, 4)}-04-01` })
})

it('does not let users edit their own targets while they enter actuals', async () => {
  const client = await openClient('/home', { as: 'manager' })
  const { id: kpi_id } = client.backend.row('tbl_kpi_additions', { kpi_name: 'Attendance' })
  const people = ['Vikram', 'Imran'].map((name) => client.backend.row('employee', { name }).id)
  const yearSetup = { year: yearOf(new Date(), months), levels: { rows: [] }, months: { rows: months } }
  const pairs = people.map((employee_id) => ({ employee_id, kpi_id }))
  await client.show('/actuals', SetActualMonthly, { pairs, yearSetup })
  await client.see('Imran Sheikh')
  const offers = (name: string) => client.offers(`Edit Target: ${name}, Attendance, Apr`)
  // Polls both answers together. Imran's target being editable proves that the buttons have
  // loaded, so the missing one for Vikram is not just late.
  await expect.poll(() => [offers('Imran Sheikh'), offers('Vikram Nair')]).toEqual([true, false])
})

it('keeps the daily actuals that someone else has entered for other days', async () => {
  // On the first days of a performance year, the latest actuals belong to the year before.
  stopClock(dayjs().month(7))
  const backend = createBackend()
  const { id: employee_id } = backend.row('employee', { name: 'Imran' })
  const { id: kpi_id } = backend.row('tbl_kpi_additions', { kpi_name: 'Calls closed' })
  // Replaced actuals stay in the table but are no longer active, so only the active rows tell
  // which values count.
  const inForce = () => backend.rows('daily_actual').filter((row) => row.emp_id === employee_id && row.active)
  const [first, second] = inForce().slice(-2) as [Row, Row]
  const client = await openClient('/home', { backend })
  await client.show('/days', SetActualDaily, { pairs: [{ employee_id, kpi_id }], year: first.year, months })
  await client.fill('From Date', shownDate(first.freq_date))
  await client.fill('To Date', shownDate(second.freq_date))
  await client.click('process')
  await client.see('Calls closed')
  const colleague = await signIn('Administrator', 'acme', backend)
  const { year, freq_date, freq_month } = first
  // The range begins and ends on the first day, so the colleague switches off only that day's
  // actual before inserting "71". The second day is left to the user.
  const days = `year=${String(year)}&from_date=${String(freq_date)}&to_date=${String(freq_date)}`
  const whose = `emp_id[]=${String(employee_id)}&kpi_id[]=${String(kpi_id)}`
  await colleague('GET', `/tapi/updatefalse_daily_actual_multiple?${whose}&${days}`)
  await colleague('POST', '/tapi/daily_actual_multiple_insert', {
    daily_actual: [{ emp_id: employee_id, kpi_id, year, freq_date, freq_month, actual: '71', entity: 1 }],
  })

  await client.fill(`Imran Sheikh, Calls closed, ${shownDate(second.freq_date)}, Actuals`, '72')
  // By the time this request fails, the previous actual of the day may already be switched off
  // with nothing in its place. The message therefore warns of days without results, and the second
  // save fills the gap.
  client.fail('POST', 'tapi/daily_actual_multiple_insert')
  await client.click('Save')
  await client.see('These days may have no results until you press Save again')
  await client.click('Save')
  await client.see('Actual Saved Successfully.!')
  // The first day was within the dates on the page, but the user did not change it. Saving all
  // loaded days would have replaced "71" with the outdated value.
  expect(
    inForce()
      .slice(-2)
      .map(({ actual }) => actual),
  ).toEqual(['71', '72'])
})
