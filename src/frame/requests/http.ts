import axios, { type CreateAxiosDefaults, type InternalAxiosRequestConfig } from 'axios'
import { RejectedError } from '@/kit/requests/save-failure'
import { addresses } from '@/settings'
import { withPlainDays } from './plain-days'
import { requestAddress } from './request-address'
import { session } from '../session/session'
import { repeatAfterSignIn } from '../session/session-end'

/** Sends requests to the tenant API. */
export const $api = configuredClient(addresses.tenantApi)
/** Sends requests to the platform API. */
export const $papi = configuredClient(addresses.platformApi)
/** Sends requests to the API that belongs to the open page. */
export const $http = defaultClient(() => location.pathname)

/**
 * Works like `$http` on most tenant pages, whatever page is open. For lists and forms that several pages
 * share, and for screens that continue to save after the user has left.
 */
export const $tenant = defaultClient(() => '/')

/**
 * Returns an `$http` for the open page, which keeps its service after the user has left. Screens whose pages
 * use another service create it during setup.
 */
export const pageClient = (page = location.pathname) => defaultClient(() => page)

function defaultClient(page: () => string) {
  const client = createClient()
  client.interceptors.request.use((config) => {
    config.url = requestAddress(page(), config.url ?? '', addresses)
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

/** Options for a request whose response must keep its days in the form that the server sends. */
export const asReceived = { transformResponse: axios.defaults.transformResponse }

/**
 * Responses that are not JSON count as failures, whatever their status: they come from something in front of
 * the server, such as a proxy.
 */
function createClient(options?: CreateAxiosDefaults) {
  const client = axios.create({
    responseType: 'json',
    transitional: { silentJSONParsing: false, clarifyTimeoutError: true },
    transformResponse: [axios.defaults.transformResponse ?? [], withPlainDays].flat(),
    ...options,
  })
  client.interceptors.request.use((config) => {
    config.timeout ||= patience(config.data)
    return config
  })
  repeatAfterSignIn(client)
  client.interceptors.response.use((response) => {
    const { config, data } = response
    if (config.method !== 'get' && !config.savesNothing && isRejection(data))
      throw new RejectedError(data.message)
    return response
  })
  return client
}

/**
 * Whether a successful response says that the server rejected the request. Some calls send `status` 0 with
 * what they have saved.
 */
const isRejection = (data: unknown): data is { message?: unknown } =>
  isRecord(data) && String(data.status) === '0' && !data.id && !hasContent(data.data)

const hasContent = (value: unknown) =>
  value instanceof Object ? Object.keys(value).length > 0 : Boolean(value)

const MINUTE = 60_000
const LONG_BODY = 20_000

/** Returns the timeout in milliseconds. Files and long lists get more time. Calls can set their own. */
const patience = (body: unknown) =>
  body instanceof FormData || JSON.stringify(body ?? null).length > LONG_BODY ? 10 * MINUTE : MINUTE

/** Adds the session's token, unless the request already has an `Authorization` header. */
function withToken(config: InternalAxiosRequestConfig) {
  const token = session.text('TOKEN')
  if (token && !config.headers.has('Authorization')) config.headers.set('Authorization', `Bearer ${token}`)
  return config
}

/** Adds the signed-in user as `from_user`, unless the screen has set one. */
function nameSender(body: unknown) {
  const userId = session.number('USER_ID')
  if (userId === null || !isRecord(body) || body.from_user) return
  body.from_user = userId
}

const isRecord = (body: unknown): body is Record<string, unknown> =>
  typeof body === 'object' && body !== null && !Array.isArray(body) && !(body instanceof FormData)
