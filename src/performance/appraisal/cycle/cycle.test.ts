/*
 * Checks how appraisal years and launch entries are calculated, when the user is warned about the
 * wrong year, and what the launch pages save. The first tests call the functions directly, and
 * several pass in the day on which they are meant to run. The later ones drive the pages through a
 * client and look at the backend's rows or at the requests sent. They share a year from April to
 * March and small helpers that build partial rows, which hold just the fields these checks need.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import type { Month } from '../../year/appraisal-year'
import {
  cycleEntries,
  launchRows,
  monthEntry,
  monthRows,
  type LaunchedRow,
  type OpenPeriod,
} from './launch-rows'
import { shownYear, storedYear, yearFromEnd, yearFromStart } from './year-dates'
import { cycleHint, endingRatings } from './year-hints'

test('calculates the end of a year from its start, and the start from its end', () => {
  // The start keeps its day, while the end is the last day of the month before it: 15 April 2026
  // gives 31 March 2027.
  expect([yearFromStart('2026-04-15'), yearFromStart('2026-01-01')]).toEqual([
    { start: '2026-04-15', end: '2027-03-31' },
    { start: '2026-01-01', end: '2026-12-31' },
  ])
  // Only the month of the end counts here: 15 March 2026 gives the same start as 31 March would, 1
  // April 2025.
  expect([yearFromEnd('2026-12-31').start, yearFromEnd('2026-03-15').start]).toEqual([
    '2026-01-01',
    '2025-04-01',
  ])
})

test('saves the dates of a year in the current year, and restores their order', () => {
  // Both dates move into 2026, so 29 February becomes the 28th and the end comes before the
  // beginning. `shownYear` restores the order by moving the end to 2027.
  const stored = storedYear({ start: '2027-03-01', end: '2028-02-29' }, 2026)
  expect(stored).toEqual({
    begin_date: '2026-03-01',
    begin_month: 'Mar',
    end_date: '2026-02-28',
    end_month: 'Feb',
  })
  expect(shownYear(stored)).toEqual({ start: '2026-03-01', end: '2027-02-28' })
})

/**
 * `mnthid` runs on past December, from 4 for April to 15 for March, while `monthno` is the
 * calendar month: January has 13 and 1.
 */
const months: Month[] = 'Apr May Jun Jul Aug Sep Oct Nov Dec Jan Feb Mar'
  .split(' ')
  .map((monthname, index) => ({ monthname, mnthid: index + 4, monthno: ((index + 3) % 12) + 1 }))

test('adds a row one year later when a cycle of last year is launched', () => {
  const [H1, H2] = Object.values(cycleEntries('HalfYearly', months, []))
  expect([H1!.from_month, H1!.to_month, H2!.from_month, H2!.to_month]).toEqual(['Apr', 'Sep', 'Oct', 'Mar'])
  const entry = { ...H1!, self_start_dt: '2026-04-10', app_cyc_flg: 'Last year' as const }
  // One entry for last year becomes two rows with starts a year apart. `appr_start_dt` has only
  // day and month, so it is the same in both.
  const rows = launchRows('HalfYearly', { H1: entry }, 'Jan')
  expect(rows.map((row) => [row.appryr, row.app_cyc_flg, row.self_start_dt, row.appr_start_dt])).toEqual([
    ['Calender', 'Last year', '2026-04-10', '10-04'],
    ['Calender', 'Current year', '2027-04-10', '10-04'],
  ])
})

/**
 * Builds an open appraisal with only the fields these tests need. Every flag except "Y1" counts as
 * monthly.
 */
const opened = (flag: string, self_from_date: string, year = '2026-27') =>
  ({ type: flag === 'Y1' ? 'Yearly' : 'Monthly', flag, self_from_date, year }) as OpenPeriod

