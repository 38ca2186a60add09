import axios, { type CreateAxiosDefaults, type InternalAxiosRequestConfig } from 'axios'
import { addresses } from '@/settings'
import { requestAddress } from './request-address'
import { session } from '../session/session'
import { outlastSession } from '../session/session-end'

/**
 * The ways to the back end. Screens give relative addresses: `$api` reaches the tenant API, `$papi` the platform API,
 * and `$http` the service that belongs to the page that is open when the request is made.
 */
export const $api = configuredClient(addresses.tenantApi)
export const $papi = configuredClient(addresses.platformApi)
export const $http = defaultClient(() => location.pathname)

/**
 * `$http` as it works on most pages of a tenant, from whatever page: for lists and forms that several pages show, and
 * for screens that write on after they were left.
 */
export const $tenant = defaultClient(() => '/')

/**
 * `$http` as it works on the page now open, also once that was left. Screens whose page has a service of its own take
 * it when they are set up.
 */
export const pageClient = (page = location.pathname) => defaultClient(() => page)

function defaultClient(page: () => string) {
  const client = createClient()
  client.interceptors.request.use((config) => {
    config.url = requestAddress(page(), config.url ?? '', addresses)
    session.store({ url: config.url })
    return withToken(config)
  })
  return client
}

function configuredClient(baseURL: string) {
  const client = createClient({ baseURL, method: 'post', headers: { Accept: 'application/json' } })
  client.interceptors.request.use((config) => {
    const csrfToken = document.querySelector<HTMLMetaElement>('meta[name="csrf-token"]')?.content
    if (csrfToken) config.headers.set('X-CSRF-TOKEN', csrfToken)
    nameSender(config.data)
    return withToken(config)
  })
  return client
}

/** A page in place of JSON is a failure, whatever its status says: it comes from something before the back end. */
function createClient(options?: CreateAxiosDefaults) {
  const client = axios.create({
    responseType: 'json',
    transitional: { silentJSONParsing: false, clarifyTimeoutError: true },
    ...options,
  })
  client.interceptors.request.use((config) => {
    config.timeout ||= patience(config.data)
    return config
  })
  outlastSession(client)
  return client
}

const MINUTE = 60_000
const LONG_BODY = 20_000

/** After how many milliseconds a request hangs; files and long lists take their time. Calls may name their own. */
const patience = (body: unknown) =>
  body instanceof FormData || JSON.stringify(body ?? null).length > LONG_BODY ? 10 * MINUTE : MINUTE

/** Sends the token of the session, unless the call says itself who asks. */
function withToken(config: InternalAxiosRequestConfig) {
  const token = session.text('TOKEN')
  if (token && !config.headers.has('Authorization')) config.headers.set('Authorization', `Bearer ${token}`)
  return config
}

/** Names the signed-in user as the sender, unless the screen has named one. */
function nameSender(body: unknown) {
  const userId = session.number('USER_ID')
  if (userId === null || !isRecord(body) || body.from_user) return
  body.from_user = userId
}

const isRecord = (body: unknown): body is Record<string, unknown> =>
  typeof body === 'object' && body !== null && !Array.isArray(body) && !(body instanceof FormData)
