/*
 * Tests the rule for rating values directly, and the page for levels through a client whose
 * backend rows and sent requests can be inspected. A step that expects a message has to wait for
 * it before the next click, because the page answers asynchronously.
 */
import { expect, it } from 'vitest'
import { openClient } from '../../../test/client'
import { ratingRule } from './level-form'

it('accepts a number or a range, and rejects a description that is taken', async () => {
  expect(['3', '3-4', ' 3.5 - 4 '].map(ratingRule)).toEqual([true, true, true])
  // "4-3" fails because a range must ascend, and "1-2-3" because the pattern allows one hyphen at
  // most.
  expect(['', '4-3', 'x', '1-2-3'].filter((rating) => ratingRule(rating) === true)).toEqual([])

  const client = await openClient('/performance_rating')
  await client.click('Add level')
  await client.fill('Description', ' outstanding')
  await client.fill('Rating', '5-6')
  await client.click('Save')
  await client.see('Another level has this description')
  await client.fill('Description', 'Beyond all')
  await client.click('Save')
  await client.see('Beyond all saved')
  // Exactly one request shows that the first save, with the taken description, was stopped before
  // it was sent.
  expect(client.sent('POST', 'tapi/performance_rating')).toHaveLength(1)
})

it('always has one base level, which can be moved but not removed', async () => {
  const client = await openClient('/performance_rating')
  const bases = () =>
    client.backend
      .rows('performance_rating')
      .filter(({ changeflag, entity_id }) => changeflag === 'Y' && entity_id === 1)
      .map(({ description }) => String(description))
  const [former] = bases()
  await client.see(former!)
  await client.click(`Inactivate ${former}`)
  await client.see(`${former} is the base level`)
  await client.click('Add level')
  await client.fill('Description', 'Middle')
  await client.fill('Rating', '2.5')
  await client.click('Base level')
  await client.click('Save')
  await client.see('Middle saved')
  // Comparing the whole list also proves that the former base level lost its "Y".
  expect(bases()).toEqual(['Middle'])
})
