import { AxiosError, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios'
import { expect, test } from 'vitest'
import { lostResponses } from './lost-responses'

const response = { status: 422 } as AxiosResponse
const refusal = new AxiosError('Taken', undefined, {} as InternalAxiosRequestConfig, undefined, response)
const silence = new AxiosError('Network Error')

const isSame = (found: string, sent: string) => found === sent
const listing = (...records: string[]) => [async () => records, isSame] as const

test('looks for new records that were not refused, each with a record of its own', async () => {
  const lost = lostResponses<number, string>()
  await expect(lost.expect(1, 'Goa', Promise.reject(silence))).rejects.toBe(silence)
  await expect(lost.expect(2, 'Goa', Promise.reject(silence))).rejects.toBe(silence)
  await expect(lost.expect(3, 'Pune', Promise.reject(refusal))).rejects.toBe(refusal)

  // Whoever cannot be asked now is asked before the next try.
  await expect(lost.find(() => Promise.reject(silence), isSame)).rejects.toBe(silence)
  expect(await lost.find(...listing('Pune', 'Goa'))).toEqual([{ item: 1, sent: 'Goa', found: 'Goa' }])
  expect(await lost.find(...listing('Goa'))).toEqual([])
})
