/*
 * Checks with fake timers that an action stops waiting for the address after ten seconds, although
 * the address is still being read.
 */
import { expect, test, vi } from 'vitest'
import { useOwnAddress } from './use-place'

test('waits at most ten seconds for a device that never reports its position', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition: () => {} } })
  const { settled, reading } = useOwnAddress()
  const goOn = vi.fn()
  // Not awaited, because the promise settles only once the timers below are advanced.
  void settled().then(goOn)
  await vi.advanceTimersByTimeAsync(9_000)
  expect(goOn).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1_000)
  expect(goOn).toHaveBeenCalled()
  expect(reading.value).toBe(true)
  vi.useRealTimers()
  vi.unstubAllGlobals()
})
