/*
 * Tests the matching of items whose response was lost with records that a later search finds.
 * `expect` passes each failure on unchanged, and `find` reports which of the sent items turned up.
 */
import { AxiosError, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios'
import { expect, test } from 'vitest'
import { lostResponses } from './lost-responses'

const response = { status: 422 } as AxiosResponse
const refusal = new AxiosError('Taken', undefined, {} as InternalAxiosRequestConfig, undefined, response)
/**
 * Has no response, so it leaves open whether the record was saved.
 */
const silence = new AxiosError('Network Error')

const isSame = (found: string, sent: string) => found === sent
/**
 * A tuple of the two arguments of `find`, ready to be spread.
 */
const listing = (...records: string[]) => [async () => records, isSame] as const

test('finds records that were saved without a response, and matches each of them only once', async () => {
  const lost = lostResponses<number, string>()
  await expect(lost.expect(1, 'Goa', Promise.reject(silence))).rejects.toBe(silence)
  await expect(lost.expect(2, 'Goa', Promise.reject(silence))).rejects.toBe(silence)
  await expect(lost.expect(3, 'Pune', Promise.reject(refusal))).rejects.toBe(refusal)

  // If the search fails, it is repeated before the next attempt.
  await expect(lost.find(() => Promise.reject(silence), isSame)).rejects.toBe(silence)
  // Two items sent "Goa", but one record can only belong to one of them. "Pune" is not reported,
  // because item 3 was refused.
  expect(await lost.find(...listing('Pune', 'Goa'))).toEqual([{ item: 1, sent: 'Goa', found: 'Goa' }])
  expect(await lost.find(...listing('Goa'))).toEqual([])
})
