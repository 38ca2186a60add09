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
/** Whose ended sessions have been renewed here. What was still under way with their tokens is refused later. */
const ended = new Map<string, string>()

/** One question for the password, however many requests wait for it. */
function signInAgain() {
  if (!goOn.value) {
    ended.set(bearer(), session.text('USER_ID'))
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
    const sentAs = String(config.headers.get('Authorization'))
    const user = session.text('USER_ID')
    // While somebody signs in there is a token, but no user yet.
    const isPresent = sentAs === bearer()
    if (!isOurs || !user || !(isPresent || ended.get(sentAs) === user)) throw error

    if (isPresent) await signInAgain()
    config.headers.set('Authorization', bearer())
    return axios.request(config)
  })
}

const bearer = () => `Bearer ${session.text('TOKEN')}`
