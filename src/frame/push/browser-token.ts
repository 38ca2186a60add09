import { initializeApp } from '@firebase/app'
import { getMessaging, getToken } from '@firebase/messaging'
import { pushSettings } from '@/settings'

const messaging = getMessaging(initializeApp(pushSettings))

/**
 * Returns the token by which the push service knows this browser. Import this file only when it is needed,
 * because it loads the library of the service.
 */
export const browserToken = () => getToken(messaging, { vapidKey: pushSettings.publicKey })
