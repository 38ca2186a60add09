import axios, { isAxiosError, type AxiosInstance } from 'axios'
import { shallowRef } from 'vue'
import { addresses } from '@/settings'
import { session } from './session'

/**
 * Has the requests go on that wait for the user's password; null while the session holds. Nothing else is lost when a
 * session ends: what was refused was not done, and is asked for again with the new token.
 */
export const goOn = shallowRef<(() => void) | null>(null)

let signedIn = Promise.resolve()

/** One question for the password, however many requests wait for it. */
function signInAgain() {
  if (!goOn.value) {
    signedIn = new Promise<void>((resolve) => (goOn.value = resolve)).finally(() => (goOn.value = null))
  }
  return signedIn
}

/** Has the client wait for the password when the back end no longer knows the user. */
export function outlastSession(client: AxiosInstance) {
  client.interceptors.response.use(undefined, async (error: unknown) => {
    if (!isAxiosError(error) || error.response?.status !== 401 || !error.config) throw error
    const { config } = error
    // The analytics service has sessions of its own.
    const isOurs = client.getUri(config).startsWith(addresses.bareOrigin)
    // While somebody signs in there is a token, but no user yet.
    const isSignedIn = session.text('USER_ID') && config.headers.get('Authorization') === bearer()
    if (!isOurs || !isSignedIn) throw error

    await signInAgain()
    config.headers.set('Authorization', bearer())
    return axios.request(config)
  })
}

const bearer = () => `Bearer ${session.text('TOKEN')}`
