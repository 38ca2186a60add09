/*
 * Checks that approval counts as needed until the levels prove otherwise, even when the request
 * fails.
 */
import { expect, test } from 'vitest'
import { answerRequests } from '../../../../test/client'
import { is_Authorization_need } from './need'

test.each<[levels: string, data: object[] | null, isNeeded: boolean]>([
  ['an approver', [{ user_ids: [] }, { user_ids: [3] }], true],
  ['an approver who has gone', [{ user_ids: [3], effective_to: '2026-01-01' }], false],
  ['no approver', [{ user_ids: [] }], false],
  ['no usable response', null, true],
])('finds out whether levels with %s require approval', async (_, data, isNeeded) => {
  // The flag starts as true, so waiting for its value alone would pass before any response in the
  // cases that expect true.
  let answered = false
  answerRequests(async (config) => {
    answered = true
    if (!data) throw new Error('Out of order')
    return { data: { data }, status: 200, statusText: '', headers: {}, config }
  })
  const flag = is_Authorization_need('ItemMaster')
  expect(flag.value).toBe(true)
  await expect.poll(() => answered && flag.value).toBe(isNeeded)
})
