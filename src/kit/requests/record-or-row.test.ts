/*
 * Checks when a row of the list may replace a record: after a 404 or an empty answer, but not
 * after a failure that leaves open whether the record exists.
 */
import { AxiosError, type AxiosResponse } from 'axios'
import { expect, test } from 'vitest'
import { recordOrRow } from './record-or-row'

const refusal = new AxiosError('404', '', undefined, null, { status: 404 } as AxiosResponse)
const rows = async () => [{ id: 7, name: 'Goa' }]

test('uses the row of a list if the record itself is not available', async () => {
  expect(await recordOrRow('7', () => Promise.reject(refusal), rows)).toEqual({ id: 7, name: 'Goa' })
  expect(await recordOrRow(7, async () => null, rows)).toEqual({ id: 7, name: 'Goa' })
  // No row has id 8, so the first error comes back as the same object.
  await expect(recordOrRow(8, () => Promise.reject(refusal), rows)).rejects.toBe(refusal)
})

test.each([
  ['a network error', new AxiosError('lost', AxiosError.ERR_NETWORK)],
  ['a server error', new AxiosError('500', '', undefined, null, { status: 500 } as AxiosResponse)],
])('does not use the list after %s', async (_, failure) => {
  // The list does contain row 7, so falling back to it would resolve and fail this test.
  await expect(recordOrRow(7, () => Promise.reject(failure), rows)).rejects.toBe(failure)
})
