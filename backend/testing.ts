import { createBackend, type Backend } from './backend'
import type { Call } from './engine/call'
import { Records } from './engine/records'
import { Query } from './engine/request'
import { Store } from './engine/store'
import { sampleUsers } from './seed'
import { seedStore } from './seed/store'
import { readUser } from './session/sessions'
import { schema } from './tables'

export interface Answer {
  status: number
  body: Record<string, unknown> & { data: never }
}

/** Returns a function that sends requests to a back end as a browser would, but without a network. */
export function caller(backend: Backend, token?: string) {
  return async (method: string, url: string, body?: unknown): Promise<Answer> => {
    const response = await backend.handle({
      method,
      url,
      headers: { 'content-type': 'application/json', ...(token ? { authorization: `Bearer ${token}` } : {}) },
      body: body === undefined ? undefined : JSON.stringify(body),
    })
    return { status: response.status, body: JSON.parse(String(response.body)) as Answer['body'] }
  }
}

/** Signs in as a sample user and returns a function that sends their requests. */
export async function signIn(role: string, tenant = 'acme', backend = createBackend()) {
  const user = sampleUsers.find((sample) => sample.role === role && sample.tenant === tenant)
  const answer = await caller(backend)('POST', '/api/sessions/login', { ...user, prefix: `cmp_${tenant}` })
  return caller(backend, String(answer.body.token))
}

/** Returns a call of a sample user, for tests that need no address. */
export function callOf(role: string): Call {
  const now = new Date()
  const store = new Store()
  store.takeOver(seedStore(now))
  const rows = new Records(store, schema, 'acme', now)
  const email = sampleUsers.find((sample) => sample.role === role && sample.tenant === 'acme')?.email
  const session = { id: 1, user_id: rows.where('users', { email })[0]?.id }
  const user = readUser(rows, session)
  const records = new Records(store, schema, 'acme', now, user.id, user.entities[0])
  return {
    method: 'GET',
    service: 'tapi',
    path: {},
    query: new Query(''),
    body: {},
    files: [],
    user,
    session,
    records,
    now,
    withProposals: true,
    unknownFields: new Set(),
  }
}
