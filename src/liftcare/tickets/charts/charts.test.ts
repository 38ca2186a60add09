/*
 * Checks the helpers for chart rows directly, then the chart page through a client with a backend
 * of its own. The page tests compare what is on screen with the requests sent, because charts are
 * filtered in the browser and reloaded only when needed.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { distinctValues, joinNumbers, joinWithPrefixes, onePerEmployee, type ChartRow } from './chart-rows'

/**
 * The address of the default chart. The other two charts add `_all` or `_commercial` to it.
 */
const CHART = 'tapi/get_technical_chart'

const row = (employee_id: string | number, area: string | null): ChartRow => ({
  employee_id,
  area,
  designation: null,
  official_no: null,
})

test('keeps the last row of each employee, in the position of the first', () => {
  // The number 7 and the string '7' are the same employee, since rows are keyed by
  // `String(employee_id)`. The later row replaces the value but keeps the first place.
  const rows = [row(7, 'East'), row(8, 'East'), row('7', 'West')]
  expect(onePerEmployee(rows)).toEqual([row('7', 'West'), row(8, 'East')])
})

// A missing number becomes "_" in the plain list but empty text in the list with prefixes, hence
// the trailing comma. An empty prefix leaves the number on its own.
test.each([
  [[{ number: '98100', prefix: '+91' }, { prefix: '+91' }], '98100, _', '+91 98100, '],
  [[{ number: '98100' }, { number: '98200', prefix: '' }], '98100, 98200', '98100, 98200'],
  [[], '', ''],
  [null, '', ''],
])('shows the numbers %o as "%s", and with prefixes as "%s"', (numbers, plain, prefixed) => {
  expect([joinNumbers(numbers), joinWithPrefixes(numbers)]).toEqual([plain, prefixed])
})

test('offers each value once in a filter, and one option for all rows without a value', () => {
  // Null and an absent field both count as no value, so they share the option "-".
  const rows = [{ area: 'West' }, { area: null }, { area: 'East' }, {}, { area: 'West' }]
  expect(distinctValues(rows, 'area').map(({ name }) => name)).toEqual(['West', '-', 'East'])
})

const heads = () => [...document.querySelectorAll('tr.group')].map(({ textContent }) => textContent)

test('keeps the heading of an area while one of its people is found, and filters without new requests', async () => {
  const client = await openClient('/technical_chart')
  await client.see('Counts: 7')
  expect(heads()).toEqual(['Pink City', 'South Delhi', 'West Delhi'])

  // Gopal is the second person in his area.
  await client.fill('Search', 'gopal')
  await client.missAfterwards('Imran Sheikh')
  expect(heads()).toEqual(['Pink City'])
  await client.fill('Search', '')

  await client.click('Filter Employee Name')
  await client.choose('Employee Name', 'Farah Khan', 'Gopal Verma')
  // The charts set `selectsAll` to false for their filters.
  expect(client.reads('Select All')).toBe(false)
  await (await client.beside('Employee Name Search')).click('Search')
  await client.missAfterwards('Arjun Mehta')
  expect(heads()).toEqual(['Pink City', 'West Delhi'])

  await client.click('Reset')
  await client.see('Arjun Mehta')
  // Searching, filtering and resetting all worked on the rows of the first response.
  expect(client.sent('GET', CHART)).toHaveLength(1)
})

test('shows each route of a person in the commercial chart, and counts people', async () => {
  const client = await openClient('/technical_chart')
  await client.click('Commercial Chart')
  await client.see('Counts: 6')
  // This chart does not merge the rows of an employee, so two routes give two rows but add only
  // one to the count.
  expect(client.text().match(/Ravi Kulkarni/g)).toHaveLength(2)
  expect(heads()).toEqual([])
  // Filters are offered only for columns on screen, and this chart has no `alloted_date`.
  expect(client.offers('Filter Alloted Date')).toBe(false)
})

test('reloads each chart when it is next shown after a change of routes', async () => {
  const client = await openClient('/technical_chart')
  await client.click('All Chart')
  await client.see('Counts: 7')
  await client.click('Route Change')
  await client.see('Employee Details')
  const gopal = client.backend.row('employee', { name: 'Gopal' })
  client.backend.insert('employee', { ...gopal, id: undefined, empno: 'E099', name: 'Gita' })
  await client.click('Back')
  await client.see('Gita Verma')
  // The default chart is out of date too by now, but it is not requested again until it is shown.
  expect(client.sent('GET', CHART)).toHaveLength(1)
  await client.click('Default Chart')
  await client.see('Gita Verma')
  expect(client.sent('GET', CHART)).toHaveLength(2)
  expect(client.sent('GET', `${CHART}_all`)).toHaveLength(2)
  expect(client.sent('GET', `${CHART}_commercial`)).toHaveLength(0)
})

test('does not say that no one holds a route if the server has no list of allotments', async () => {
  const client = await openClient('/technical_chart', { backend: createBackend({ withProposals: false }) })
  await client.click('Route Allotment List')
  await client.see('Earlier route allotments are not available here')
  // A count of 0 would read as if no one had ever held a route.
  expect(client.reads('Counts:')).toBe(false)
})
