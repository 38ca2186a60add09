import { AxiosError, type AxiosResponse } from 'axios'
import { expect, test } from 'vitest'
import { recordOrRow } from './record-or-row'

const refusal = new AxiosError('404', '', undefined, null, { status: 404 } as AxiosResponse)
const rows = async () => [{ id: 7, name: 'Goa' }]

test('a row of the list serves where there is no record by itself', async () => {
  expect(await recordOrRow('7', () => Promise.reject(refusal), rows)).toEqual({ id: 7, name: 'Goa' })
  expect(await recordOrRow(7, async () => null, rows)).toEqual({ id: 7, name: 'Goa' })
  await expect(recordOrRow(8, () => Promise.reject(refusal), rows)).rejects.toBe(refusal)
})

test.each([
  ['a line that is down', new AxiosError('lost', AxiosError.ERR_NETWORK)],
  ['a service out of order', new AxiosError('500', '', undefined, null, { status: 500 } as AxiosResponse)],
])('%s says nothing of the record', async (_, failure) => {
  await expect(recordOrRow(7, () => Promise.reject(failure), rows)).rejects.toBe(failure)
})
