import { isAxiosError, type AxiosInstance } from 'axios'
import { global_push_toast, toasts } from '@/kit/messages/toast'
import { addresses } from '@/settings'
import { session } from './session'

const ENDED = 'Your session has ended. Please sign in again.'

/**
 * Says so when the back end no longer knows the user: to the screens it is a failure like any other, and their
 * lists would just stay empty.
 */
export function tellSessionEnd(client: AxiosInstance) {
  client.interceptors.response.use(undefined, (error: unknown) => {
    const refused = isAxiosError(error) && error.response?.status === 401
    // The analytics service has sessions of its own.
    const ours = refused && client.getUri(error.config).startsWith(addresses.bareOrigin)
    // While somebody signs in there is a token, but no user yet.
    if (ours && session.text('USER_ID') && !toasts.some(({ message }) => message === ENDED)) {
      global_push_toast('error', ENDED, { name: 'Sign in', run: signInAgain })
    }
    throw error
  })
}

function signInAgain() {
  session.empty()
  location.assign('/login')
}
