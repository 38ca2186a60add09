/*
 * Tests the jewellery dashboards from their parts up to the open page. The filters, the sales tree
 * and the row conversion are called directly with small values. The reload runs against a stub
 * that logs its requests, and the last test operates the page through a client with its own
 * backend. Stub and backend are created afresh, so the tests share no state.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { productionRow } from './reload/production-row'
import { reload, type Reload } from './reload/reload'
import { filterBody, holdsInParts, noChoices } from './sales-filters'
import { salesTree, type SalesLevels } from './sales-tree'

test('sends a placeholder for each empty filter, and searches in the parts of an entry', () => {
  expect(filterBody('Dunvale', { ...noChoices(), customer: ['A-1', 'B-2'] })).toEqual({
    period: 'Monthly',
    company: 'Dunvale',
    customer: ['A-1', 'B-2'],
    salesman: 'No_salesman',
    category: 'No_category',
    month: 'No_month',
    quarter: 'No_quarter',
    year: 'No_year',
  })
  // The search ignores case. `x` finds nothing because it occurs only in the third part of the
  // entry, which is not searched.
  const found = (search: string) => ['Aurum-AUR-x', 'Jan-24'].filter((entry) => holdsInParts(entry, search))
  expect([found('aur'), found('24'), found('x')]).toEqual([['Aurum-AUR-x'], ['Jan-24'], []])
})

// A total of 0 must act like a missing one, since dividing by it would give no usable share.
test.each([
  ['the total', 7, 42.86],
  ['no total', undefined, undefined],
  ['a total of 0', 0, undefined],
])('calculates the share of the orders with %s', (_, total, share) => {
  // The space after `Stock` must be trimmed both in the order's id and in the parent that the
  // design refers to, or the two would not meet.
  const order = { category: 'Rings', clientname: 'Aurum', order_type: 'Stock ' }
  const levels: SalesLevels = [
    [{ category: 'Rings', grams: 12, sales: '33.333' }],
    [{ category: 'Rings', clientname: 'Aurum', grams: 12, sales: '33.333' }],
    [{ ...order, count: 3 }],
    [{ ...order, designtype: 'Floral', count: '3' }],
  ]
  // With a total of 7, a count of 3 gives 3 * 100 / 7 = 42.857, rounded to 42.86, whether it
  // arrives as a number or as text. Sales are rounded for the category but not for the customer.
  expect(salesTree(levels, total).map(({ id, parent, value }) => [id, parent, value])).toEqual([
    ['Rings', undefined, 33.33],
    ['AurumRings', 'Rings', 33.333],
    ['RingsAurumStock', 'AurumRings', share],
    ['id_0', 'RingsAurumStock', share],
  ])
})

// Pieces are rounded up and become text, so 2.1 turns into `3` and an empty text into `0`. A
// `tarwt` of 0 becomes null, and the two dates swap places.
test.each([
  [
    { pcs: 2.1, tarwt: 0 },
    { pcs: '3', tarwt: null },
  ],
  [
    { pcs: '', tarwt: 1.5 },
    { pcs: '0', tarwt: '1.5' },
  ],
  [
    { ir_date: 'ordered', order_dt: 'noted', salesman: 'Usha', other: 1 },
    { order_dt: 'ordered', ir_date: 'noted', emloyee_name: 'Usha' },
  ],
])('converts a row of a collection into a row of the production table: %j', (row, expected) => {
  expect(productionRow(row)).toMatchObject(expected)
  expect(productionRow(row)).not.toHaveProperty('other')
})

/** Reloads the data from a service whose first collection has 2.4 pages and whose second has none. */
function follow({ status = 200, failsAt = 0 } = {}) {
  const calls: string[] = []
  const steps: Reload[] = []
  // The rejection is swallowed so that a test can look at the steps up to the failure.
  const running = reload(
    {
      truncate: async () => status,
      async read(collection, page) {
        calls.push(`${collection.split('_')[1]} ${page}`)
        return { totalPages: collection.includes('morvet') ? 2.4 : 0, tableData: [{ pcs: page }] }
      },
      async insert(dataset) {
        // Counts the reads and inserts logged so far. With `failsAt: 3`, the insert of the second
        // page fails. With 0 none does, because a read is logged before every insert.
        if (calls.length === failsAt) throw new Error('Lost')
        calls.push(`insert ${JSON.stringify((dataset[0] as { pcs: string }).pcs)}`)
      },
    },
    (step) => steps.push(step),
  ).catch(() => undefined)
  return running.then(() => ({ calls, last: steps.at(-1) }))
}

test('a reload reads and saves page after page, and stops at the first failure', async () => {
  // 2.4 pages are rounded up to 3. The second collection reports 0 pages, but its first page is
  // still read and saved, because the number is known only from that response.
  const pages = ['morvet 1', 'insert "1"', 'morvet 2', 'insert "2"', 'morvet 3', 'insert "3"']
  expect(await follow()).toEqual({
    calls: [...pages, 'dunvale 1', 'insert "1"'],
    last: { state: 'done', brand: 'Dunvale', percentage: 100 },
  })
  expect(await follow({ failsAt: 3 })).toMatchObject({
    calls: pages.slice(0, 3),
    last: { state: 'stopped', brand: 'Morvet', page: 2 },
  })
  // Any status but 200 ends the reload before the first read.
  expect(await follow({ status: 204 })).toEqual({ calls: [], last: { state: 'idle' } })
})

test('keeps the filters of each brand, and clears months that the period does not offer', async () => {
  const backend = createBackend()
  const order = { company: 'Morvet', client_name_as_per_sales: 'Aurum', uccname: 'AUR', division: 'Gold' }
  // The orders lie in different months, so choosing one month leaves a single order.
  for (const order_dt of ['2026-04-02', '2026-05-02'])
    backend.insert('production', { ...order, order_dt, pcs: '1', wt: 3, category: 'Rings', o: 'Stock' })
  const client = await openClient('/dashboard_landing', { backend })
  await client.see('Total orders 2')
  await client.choose('Month', 'May-26')
  await client.click('DUNVALE')
  await client.see('Total orders 0')
  // The month chosen earlier for this brand must still apply, which gives 1 order and not 2.
  await client.click('MORVET')
  await client.click('Apply')
  await client.see('Total orders 1')

  await client.choose('Period', 'Yearly')
  await client.click('Apply')
  await client.see('Total orders 2')
  // A yearly period offers no months, so the chosen `May-26` is replaced by the placeholder and
  // both orders count again.
  const [last] = client.sent('POST', 'api/totalsales').slice(-1)
  expect(last!.body).toMatchObject({ period: 'Yearly', customer: ['Aurum-AUR'], month: 'No_month' })
})
