import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { pushSettings } from '@/settings'
import { $tenant } from '../requests/http'
import { session } from '../session/session'
import { shellPush, type ShellPush } from './phone-shell'

// Registers this device for push messages after signing in or switching to another account. Errors are only
// logged, because the client also works without push messages.

export const registerDevice = (onPhone: boolean) => (onPhone ? appRequestPermission() : requestPermission())

/** Registers this browser, if the user agrees. */
export async function requestPermission(): Promise<void> {
  if (!pushSettings.projectId || !('Notification' in window)) return
  try {
    if ((await Notification.requestPermission()) !== 'granted') return console.info('No Permission!')
    const { browserToken } = await import('./browser-token')
    const token = await browserToken()
    if (token) await store_token(token)
  } catch (error) {
    logFailure('Push registration', error)
  }
}

/** Registers this phone through the push plug-in of the phone app. */
export async function appRequestPermission(): Promise<void> {
  const push = shellPush()
  if (!push) return
  try {
    let { receive } = await push.checkPermissions()
    if (receive === 'prompt') ({ receive } = await push.requestPermissions())
    if (receive !== 'granted') throw new Error('User denied permissions!')
    await listen(push)
    await push.register()
    console.info('Delivered notifications', await push.getDeliveredNotifications())
  } catch (error) {
    logFailure('Push registration', error)
  }
}

let listening: ShellPush | undefined

/** Adds the listeners only once, because the plug-in keeps them after the user has signed out. */
async function listen(push: ShellPush) {
  if (listening === push) return
  listening = push
  await push.addListener('registration', ({ value }) => void store_token(value))
  await push.addListener('registrationError', ({ error }) => logFailure('Push registration', error))
  await push.addListener('pushNotificationReceived', (event) => console.info('Push message', event))
  await push.addListener('pushNotificationActionPerformed', ({ actionId, inputValue }) =>
    console.info('Push message opened', actionId, inputValue),
  )
}

interface DeviceRow {
  id: number
  device_token: string
}

/** Registers the device for the signed-in user. If it is already known, its entry is refreshed. */
export async function store_token(deviceToken: string): Promise<void> {
  const userId = session.number('USER_ID')
  if (userId === null) return
  try {
    const devices = await rowsOrNone<DeviceRow>($tenant.get(path`/get_users_device/${userId}`))
    const known = devices.find((device) => device.device_token === deviceToken)
    if (known) {
      await $tenant.put(path`/update_users_device/${known.id}`)
      return
    }
    await $tenant.post('/notification_token', {
      notification_token: {
        user_id: userId,
        name: session.text('USER_NAME'),
        email: session.text('USER_EMAIL'),
        device_token: deviceToken,
        device_flag: true,
        entity_id: session.number('ENTITY_ID'),
        active: true,
      },
    })
  } catch (error) {
    logFailure('Push registration', error)
  }
}