// The later of the two dates is suggested while the launch is still ahead: 12 April beats 10
// April, but 5 April does not. Once the ratings have begun, the launched date stays, unless the
// appraisal was opened for a date in the next year.
test.each([
  ['2026-04-01', '2026-04-12 00:00:00', '2026-04-12'],
  ['2026-04-01', '2026-04-05 00:00:00', '2026-04-10'],
  // The ratings are open, and a later date would close them.
  ['2026-04-12', '2026-04-12 00:00:00', '2026-04-10'],
  ['2026-04-12', '2027-04-05 00:00:00', '2027-04-05'],
])(
  'on %s, an appraisal opened from %s after a launch from 2026-04-10 suggests %s',
  (day, date, suggested) => {
    const row = { appr_period: 'Y1', app_type: 'Yearly', self_start_dt: '2026-04-10' } as LaunchedRow
    // The monthly appraisal has the latest date of all, but it must not affect the entry for Y1.
    const open = [opened('Y1', date), opened('Apr', '2028-04-01')]
    const { Y1 } = cycleEntries('Yearly', months, [row], open, new Date(`${day}T12:00`))
    expect(Y1!.self_start_dt).toBe(suggested)
  },
)

test('suggests the day of an appraisal that was opened for the current month', () => {
  const row = { self_start_dt: '2026-11-03' } as LaunchedRow
  const today = new Date(2026, 11, 1)
  expect(monthEntry([row], [opened('Dec', '2026-12-20')], today).days).toBe(20)
  // Neither appraisal counts: one is for another month, and the one for December starts in
  // January. The day of the launch, 3, is used instead.
  expect(monthEntry([row], [opened('Jan', '2027-01-20'), opened('Dec', '2027-01-05')], today).days).toBe(3)
  const launched = { self_start_dt: '2026-12-15' } as LaunchedRow
  const on = (day: number) => monthEntry([launched], [opened('Dec', '2026-12-20')], new Date(2026, 11, day))
  // The opened day, 20, is still suggested on the launch day itself. One day later the ratings
  // have begun, so the launched day, 15, stays.
  expect([on(15).days, on(16).days]).toEqual([20, 15])
})

/** Returns the row described by a text such as "Q4 Last year 2027-03-31". */
function toRow(text: string) {
  // The middle group is greedy and takes everything between the first and last space, so "Current
  // year" stays in one piece.
  const [, appr_period, app_cyc_flg, self_start_dt] = /^(\S+) (.+) (\S+)$/.exec(text)!
  const from_month = { Q3: 'Oct', Q4: 'Jan' }[appr_period!] ?? 'Apr'
  return { appr_period, app_cyc_flg, self_start_dt, from_month } as LaunchedRow
}

// With years open, the warning appears if 2026-27 is open and 2027-28 is not, even for a date in
// March 2028. With none open, the start date decides: 31 March 2027 and 10 April 2027 are warned
// about, 31 March 2028 is not.
test.each([
  ['Q4 Current year 2028-03-31', ['2025-26', '2026-27'], true],
  ['Q4 Last year 2027-03-31', ['2026-27'], false],
  ['Q4 Current year 2027-03-31', ['2026-27', '2027-28'], false],
  ['Q4 Current year 2027-03-31', [], true],
  ['Q4 Last year 2027-03-31', [], false],
  ['Q4 Current year 2028-03-31', [], false],
  ['Y1 Current year 2027-04-10', [], true],
  ['Y1 Current year 2028-03-31', [], false],
])('warns in April 2027 if last year is probably meant: %s, with %j open', (row, years, isWarned) => {
  const entry = toRow(row)
  const open = years.map((year) => ({ year }))
  const hint = isWarned ? 'Opens 2027-28. For 2026-27, choose "Last year".' : undefined
  expect(cycleHint(entry.appr_period, entry, open, months, new Date(2027, 3, 5))).toBe(hint)
})

