/*
 * Checks that descriptions survive being split and joined, then drives the strategy screen through
 * a test client. The screen tests compare what the user sees with the requests sent or the rows
 * that the back end holds. Interrupted requests are arranged before the click that sends them.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { descriptionLines, descriptionText } from './strategy'

// Joining must give back exactly what was split, so spaces and a comma at the end are kept:
// 'alpha, beta,' becomes three lines, the last one empty. Null gives one empty line and comes back
// as '', not as null.
test.each([
  [null, ['']],
  ['alpha,beta', ['alpha', 'beta']],
  ['alpha, beta,', ['alpha', ' beta', '']],
])('splits the description %j into lines', (text, lines) => {
  expect(descriptionLines(text).map(({ description }) => description)).toEqual(lines)
  expect(descriptionText(descriptionLines(text))).toBe(text ?? '')
})

test('a strategy needs only a goal, and is sent once', async () => {
  const client = await openClient('/set_strategy', { as: 'manager' })
  await client.click('Set strategy')
  const form = await client.beside('Responsible Department')
  await form.click('Set')
  await form.see('Field is required')
  // The missing goal is caught in the form, so no request goes out.
  expect(client.sent('POST', 'tapi/set_strategys')).toHaveLength(0)
  await form.click('cancel')

  await client.click('Set strategy')
  const again = await client.beside('Responsible Department')
  await again.choose('Goal', 'Grow by a fifth')
  // The answer to the POST gets lost, yet the screen has to report success without posting the
  // strategy a second time.
  client.loseResponse('POST', 'tapi/set_strategys')
  await again.click('Set')
  await client.see('Strategy Set Sucessfully')
  await client.click('ok')
  const sent = client.sent('POST', 'tapi/set_strategys')
  expect(sent).toHaveLength(1)
  expect(sent[0]!.body).toMatchObject({
    set_strategy: { objectives_id: null, end_date: null, budget: null, description: '', active: true },
  })
})

test('inactivates a strategy', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/set_strategy', { backend })
  await client.click('Inactivate')
  await (await client.beside('Do you want to inactivate')).click('Inactivate')
  await client.see('Inactivated successfully')
  // Inactivating keeps the row and only clears its `active` flag.
  expect(backend.rows('set_strategys').filter(({ active }) => !active)).toHaveLength(1)
})

test('says that a note was saved after a lost response, before it adds a corrected one', async () => {
  const client = await openClient('/set_strategy', { as: 'manager' })
  await client.see('Offers for builders')
  await client.click('Details')
  const notes = () => client.backend.rows('strategy_status').map(({ description }) => description)
  const before = notes()
  await client.fill('Status', 'Half done')
  client.cutOff('POST', 'tapi/strategy_status')
  await client.click('Add status')
  await client.see('cannot be reached')
  client.reconnect()
  await client.fill('Status', 'Nearly done')
  await client.click('Add status')
  await client.see('"Half done" is already saved.')
  // The first click after reconnecting only reports the earlier note. The corrected one is stored
  // by the next click, so the user can still decide against adding it.
  expect(notes()).toEqual([...before, 'Half done'])
  await client.click('Add status')
  await client.see(/Half done.*Nearly done/)
  expect(notes()).toEqual([...before, 'Half done', 'Nearly done'])
})

test('a search narrows the filtered list, and an empty one shows the whole list again', async () => {
  const client = await openClient('/set_strategy', { as: 'manager' })
  await client.choose('Objective', 'Work safely')
  await client.click('Apply')
  await client.missAfterwards('Offers for builders')
  // An objective was chosen but no goal, which the query expresses as 'nogoal'.
  expect(client.sent('GET', 'tapi/strategy_filter')[0]!.query.get('goal')).toBe('nogoal')
  await client.fill('Search', 'harness')
  await client.click('Search for this text')
  await client.missAfterwards('Two days in the plant')
  await client.see('New harnesses')
  await client.click('Edit')
  // Cancelling an edit must leave the search in place, so the list is still narrowed afterwards.
  await (await client.beside('Responsible Department')).click('cancel')
  await client.missAfterwards('Two days in the plant')
  await client.see('New harnesses')
  await client.fill('Search', '')
  await client.click('Search for this text')
  await client.see('Offers for builders')
})
