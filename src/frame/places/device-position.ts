import { global_push_toast } from '@/kit/messages/toast'

export interface Position {
  latitude: number
  longitude: number
}

/** Asks the device for so many milliseconds; fails with its own words, or when nobody answers the browser's question. */
const ask = (timeout: number, enableHighAccuracy = false) =>
  new Promise<Position>((resolve, reject) => {
    // The browser's own time begins once it may look.
    const unanswered = setTimeout(
      () => reject(new Error('Allow this page to use your location')),
      timeout + 10_000,
    )
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => {
        clearTimeout(unanswered)
        resolve(coords)
      },
      ({ message }) => {
        clearTimeout(unanswered)
        reject(new Error(message))
      },
      { enableHighAccuracy, timeout },
    )
  })

/** Where this device is, as exactly as it can say; fails with the reason. */
export const exactPosition = () => ask(20_000, true)

/** Where this device is; nothing when it does not know or may not say. */
export const devicePosition = () =>
  ask(10_000).catch(() => {
    global_push_toast('error', 'The location of this device is not available')
    return undefined
  })
