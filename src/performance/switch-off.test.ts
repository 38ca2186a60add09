/*
 * Lets a bulk switch-off fail halfway and then repeats it with the same set. The stubbed client
 * records the address of each request, and the set of ids carries the progress from the first call
 * to the second.
 */
import axios, { AxiosError } from 'axios'
import { expect, test } from 'vitest'
import { answerRequests } from '../../test/client'
import { switchOffAll } from './switch-off'

test('splits hundreds of ids into short addresses, and sends only the missing ones again', async () => {
  const addresses: string[] = []
  answerRequests(async (config) => {
    addresses.push(axios.getUri(config))
    if (addresses.length === 2) throw new AxiosError('', AxiosError.ERR_NETWORK, config)
    return { data: { data: [] }, status: 200, statusText: '', headers: {}, config }
  })
  const ids = new Set(Array.from({ length: 440 }, (_, place) => 1_000_000 + place))
  const end = () => switchOffAll(ids, 'end', (incentive_report_id) => ({ incentive_report_id }))
  await expect(end()).rejects.toThrow()
  // Only the first batch of 150 succeeded, so 440 - 150 = 290 ids stay. The retry sends them as
  // 150 and 140, which makes four requests in all.
  expect(ids.size).toBe(290)
  await end()
  expect(ids.size).toBe(0)
  expect(addresses).toHaveLength(4)
  expect(Math.max(...addresses.map(({ length }) => length))).toBeLessThan(8000)
})
