/*
 * Tests that only the newest of several overlapping requests delivers its result. Promises that
 * the test settles by hand fix the order in which answers arrive, so no timers are needed.
 */
import { expect, test } from 'vitest'
import { latestOnly } from './latest-only'

function question() {
  let resolve!: (answer: string) => void
  let reject!: (error: Error) => void
  // The executor runs at once, so both functions are assigned before `question` returns.
  const promise = new Promise<string>((...answers) => ([resolve, reject] = answers))
  return { promise, resolve, reject }
}

test('ignores a response or an error if there has been a newer request', async () => {
  const latest = latestOnly()
  const [slow, failing, newest] = [question(), question(), question()]
  const asked = [latest(slow.promise), latest(failing.promise), latest(newest.promise)]

  slow.resolve('old')
  failing.reject(new Error('late'))
  expect(await Promise.all(asked.slice(0, 2))).toEqual([undefined, undefined])
  // Outdated requests must not end the waiting, since the third is still open.
  expect(latest.waiting).toBe(true)

  newest.resolve('new')
  expect(await asked[2]).toBe('new')
  expect(latest.waiting).toBe(false)
})

test('passes on the error of the newest request, and ignores a request that was dropped', async () => {
  const latest = latestOnly()
  await expect(latest(Promise.reject(new Error('down')))).rejects.toThrow('down')
  expect(latest.waiting).toBe(false)

  const asked = latest(Promise.resolve('too late'))
  // Runs before the resolved promise can continue, so its answer already counts as outdated.
  latest.drop()
  expect(await asked).toBeUndefined()
})
