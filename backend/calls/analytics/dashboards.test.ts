/*
 * Compares the figures of dashboards with lists that cover the same people, and with small sets of
 * orders whose sums can be worked out by hand. All tests pass the same fixed clock to the backend,
 * so results do not depend on the day they run. The last test empties the production table and
 * fills it with its own orders before it asks for charts.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../backend'
import { signIn } from '../../testing'

/**
 * Months count from 0, so this is 4 March 2026, which lies within the periods asked for below.
 */
const now = () => new Date(2026, 2, 4, 9)

test('counts the tickets that people find in their lists', async () => {
  const backend = createBackend({ now })
  const asha = await signIn('Administrator', 'acme', backend)
  const users = backend.rows('users').map(({ id }) => id)
  const period = 'entity_id=1&start_dt=2026-01-01&end_dt=2026-12-31'
  const count = async (address: string, people = users) => {
    const ids = people.map((id) => `user_id[]=${id}`).join('&')
    return (await asha('GET', `/tapi/${address}?${ids}&${period}`)).body.data[0]
  }
  // Wraps the length in the shape that the count call answers with, so the two can be compared
  // directly. No end date is sent here, so they agree only while no ticket is dated after 2026.
  const listed = async (people = users) => {
    const ids = people.map((id) => `user_id[]=${id}`).join('&')
    const summary = `gettickets/TicketSummary/byFilter?${ids}&entity_id=1&from_date=2026-01-01`
    return { count: ((await asha('GET', `/tapi/${summary}`)).body.data as unknown[]).length }
  }
  expect(await count('get_Total_ticket')).toEqual(await listed())
  // One person's figures show that both calls filter by user; totals for everybody would not
  // reveal a filter that is ignored.
  const imran = backend.rows('users').filter(({ email }) => email === 'imran@acme.co')
  expect(
    await count(
      'get_Total_ticket',
      imran.map(({ id }) => id),
    ),
  ).toEqual(await listed(imran.map(({ id }) => id)))
  expect(await count('getTotal_Tickets_completed')).toEqual({ count: 1 })
  // Two people completed the ticket together, so each of them gets half of it.
  const { body } = await asha('GET', '/tapi/getticketcompleted?entity_id=1')
  expect((body.data as { count: number }[]).map((part) => part.count)).toEqual([0.5, 0.5])
})

test('counts the same tasks that the task report lists', async () => {
  const backend = createBackend({ now })
  const asha = await signIn('Administrator', 'acme', backend)
  const people = backend.rows('users').map(({ id }) => `user_id[]=${id}`)
  const asked = `${people.join('&')}&entity_id=1&start_dt=2026-01-01&end_dt=2026-03-31`
  const read = async (address: string, more = '') =>
    (await asha('GET', `/tapi/${address}?${asked}${more}`)).body.data as unknown as unknown[]
  const report = 'assigned_tasks_get_all_report/filter'
  const listed = await read(report)
  const completed = await read(report, '&status=completed')
  // These two checks give the comparison its value: with no completed tasks, or with nothing but
  // completed ones, the counts below could match even if the status were ignored.
  expect(completed.length).toBeGreaterThan(0)
  expect(listed.length).toBeGreaterThan(completed.length)
  expect(await read('assigned_tasks_Assigned_count')).toEqual([listed.length])
  expect(await read('assigned_tasks_completed_count')).toEqual([completed.length])
})

test('pages through collections, and sums up the orders that match the filters', async () => {
  const leela = await signIn('Administrator', 'pellix', createBackend({ now }))
  const read = 'pq_rpp=5000&collectionName=pellix_morvet_morvet_production_new'
  const page = async (number: number) =>
    (await leela('GET', `/analytics/api/get_collection/data?pq_curpage=${number}&${read}`))
      .body as unknown as { totalPages: number; tableData: object[] }
  // The 12,000 rows make 12,000 / 5,000 = 2.4 pages, a number that is not rounded up. Page 3 holds
  // what remains after 10,000 rows, which is 2,000.
  const [first, last] = [await page(1), await page(3)]
  expect([first.totalPages, first.tableData.length, last.tableData.length]).toEqual([2.4, 5000, 2000])

  // Must run before the insert, since orders already stored would add to the sums.
  await leela('POST', '/api/production_table_truncate')
  const order = { company: 'Morvet', client_name_as_per_sales: 'Aurum', uccname: 'AUR', division: 'Gold' }
  // The third order differs from the second in its company, so a sum that ignored the company
  // would be 60 instead of 30 for February.
  const dataset = [
    { ...order, order_dt: '2024-05-02', pcs: '2', wt: 10, category: 'Rings', deliv: '2024-06-01' },
    { ...order, order_dt: '2025-02-02', pcs: '1', wt: 30, category: 'Chains' },
    { ...order, order_dt: '2025-02-02', pcs: '1', wt: 30, company: 'Dunvale' },
  ]
  await leela('POST', '/api/insert_production', { dataset })
  // 'No_Customer' does not narrow the result: the orders of the client Aurum are still counted.
  const ask = async (address: string, filter: object = {}) =>
    (await leela('POST', `/api/${address}`, { company: 'Morvet', customer: 'No_Customer', ...filter })).body
  // Quarters follow a financial year, not the calendar: May 2024 falls in Q1-24, and February 2025
  // in Q4-24. Pieces are sent as text and come back as numbers.
  expect((await ask('barchart_sales', { period: 'Quarterly' })).data).toEqual([
    { month: 'Q1-24', sales: 10, pcs: 2 },
    { month: 'Q4-24', sales: 30, pcs: 1 },
  ])
  // Here `sales` is a share in percent: 10 of 40 grams is 25, and 30 of 40 is 75.
  expect((await ask('salesanalysis_treemap_gold')).data).toEqual([
    { category: 'Rings', grams: 10, sales: 25 },
    { category: 'Chains', grams: 30, sales: 75 },
  ])
  // Both orders fall in the year 2024-25, so it is the month that leaves only the first.
  expect((await ask('totalsales', { year: ['2024-25'], month: ['May-24'] })).data).toEqual([
    { totalsales: 10, pcs: 2 },
  ])
})
