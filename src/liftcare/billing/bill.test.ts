/*
 * Checks the sums, periods and selection rules of bills, their printed amounts, and the paging
 * that the bill lists do themselves. The first tests call functions with small numbers. The list
 * tests replace `$api.get` with a function that answers from an array, call the `ask` of a list
 * and compare ids and totals. Their order matters: once a list has found bills in other states,
 * this stays known for the session, so the counting cases have to run before the test that mixes
 * states.
 */
import { expect, test, vi } from 'vitest'
import { $api } from '@/frame/requests/http'
import { today } from '@/kit/values/dates'
import {
  billAmounts,
  billedDays,
  billPeriod,
  canTick,
  lineTotals,
  vendorNumber,
  type BillLine,
  type Due,
} from './bill'
import { dues, rejectedBills } from './bill-lists'
import { billBlocks, printTaxes, printTotals, type PrintedBill } from './print/bill-print'
import { amountInWords } from './print/words-and-code'

const line = (basic: string | number, tax: number): BillLine => ({
  customername: 'Maple',
  buildingname: 'North',
  lift_code: 'L-1',
  payment_date: '2026-04-01',
  basic_value: basic,
  tax_sgst: (tax / 2).toFixed(3),
  tax_cgst: (tax / 2).toFixed(3),
  tax_amount: tax,
  total_val_csgst: Number(basic) + tax,
  total_value: Number(basic) + tax,
})

test('adds up the amounts of a bill exactly, with either kind of tax', () => {
  // If these halves were rounded one by one, they would add up to 0.66.
  const lines = [line('1000.10', 0.21), line(0.2, 0.21), line('999.70', 0.21)]
  // The base is 1000.10 + 0.20 + 999.70 = 2000, and the tax is 3 × 0.21 = 0.63, or six halves of
  // 0.105.
  const amounts = { base_value: 2000, tax_value: 0.63, total: 2000.63 }
  expect(billAmounts(lines, 0)).toEqual(amounts)
  expect(billAmounts(lines, 1)).toEqual(amounts)
  expect(billAmounts([], 0)).toEqual({ base_value: 0, tax_value: 0, total: 0 })
  // Half of 0.63 is 0.315, shown as 0.32. The other half is the rest, 0.63 - 0.32 = 0.31, so the
  // row still adds up.
  expect(lineTotals(lines, 0)).toMatchObject({ tax_sgst: 0.32, tax_cgst: 0.31, total_val_csgst: 2000.63 })
})

test('finds the first and the last day of the payments on a bill, in any order', () => {
  const payments = [
    { start_period: '2026-12-01', end_period: '2027-01-31' },
    { start_period: '2026-02-01', end_period: '2026-11-30' },
  ]
  expect(billPeriod(payments)).toEqual({ period_from: '2026-02-01', period_to: '2027-01-31' })
  expect(billPeriod([])).toEqual({ period_from: null, period_to: null })
})

test('allows only one contract per bill, and reads the vendor number as a whole number', () => {
  const due = (ccp_id: number, contract_id: number): Due => ({
    ccp_id,
    contract_id,
    contract_no: `CN-${contract_id}`,
    schedule_bill_date: `2026-0${ccp_id}-01`,
  })
  const ticked = [due(2, 7), due(1, 7)]
  expect([canTick([], due(3, 8)), canTick(ticked, due(3, 7)), canTick(ticked, due(3, 8))]).toEqual([
    true,
    true,
    false,
  ])
  // The ids and days stay in the order of ticking, so that both arrays match by position. The
  // contract number appears once although both dates carry it.
  expect(billedDays(ticked)).toEqual({
    contract_idP: 7,
    contract_noP: 'CN-7',
    consolidate_idP: [2, 1],
    schedule_bill_dateP: ['2026-02-01', '2026-01-01'],
  })
  expect(['12A', '', null, 'A12', 0].map(vendorNumber)).toEqual([12, null, null, null, 0])
})

