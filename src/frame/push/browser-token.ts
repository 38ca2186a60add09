import { initializeApp } from '@firebase/app'
import { getMessaging, getToken } from '@firebase/messaging'
import { pushSettings } from '@/settings'

const messaging = getMessaging(initializeApp(pushSettings))

/** The name under which the push service knows this browser. Loads the service's library, so import it late. */
export const browserToken = () => getToken(messaging, { vapidKey: pushSettings.publicKey })
