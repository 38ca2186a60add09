/*
 * Checks how ids are spread over requests and how the responses become one list. `ask` returns the
 * number of ids it was given, so each result shows the sizes of the batches that succeeded. No
 * request is sent.
 */
import { AxiosError, type AxiosResponse } from 'axios'
import { expect, test, vi } from 'vitest'
import { readInBatches, joinedById } from './read-in-batches'

const people = (count: number) => Array.from({ length: count }, (_, place) => place)

test('sends up to 300 ids in one request, and fails as a whole if one of several requests fails', async () => {
  const ask = vi.fn(async (ids: readonly number[]) => ids.length)
  expect(await readInBatches(people(300), ask)).toEqual([300])
  ask.mockClear()
  const counts = await readInBatches(people(701), ask)
  expect(counts.reduce((sum, count) => sum + count)).toBe(701)
  expect(Math.max(...counts)).toBeLessThanOrEqual(300)

  // Only one batch fails, but a plain error is no 404, so the other counts are dropped too.
  ask.mockRejectedValueOnce(new Error('down'))
  await expect(readInBatches(people(701), ask)).rejects.toThrow('down')
})

test('leaves out batches without records if the server answers 404 for them, but not if it does so for all', async () => {
  const missing = new AxiosError('missing', '', undefined, null, { status: 404 } as AxiosResponse)
  const ask = vi.fn(async (ids: readonly number[]) => ids.length).mockRejectedValueOnce(missing)
  // The 301 ids go out as 150, 150 and 1. The first batch gets the 404, which leaves two counts.
  expect(await readInBatches(people(301), ask)).toEqual([150, 1])
  ask.mockRejectedValue(missing)
  await expect(readInBatches(people(301), ask)).rejects.toBe(missing)
})

// The ids '9' and 9 share a key, and the later row wins. Sorting is numeric, as text would put 10
// first.
test.each([
  ['a single one stays as it is', [[{ id: 2 }, { id: 1 }, { id: 2 }]], [2, 1, 2]],
  [
    'records in several of them appear once, sorted by id',
    [
      [{ id: 10 }, { id: '9' }],
      [{ id: 9 }, { id: 2 }],
    ],
    [2, 9, 10],
  ],
  ['rows without an id are all kept', [[{ id: null }], [{ id: null }]], [null, null]],
])('joins responses: %s', (_, answers: { id: unknown }[][], ids) => {
  expect(joinedById(answers).map(({ id }) => id)).toEqual(ids)
})