// The question comes only if a recent start would move to the next year. It is left out if the
// date is unchanged, the launch is a year old, another quarter is launched, a "Last year" row
// keeps the old date, or months have passed.
test.each([
  ['2027-04-05', 'Q4 Current year 2027-03-31', ['Q4 Current year 2028-03-31'], true],
  ['2027-04-05', 'Y1 Current year 2027-05-02', ['Y1 Current year 2028-05-02'], true],
  ['2027-04-05', 'Q4 Current year 2028-03-31', ['Q4 Current year 2028-03-31'], false],
  ['2027-04-05', 'Q4 Current year 2026-03-31', ['Q4 Current year 2028-03-31'], false],
  ['2027-04-05', 'Q3 Current year 2027-01-02', ['Q4 Current year 2028-03-31'], false],
  [
    '2027-04-05',
    'Q4 Current year 2027-03-31',
    ['Q4 Last year 2027-03-31', 'Q4 Current year 2028-03-31'],
    false,
  ],
  ['2027-07-05', 'Q4 Current year 2027-03-31', ['Q4 Current year 2028-03-31'], false],
])('on %s, asks before ratings launched as %s are replaced by %j: %s', (day, launched, rows, isAsked) => {
  const question = endingRatings([toRow(launched)], rows.map(toRow), months, new Date(`${day}T12:00`))
  expect(question !== undefined).toBe(isAsked)
})

test('opens ratings on the selected day, or on the last day of a shorter month', () => {
  // Hides the outer `opened` within this test. The dates are in the middle of a month, so reading
  // them as UTC cannot change the month in another time zone.
  const opened = (flag: 'Last year' | 'Current year', today: string, days: number) =>
    monthRows({ days, app_cyc_flg: flag }, new Date(today)).map(({ self_start_dt }) => self_start_dt)
  expect(opened('Last year', '2026-07-10', 15)).toEqual(['2025-07-15', '2026-07-15'])
  expect(opened('Current year', '2026-02-10', 31)).toEqual(['2026-02-28'])
})

test('shows a launched month as it was entered', () => {
  const row = (app_cyc_flg: 'Last year' | 'Current year', self_start_dt: string) =>
    ({ app_cyc_flg, self_start_dt, app_type: 'Monthly', appr_period: 'Jul' }) as LaunchedRow
  // The two July rows are what a single "Last year" entry saves, so they must be read back as one
  // entry. They also win over the earlier row of June.
  const entered = [
    row('Current year', '2026-06-20'),
    row('Last year', '2025-07-15'),
    row('Current year', '2026-07-15'),
  ]
  expect(monthEntry(entered)).toEqual({ days: 15, app_cyc_flg: 'Last year' })
  expect(monthEntry(entered.slice(0, 1))).toEqual({ days: 20, app_cyc_flg: 'Current year' })
})

test('launches the quarters of a year, and keeps their unchanged dates when they are launched again', async () => {
  // The clock stands one hour before the year 2026-27 ends. Only `Date` is faked, so that timers
  // the page or the client waits for still run.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-31T23:00') })
  onTestFinished(() => void vi.useRealTimers())
  const client = await openClient('/appraisal_add')
  await client.click('Quarterly')
  const days = ['10-04-2025', '10-07-2026', '10-10-2026', '10-01-2027']
  for (const [index, day] of days.entries()) await client.fill(`Self Start Date Q${index + 1}`, day)
  await client.choose('Cycle Q1', 'Last year')
  const launch = async () => {
    await client.click('Launch')
    await (await client.beside('Saved Successfully')).click('OK')
  }
  await launch()
  // Reads the rows in use for this entity, so rows that a later launch has made inactive do not
  // appear.
  const launched = () =>
    client.backend
      .rows('appraisal')
      .filter(({ active, entity_id }) => active && entity_id === 1)
      .map((row) =>
        [row.appr_period, row.app_cyc_flg, row.self_start_dt, row.from_month, row.to_month].join(' '),
      )
  const first = ['Q1 Last year 2025-04-10 Apr Jun', 'Q1 Current year 2026-04-10 Apr Jun']
  expect(launched()).toEqual([
    ...first,
    'Q2 Current year 2026-07-10 Jul Sep',
    'Q3 Current year 2026-10-10 Oct Dec',
    'Q4 Current year 2027-01-10 Jan Mar',
  ])

  // Leaving the page makes the form start again from the saved rows. The Q1 pair must come back as
  // one "Last year" entry, or the second launch would not save the same two rows.
  await client.goTo('/home')
  await client.goTo('/appraisal_add')
  await client.fill('Self Start Date Q4', '20-01-2027')
  await launch()
  expect(launched()).toEqual([
    ...first,
    expect.any(String),
    expect.any(String),
    'Q4 Current year 2027-01-20 Jan Mar',
  ])

  // Two hours later the year 2027-28 has begun, so launching the same form would move Q4 on by a
  // year. Cancelling must send nothing, which leaves the two earlier launches as the only
  // requests.
  vi.setSystemTime(new Date('2027-04-01T01:00'))
  await client.goTo('/home')
  await client.goTo('/appraisal_add')
  await client.click('Launch')
  const question = await client.beside(
    'This ends the ratings of Q4 2026-27. To keep them open, enter 20-01-2027',
  )
  await question.click('Cancel')
  expect(client.sent('POST', 'tapi/appraisal_multiple_insert')).toHaveLength(2)
})

