import { expect, it, vi } from 'vitest'
import { devicePosition, exactPosition } from './device-position'

it("gives up if the user does not answer the browser's question", async () => {
  vi.useFakeTimers()
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition: () => {} } })
  const exact = expect(exactPosition()).rejects.toThrow('Allow this page to use your location')
  const rough = expect(devicePosition()).resolves.toBeUndefined()
  await vi.advanceTimersByTimeAsync(30_000)
  await Promise.all([exact, rough])
  vi.useRealTimers()
  vi.unstubAllGlobals()
})
