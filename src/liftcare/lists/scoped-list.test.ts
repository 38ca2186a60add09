/*
 * Checks that `askInPages` gathers a whole list from a paged service, whatever page size the
 * service allows and whether or not it reports a total.
 */
import { expect, test } from 'vitest'
import { askInPages } from './scoped-list'

/** Simulates a server that sends a list of numbers in pages with a maximum size. */
const service = (length: number, most: number, saysTotal: boolean) => async (page: number, size: number) => {
  const all = Array.from({ length }, (_, place) => place)
  // The service's limit wins over a larger request: with 120 records and a limit of 50, page 3
  // holds the last 20.
  const step = Math.min(size, most)
  return { data: all.slice((page - 1) * step, page * step), total_count: saysTotal ? length : undefined }
}

test.each([
  ['a short list', 3, Infinity, true],
  ['a list with several pages', 2500, Infinity, true],
  ['a list without a total that ends with a full page', 2000, Infinity, false],
  ['a list whose server sends smaller pages than requested', 120, 50, true],
  ['an empty list', 0, Infinity, true],
])('loads all records of %s', async (_, length, most, saysTotal) => {
  const answer = await askInPages({ page: 1, size: 10, whole: true }, service(length, most, saysTotal))
  // Counting distinct records keeps a page that was loaded twice from making up for a missing one.
  expect(new Set(answer.data.data).size).toBe(length)
})

test('takes null for an empty page', async () => {
  const answer = await askInPages({ page: 1, size: 10, whole: false }, async () => ({ data: null }))
  expect(answer.data.data).toEqual([])
})