test('rounds the printed total up, and prints lines that add up to it', async () => {
  // 1180.25 goes up to 1181, and the difference of 0.75 is returned as text. A whole sum stays as
  // it is, and 0.1 + 0.2 must not suffer from binary fractions.
  expect(printTotals(1000, 180.25)).toEqual({ total: 1181, difference: '0.75' })
  expect(printTotals('1000.00', 180)).toEqual({ total: 1180, difference: '0.00' })
  expect(printTotals(0.1, 0.2)).toEqual({ total: 1, difference: '0.70' })
  const bill = {
    billing_no: 'B-1',
    bill_date: '2024-04-05',
    customername: 'Maple',
    basic_value: 1000,
    tax_flag: 0,
    tax_value: 180.25,
    tax_sgst: 90.125,
    tax_cgst: 90.125,
  } as PrintedBill
  // 90.125 becomes 90.13, and the second half gets what is left of 180.25.
  expect(printTaxes(bill)).toEqual([
    ['SGST', 90.13],
    ['CGST', 90.12],
  ])
  const words = await amountInWords(12_34_567)
  expect(words).toBe('Twelve Lakh Thirty Four Thousand Five Hundred Sixty Seven')
  expect(await amountInWords(1_00_00_00_001)).toBe('One Hundred Crore One')
  const document = {
    bill,
    // The halves of this tax do not add up to the undivided tax.
    lifts: [{ ...line(1000, 180.25), tax_amount: 180.2, total_value: 1180.2 }],
    leftOut: [line(1, 0)],
    entity: '',
    salutation: 'M/s',
    hsnCode: '998718',
    toBuilding: false,
  }
  const printed = JSON.stringify(billBlocks(document, words, ''))
  for (const text of [
    '05-Apr-24',
    'M/s Maple',
    '998718',
    'Not in this bill: L-1 (01-04-2026)',
    '1,180.25',
    '1,181.00',
  ])
    expect(printed).toContain(text)
})

// Without a total, a full page 2 of 2 rows gives 2 × 2 + 1 = 5, and a page 2 with one row gives (2
// - 1) × 2 + 1 = 3.
test.each([
  ['if a full page may be followed by another', { page: 2, size: 2 }, ['rejected', 'rejected'], undefined, 5],
  ['if this is the last page', { page: 2, size: 2 }, ['rejected'], undefined, 3],
  ['if the server sends the total', { page: 1, size: 2 }, ['rejected', 'rejected'], 7, 7],
])('counts the bills in one state %s', async (_, range, states, total_count, count) => {
  const data = states.map((status) => ({ status }))
  // Other states get an empty answer, so the check with a different state finds no rejected bills
  // and the list keeps using the server's pages.
  vi.spyOn($api, 'get').mockImplementation((_, config) =>
    Promise.resolve({
      data:
        (config!.params as { status: string }).status === 'rejected' ? { data, total_count } : { data: [] },
    }),
  )
  const question = { ...range, whole: false, filtered: false, words: {}, scope: {} }
  expect((await rejectedBills().ask(question)).data.count).toBe(count)
})

