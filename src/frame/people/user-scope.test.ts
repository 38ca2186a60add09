/*
 * Checks that a known scope is returned at once while a new one loads in the background, and that
 * a failed renewal leaves it usable.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'
import { readRecentScope, useUserScope } from './user-scope'

const SCOPE = 'tapi/get_logged_user_branch_dtls/1'

test('uses branches and routes that are already known, and renews them for the next request', async () => {
  const client = await openClient('/profile')
  const first = await useUserScope()()
  client.fail('GET', SCOPE)
  expect(await useUserScope()()).toBe(first)
  const read = useUserScope()
  expect(await read()).toBe(first)
  await expect.poll(read).not.toBe(first)
  // The three requests are the first load, the failed renewal and the successful one. Polling
  // `read` adds none, because it keeps its promise.
  expect(client.sent('GET', SCOPE)).toHaveLength(3)

  const latest = await read()
  expect(await readRecentScope()).toBe(latest)
  await expect.poll(readRecentScope).not.toBe(latest)
})
