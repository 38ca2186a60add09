import { global_push_toast } from '@/kit/messages/toast'

/** Where this device is; nothing when it does not know or may not say. */
export const devicePosition = () =>
  new Promise<{ latitude: number; longitude: number } | undefined>((resolve) =>
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve(coords),
      () => {
        global_push_toast('error', 'This device does not tell its position')
        resolve(undefined)
      },
      { timeout: 10_000 },
    ),
  )
