import { logFailure } from '@/kit/requests/log'
import { $api } from '../requests/http'

/** Sends a push message to a device, in the background. Failures are only logged. */
export function sendPushNotification(deviceToken: string, title: string, body: string): void {
  $api
    .post('send_notification', { device_token: deviceToken, title, body })
    .catch((error) => logFailure('Error sending notification', error))
}