test('makes its own pages of the bills in one state if the server sends all states', async () => {
  const states = [
    'rejected',
    'rejected',
    'created',
    'approved',
    'rejected',
    'created',
    'rejected',
    'rejected',
  ]
  const bills = states.map((status, id) => ({ id, status }))
  // This server ignores the requested state and counts all 8 bills. The rejected ones have the ids
  // 0, 1, 4, 6 and 7.
  const get = vi.spyOn($api, 'get').mockImplementation((_, config) => {
    const { page, pageSize: size } = config!.params as { page: number; pageSize: number }
    const data = bills.slice((page - 1) * size, page * size)
    return Promise.resolve({ data: { data, total_count: bills.length } })
  })
  let { ask } = rejectedBills()
  const readAgain = vi.fn()
  const shown = async (page: number) => {
    const question = { page, size: 2, whole: false, filtered: false, words: {}, scope: {}, readAgain }
    const { data, count } = (await ask(question)).data
    return [data!.map(({ id }) => id), count]
  }
  // The first page gives no hint of bills in other states. It is shown until they are found.
  expect(await shown(1)).toEqual([[0, 1], 8])
  // `ask` does not wait for its check with another state, so the result has to be polled for.
  await expect.poll(() => readAgain.mock.calls).toHaveLength(1)
  expect(await shown(1)).toEqual([[0, 1], 5])

  // Turning pages needs no further request.
  get.mockClear()
  expect(await shown(2)).toEqual([[4, 6], 5])
  expect(await shown(9)).toEqual([[7], 5])
  expect(get).not.toHaveBeenCalled()

  // The same request again, as after a decision, loads the bills again and never shows the old ones.
  bills[7]!.status = 'approved'
  // Only the next request fails. The error has to reach the caller instead of the rows kept from
  // before.
  get.mockRejectedValueOnce(new Error('down'))
  await expect(shown(9)).rejects.toThrow('down')
  expect(await shown(2)).toEqual([[4, 6], 4])
  bills[6]!.status = 'approved'
  expect(await shown(2)).toEqual([[4], 3])

  // A later visit does not show the total of all states first.
  ;({ ask } = rejectedBills())
  expect(await shown(1)).toEqual([[0, 1], 3])
})

test('lists what is due by today first, unless there are too many dates to load', async () => {
  // A missing date counts as due, so ids 1, 2 and 4 come before 0 and 3.
  const days = ['2999-01-01', today(), null, '2999-02-01', '2020-01-01T00:00:00']
  const rows = days.map((schedule_bill_date, ccp_id) => ({ ccp_id, schedule_bill_date }))
  let total_count: number | undefined = 5
  let limit = Infinity
  const get = vi.spyOn($api, 'get').mockImplementation((_, config) => {
    const { page, pageSize } = config!.params as { page: number; pageSize: number }
    const size = Math.min(pageSize, limit)
    return Promise.resolve({ data: { data: rows.slice((page - 1) * size, page * size), total_count } })
  })
  const { ask } = dues(() => {})
  const shown = async (page: number, contract_no: string) => {
    const question = { page, size: 3, whole: false, filtered: true, words: { contract_no }, scope: {} }
    const { data, count } = (await ask(question)).data
    return [data!.map(({ ccp_id }) => ccp_id), count]
  }
  expect(await shown(1, '')).toEqual([[1, 2, 4], 5])
  expect(await shown(2, '')).toEqual([[0, 3], 5])
  total_count = undefined
  expect(await shown(1, 'C-1')).toEqual([[1, 2, 4], 5])
  // This is one more than the 5000 dates that may be loaded at once, so the server's own page 2 is
  // shown: rows 3 and 4, not sorted by what is due.
  total_count = 5001
  expect(await shown(2, 'C-2')).toEqual([[3, 4], 5001])
  get.mockClear()
  // The same request again, as after a bill was raised.
  expect(await shown(2, 'C-2')).toEqual([[3, 4], 5001])
  // The list remembers the filters that found too many dates, and skips the attempt to load them
  // all.
  expect(get).toHaveBeenCalledTimes(1)

  for (let ccp_id = 5; ccp_id < 2500; ccp_id++) rows.push({ ccp_id, schedule_bill_date: '2999-03-01' })
  total_count = 2500
  get.mockClear()
  // Page 834 starts after 833 × 3 = 2499 rows and holds just the last one. Loading 2500 rows takes
  // three requests of up to 1000.
  expect(await shown(834, 'C-3')).toEqual([[2499], 2500])
  expect(get).toHaveBeenCalledTimes(3)
  // If the server sends at most 500 rows, pages of 1000 would leave gaps. The short first page
  // makes the list ask for everything as a whole instead.
  limit = 500
  expect(await shown(834, 'C-4')).toEqual([[2499], 2500])
})
