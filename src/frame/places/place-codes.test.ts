import axios from 'axios'
import { afterEach, expect, test, vi } from 'vitest'
import { placeCoder } from './place-codes'

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('keeps the names of states and cities if the list service does not respond', async () => {
  vi.useFakeTimers()
  vi.spyOn(axios, 'get').mockImplementation(
    (_, config) =>
      new Promise((_, reject) => {
        if (config?.timeout) setTimeout(() => reject(new Error('timeout')), config.timeout)
      }),
  )
  const found = vi.fn()
  void placeCoder()('India', 'Goa', 'Panaji').then(found)
  await vi.runAllTimersAsync()
  expect(found).toHaveBeenCalledWith(['IN', 'Goa', 'Panaji'])
})
