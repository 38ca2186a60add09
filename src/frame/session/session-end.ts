import axios, { isAxiosError, type AxiosInstance } from 'axios'
import { shallowRef } from 'vue'
import { addresses } from '@/settings'
import { session } from './session'

/**
 * Continues the requests that wait for the user to sign in again. Null if none are waiting. The server has
 * not carried out what it rejected, so nothing is lost.
 */
export const resumeRequests = shallowRef<(() => void) | null>(null)

let signedIn = Promise.resolve()
/**
 * The users of renewed sessions, by their old tokens. Requests sent with these may still be rejected later.
 */
const ended = new Map<string, string>()

/** Asks for the password once, however many requests are waiting for it. */
function signInAgain() {
  if (!resumeRequests.value) {
    ended.set(bearer(), session.text('USER_ID'))
    signedIn = new Promise<void>((resolve) => (resumeRequests.value = resolve)).finally(
      () => (resumeRequests.value = null),
    )
  }
  return signedIn
}

/** If the server rejects the token, waits for the user to sign in again, and then repeats the request. */
export function repeatAfterSignIn(client: AxiosInstance) {
  client.interceptors.response.use(undefined, async (error: unknown) => {
    if (!isAxiosError(error) || error.response?.status !== 401 || !error.config) throw error
    const { config } = error
    // The analytics service has its own sessions.
    const isOurs = client.getUri(config).startsWith(addresses.bareOrigin)
    const sentAs = String(config.headers.get('Authorization'))
    const user = session.text('USER_ID')
    // During sign-in, there is already a token, but no user yet.
    const isPresent = sentAs === bearer()
    if (!isOurs || !user || !(isPresent || ended.get(sentAs) === user)) throw error

    if (isPresent) await signInAgain()
    // The session now belongs to another user, who must not save the entries of the previous one.
    if (session.text('USER_ID') !== user) throw error
    config.headers.set('Authorization', bearer())
    return axios.request(config)
  })
}

const bearer = () => `Bearer ${session.text('TOKEN')}`
