/*
 * Checks the statement reports by their arithmetic and by which statement they choose. The first
 * test relies on figures already in a new backend, while the others insert a header in `actual`
 * and link entries to it through `type`. Reports are then read by year, division and company,
 * which have to match the header.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../backend'
import { signIn } from '../../testing'

type Line = Record<string, number> & { particular: string }

test('reports a cash flow that equals the growth of the bank and cash balances', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  // The years come newest first, so this takes the latest budget year on offer.
  const [{ fin_year }] = (await call('GET', '/tapi/finyear_distinct')).body.data as [{ fin_year: string }]
  const read = async (kind: string): Promise<Line[]> => {
    const asked = new URLSearchParams({ kind, fin_year, name_id: '1', company: 'North Plant' })
    return (await call('GET', `/tapi/budget_statement_report?${asked}`)).body.data
  }
  const flows = await read('cash_flow')
  // The pattern is anchored at both ends, so only lines named exactly Bank or Cash are counted.
  const balances = (await read('balance_sheet')).filter(({ particular }) => /^(Bank|Cash)$/.test(particular))
  const total = (lines: Line[], column: string) => lines.reduce((sum, line) => sum + line[column]!, 0)
  // Growth is a balance minus the one before it: April and the year to date start from the
  // previous year, November from October.
  const growth = (column: string, before: string) => total(balances, column) - total(balances, before)

  // Without this check, an empty report would add up to 0 and could pass unnoticed.
  expect(flows).toHaveLength(3)
  expect(total(flows, 'apr')).toBe(growth('apr', 'previous_year'))
  expect(total(flows, 'nov')).toBe(growth('nov', 'oct'))
  expect(total(flows, 'ytd')).toBe(growth('ytd', 'previous_year'))
})

test('carries balances and stock forward until new ones are entered', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const place = { company: 'Hill Works', name_id: 2 }
  const { id: type } = backend.insert('actual', { ...place, fin_year: '2031-32', entity_id: 1 })
  // Only revenue has a value for May. That makes May a filled month in which the balances and
  // stock have to come from April.
  for (const [particular, flag, apr, may] of [
    ['Revenue from Products', 0, 40, 60],
    ['Closing Stock', 1, 25, null],
    ['Purchases', 1, 25, null],
    ['Bank', 2, 40, null],
    ['Retained Earnings', 3, 40, null],
  ])
    backend.insert('actual_entry', { type, particular, flag, apr, may })
  const read = async (report: string, asked = {}): Promise<Line[]> => {
    const query = new URLSearchParams({ ...asked, ...place, name_id: '2', fin_year: '2031-32' })
    return (await call('GET', `/tapi/${report}?${query}`)).body.data
  }
  const assets = await read('actual_statement_report', { kind: 'balance_sheet' })
  // Bank stays at 40 in May, June is null because nothing was entered, and the year to date is the
  // last balance of 40, not a sum of 80.
  expect(assets.find(({ particular }) => particular === 'Total Assets')).toMatchObject({
    apr: 40,
    may: 40,
    jun: null,
    ytd: 40,
  })
  expect((await read('stock_actual_report')).at(-1)).toMatchObject({ apr: 25, ytd: 25 })
  const flows = await read('actual_statement_report', { kind: 'cash_flow' })
  // The May revenue of 60 appears in the first line alone, as the carried balances did not change.
  expect(flows.map(({ may }) => may)).toEqual([60, 0, 0])
})

test('reports the newest statement with rows, and offers only active ones', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const header = { company: 'Hill Works', fin_year: '2031-32', name_id: 2, entity_id: 1 }
  const add = (amount: string | null, active = true) => {
    const { id: type } = backend.insert('actual', { ...header, active })
    const row = { type, flag: 0, particular: 'Revenue from Products', apr: amount }
    // A null amount leaves a header without entries, which the report has to pass over.
    if (amount) backend.insert('actual_entry', row)
  }
  add('100')
  add('250')
  add(null)
  add('900', false)
  // If inactive headers counted, this later year would be offered first.
  backend.insert('actual', { ...header, fin_year: '2032-33', active: false })

  const asked = new URLSearchParams({ fin_year: '2031-32', name_id: '2', company: 'Hill Works' })
  const [revenue] = (await call('GET', `/tapi/actual_report?${asked}`)).body.data as Line[]
  // The 250 comes from the second header: the third has no rows and the 900 is inactive. Total
  // revenue is measured against itself, so 100 * 250 / 250 gives 100.
  expect(revenue).toMatchObject({ particular: 'Total Revenue', apr: 250, may: null, cur_percentage: 100 })
  const years = (await call('GET', '/tapi/finyear_distinct_actual')).body.data
  expect(years[0]).toEqual({ fin_year: '2031-32' })
})