test('protects the year while an appraisal is open, unless the server cannot close it', async () => {
  // With this option the backend cannot close appraisals. The first refusal therefore turns into a
  // question after the failed attempt to close Q1.
  const backend = createBackend({ withProposals: false })
  backend.insert('appraisalperiod', { flag: 'Q1', type: 'Quarterly', year: '2026-27', entity_id: 1 })
  const client = await openClient('/appraisal_add', { backend })
  const refusal = 'Please close all open appraisals'
  await client.click('Yearly')
  await (await client.beside(refusal)).click('OK')
  await client.click('Close Q1')
  await (await client.beside('will be removed from this list')).click('Close')
  await client.see('Appraisals cannot be closed here.')
  await client.click('Cancel')

  await client.click('Yearly')
  await (await client.beside('cannot be closed here')).click('Yes')
  await client.see('Self Start Date Y1')
  // Changing the dates of the year asks the same question as changing the frequency. It is
  // cancelled here, so no configuration may be sent.
  await (await client.beside('Every year runs from')).click('Save')
  await (await client.beside('cannot be closed here')).click('Cancel')
  expect(client.sent('POST', 'tapi/appraisal_config')).toEqual([])
})

test('offers the appraisal year even if its months cannot be loaded', async () => {
  const client = await openClient('/home')
  // Only the months of the year fail to load. The dates of the year must stay editable, and the
  // choice of frequency appears after a successful retry.
  client.fail('GET', 'tapi/get_usp_appraisal_mstr_creation_mstr_finyr')
  await client.goTo('/appraisal_add')
  await client.see('Every year runs from Apr to Mar')
  expect(client.offers('Save')).toBe(true)
  await client.click('Try again')
  await client.see('Choose how often people are appraised.')
})

test('opens only one appraisal for each month', async () => {
  const client = await openClient('/appraisalperiod/add')
  const add = async (frequency: string, period: string) => {
    await client.choose('Choose Frequency', frequency)
    await client.choose('Choose Period', period)
    await client.fill('Self From Date', '10-04-2026')
    await client.click('Add')
  }
  // Adding an appraisal leads to the launch page, so the test waits for that address before it
  // returns to add another.
  await add('HalfYearly', 'H1')
  await client.see('Appraisal added. Use "Launch" to open the ratings.')
  await client.at('/appraisal_add')
  await client.goTo('/appraisalperiod/add')
  await add('HalfYearly', 'H1')
  await (await client.beside('H1 of')).click('OK')
  // Q2 has another name and frequency but lies within H1: July to September are positions 3 to 6
  // of the year, and H1 covers 0 to 6. Only the first H1 may reach the server.
  await add('Quarterly', 'Q2')
  await (await client.beside('H1 of')).click('OK')
  expect(client.sent('POST', 'tapi/appraisalperiod')).toHaveLength(1)
})
