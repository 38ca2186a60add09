/*
 * Drives the customer page through a test client and checks both what the user sees and which
 * requests leave the page. Text filters go to the server in the body of the list request, while
 * number filters work on rows that are already loaded. Each test opens its own client, and waits
 * for a known customer to appear before it acts on the list.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { until } from '../../../test/person'

const LIST = 'tapi/customers_dtl_filter'

test('sends the text of chosen options, and reloads the other tabs with each page', async () => {
  const client = await openClient('/lift_customer')
  await client.see('Lotus Hospital')
  const nothing = '~~nodata~~'
  // Text filters without a choice are sent as '~~nodata~~' instead of being left out of the body.
  expect(client.sent('POST', LIST)[0]!.body).toMatchObject({
    secondary_route: [],
    logged_user_id: 1,
    page: 1,
    pageSize: 10,
    is_total: true,
    is_off_set: true,
    text_search_query: nothing,
    active: true,
    status: 'Approved',
    customername: nothing,
    cityname: nothing,
  })

  await client.click('Filter City')
  await client.choose('City', 'Jaipur')
  const menu = await client.beside('City Search')
  await menu.click('Search')
  await client.missAfterwards('Lotus Hospital')
  expect(client.sent('POST', LIST).at(-1)!.body).toMatchObject({ cityname: ['Jaipur'], branch: nothing })
  // Two pages have loaded by now, the opening one and the search. Each reloads the three lists of
  // unapproved customers, so 2 × 3 = 6. The count must come before Reset, which loads the list
  // again.
  expect(client.sent('GET', 'tapi/customer_dtl')).toHaveLength(6)
  await client.click('Reset')
  await client.see('Lotus Hospital')
})

test('filters by numbers on the current page, without another request', async () => {
  const client = await openClient('/lift_customer')
  await client.see('Lotus Hospital')
  await client.click('Filter No. of Buildings')
  await client.choose('No. of Buildings', '4')
  const menu = await client.beside('No. of Buildings Search')
  await menu.click('Search')
  await client.missAfterwards('Lotus Hospital')
  await client.see('5 rows on this page do not match the filters')
  const numbers = Array.from(document.querySelectorAll('tbody tr'), (row) =>
    row.querySelector('td')?.textContent.trim(),
  )
  // The rows that remain are numbered 1, 2, 3 without gaps, whatever their places were before the
  // filter.
  expect(numbers).toEqual(numbers.map((_, place) => String(place + 1)))
  expect(client.sent('POST', LIST)).toHaveLength(1)
})

test('offers numbers in ascending order', async () => {
  const client = await openClient('/lift_customer')
  await client.see('Lotus Hospital')
  await client.click('Filter No. of Lifts')
  const menu = await client.beside('No. of Lifts Search')
  await menu.click('No. of Lifts')
  const offered = () =>
    Array.from(document.querySelectorAll('[role="option"]'), (option) => option.textContent)
  await until(() => offered().length > 0, 'the options')
  // Sorted as text, '33' would come before '4'.
  expect(offered()).toEqual(['4', '5', '33', '60'])
})

test('shows how many approvers of a pending customer have approved, and lets the user inactivate it', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/lift_customer', { backend })
  await client.click('Pending')
  await client.see('Green Acres')
  expect(document.querySelector('[aria-label="1 of 2 approved"]')).not.toBeNull()
  await client.click('Inactive Green Acres')
  await client.click('Inactivate')
  await client.missAfterwards('Green Acres')
  const stored = client.backend
    .rows('customer_dtl')
    .find(({ customername }) => customername === 'Green Acres')
  // The customer leaves the list but stays in the table, with `active` set to false.
  expect(stored).toMatchObject({ active: false })
})
