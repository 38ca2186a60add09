import { logFailure } from '@/kit/requests/log'
import { $api } from '../requests/http'

/** Sends a push message to one device. Nobody waits for it, and a failure is only logged. */
export function sendPushNotification(deviceToken: string, title: string, body: string): void {
  $api
    .post('send_notification', { device_token: deviceToken, title, body })
    .catch((error) => logFailure('Error sending notification', error))
}
