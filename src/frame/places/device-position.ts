import { global_push_toast } from '@/kit/messages/toast'

export interface Position {
  latitude: number
  longitude: number
}

/** Where this device is, as exactly as it can say; fails with the device's own words. */
export const exactPosition = () =>
  new Promise<Position>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve(coords),
      ({ message }) => reject(new Error(message)),
      { enableHighAccuracy: true, timeout: 20_000 },
    ),
  )

/** Where this device is; nothing when it does not know or may not say, or when nobody answers the browser's question. */
export const devicePosition = () =>
  new Promise<Position | undefined>((resolve) => {
    function giveUp() {
      clearTimeout(unanswered)
      global_push_toast('error', 'This device does not tell its position')
      resolve(undefined)
    }
    // The browser's own time begins once it may look.
    const unanswered = setTimeout(giveUp, 20_000)
    const found = ({ coords }: GeolocationPosition) => {
      clearTimeout(unanswered)
      resolve(coords)
    }
    navigator.geolocation.getCurrentPosition(found, giveUp, { timeout: 10_000 })
  })
