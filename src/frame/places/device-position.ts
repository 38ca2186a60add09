import { global_push_toast } from '@/kit/messages/toast'

export interface Position {
  latitude: number
  longitude: number
}

/** Asks the browser for the position. Rejects with the reason if it fails, or if the user does not answer. */
const ask = (timeout: number) =>
  new Promise<Position>((resolve, reject) => {
    // The browser's own timeout only starts once the user has agreed.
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
      { enableHighAccuracy: true, timeout },
    )
  })

/** Returns the position of this device as exactly as possible, or rejects with the reason. */
export const exactPosition = () => ask(20_000)

/** Like `exactPosition`, but shows a message and returns undefined if the position is not available. */
export const devicePosition = () =>
  exactPosition().catch(() => {
    global_push_toast('error', 'The location of this device is not available')
    return undefined
  })
