import axios, { type InternalAxiosRequestConfig } from 'axios'
import { addresses } from '@/settings'
import { requestAddress } from './request-address'
import { session } from './session'
import { tellSessionEnd } from './session-end'

/**
 * The three ways to the back end. Screens give relative addresses: `$api` reaches the tenant API, `$papi` the
 * platform API, and `$http` the service that belongs to the page from which it is called.
 */
export const $api = configuredClient(addresses.tenantApi)
export const $papi = configuredClient(addresses.platformApi)
export const $http = axios.create()

$http.interceptors.request.use((config) => {
  config.url = requestAddress(location.pathname, config.url ?? '', addresses)
  session.store({ url: config.url })
  return withToken(config)
})

for (const client of [$api, $papi, $http]) tellSessionEnd(client)

function configuredClient(baseURL: string) {
  const client = axios.create({ baseURL, method: 'post', headers: { Accept: 'application/json' } })
  client.interceptors.request.use((config) => {
    const csrfToken = document.querySelector<HTMLMetaElement>('meta[name="csrf-token"]')?.content
    if (csrfToken) config.headers.set('X-CSRF-TOKEN', csrfToken)
    nameSender(config.data)
    return withToken(config)
  })
  return client
}

function withToken(config: InternalAxiosRequestConfig) {
  const token = session.text('TOKEN')
  if (token) config.headers.set('Authorization', `Bearer ${token}`)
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
