/*
 * Runs sendAll against fake senders that succeed, refuse or time out. The first test follows one
 * batch through parallel sending, progress reports and sorting into done and failed, then feeds
 * the failed items into a second call. The second covers how timeouts use up the parallel workers.
 */
import { AxiosError } from 'axios'
import { expect, test, vi } from 'vitest'
import { sendAll } from './send-all'

test('runs a few requests at a time, and retries only those that failed', async () => {
  let running = 0
  let most = 0
  const refused = new Set([2, 5])
  const send = vi.fn(async (row: number) => {
    most = Math.max(most, ++running)
    // Later rows wait less (row 1 takes 9 ms, row 3 takes 7 ms), so answers arrive out of order,
    // while the results must still follow the items.
    await new Promise((resolve) => setTimeout(resolve, 10 - row))
    running--
    if (refused.has(row)) throw new Error(`no ${row}`)
    return row * 10
  })
  const progress = vi.fn()

  const first = await sendAll([1, 2, 3, 4, 5, 6], send, { atOnce: 3, progress })
  expect(most).toBe(3)
  expect(progress.mock.calls.map(([ended]) => ended)).toEqual([1, 2, 3, 4, 5, 6])
  expect(first.done.map(({ item, answer }) => [item, answer])).toEqual([
    [1, 10],
    [3, 30],
    [4, 40],
    [6, 60],
  ])
  expect(first.failed.map(({ item, error }) => [item, String(error)])).toEqual([
    [2, 'Error: no 2'],
    [5, 'Error: no 5'],
  ])

  refused.clear()
  send.mockClear()
  const second = await sendAll(
    first.failed.map(({ item }) => item),
    send,
  )
  expect(send).toHaveBeenCalledTimes(2)
  expect(second.failed).toEqual([])
})

test('continues after a timeout, but stops when the server no longer responds', async () => {
  const late = new AxiosError('', AxiosError.ETIMEDOUT)
  const hanging = (...rows: number[]) =>
    vi.fn((row: number) => (rows.includes(row) ? Promise.reject(late) : Promise.resolve(row)))

  const slow = await sendAll([1, 2, 3, 4, 5], hanging(2), { atOnce: 2 })
  expect(slow.failed).toEqual([{ item: 2, error: late }])

  const silent = hanging(2, 3, 4, 5)
  const { done, failed } = await sendAll([1, 2, 3, 4, 5], silent, { atOnce: 2 })
  // Row 2 ends one worker and row 3 the other, so rows 4 and 5 are never sent and take over the
  // last timeout as their error.
  expect(silent).toHaveBeenCalledTimes(3)
  expect(done.map(({ item }) => item)).toEqual([1])
  expect(failed).toEqual([2, 3, 4, 5].map((item) => ({ item, error: late })))
})
