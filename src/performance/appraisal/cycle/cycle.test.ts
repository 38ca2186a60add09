import { expect, test } from 'vitest'
import type { Month } from '../../year/appraisal-year'
import { cycleEntries, launchRows, monthRows } from './launch-rows'
import { shownYear, storedYear, yearFromEnd, yearFromStart } from './year-dates'

test('the end of a year follows from its start, and the start from its end', () => {
  expect([yearFromStart('2026-04-15'), yearFromStart('2026-01-01')]).toEqual([
    { start: '2026-04-15', end: '2027-03-31' },
    { start: '2026-01-01', end: '2026-12-31' },
  ])
  expect([yearFromEnd('2026-12-31').start, yearFromEnd('2026-03-15').start]).toEqual([
    '2026-01-01',
    '2025-04-01',
  ])
})

test('a year is stored in the one in which it is saved, and read back whole', () => {
  const stored = storedYear({ start: '2027-03-01', end: '2028-02-29' }, 2026)
  expect(stored).toEqual({
    ...{ begin_date: '2026-03-01', begin_month: 'Mar', end_date: '2026-02-28', end_month: 'Feb' },
  })
  expect(shownYear(stored)).toEqual({ start: '2026-03-01', end: '2027-02-28' })
})

const months: Month[] = 'Apr May Jun Jul Aug Sep Oct Nov Dec Jan Feb Mar'
  .split(' ')
  .map((monthname, index) => ({ monthname, mnthid: index + 4, monthno: ((index + 3) % 12) + 1 }))

test('a cycle of last year opens a row for this one too, a year later', () => {
  const [H1, H2] = Object.values(cycleEntries('HalfYearly', months, []))
  expect([H1!.from_month, H1!.to_month, H2!.from_month, H2!.to_month]).toEqual(['Apr', 'Sep', 'Oct', 'Mar'])
  const entry = { ...H1!, self_start_dt: '2026-04-10', app_cyc_flg: 'Last year' as const }
  const rows = launchRows('HalfYearly', { H1: entry }, 'Jan')
  expect(rows.map((row) => [row.appryr, row.app_cyc_flg, row.self_start_dt, row.appr_start_dt])).toEqual([
    ['Calender', 'Last year', '2026-04-10', '10-04'],
    ['Calender', 'Current year', '2027-04-10', '10-04'],
  ])
})

test('a month opens on its last day when it is too short', () => {
  const opened = (flag: 'Last year' | 'Current year', today: string, days: number) =>
    monthRows({ days, app_cyc_flg: flag }, new Date(today)).map(({ self_start_dt }) => self_start_dt)
  expect(opened('Last year', '2026-07-10', 15)).toEqual(['2025-07-15', '2026-07-15'])
  expect(opened('Current year', '2026-02-10', 31)).toEqual(['2026-02-28'])
})
