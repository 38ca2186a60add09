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

/** Sends requests to a back end as a browser would, without a network between. */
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

/** The calls of a sample user who has just signed in. */
export async function signIn(role: string, tenant = 'acme', backend = createBackend()) {
  const user = sampleUsers.find((sample) => sample.role === role && sample.tenant === tenant)
  const answer = await caller(backend)('POST', '/api/sessions/login', { ...user, prefix: `cmp_${tenant}` })
  return caller(backend, String(answer.body.token))
}

/** What a sample user asks of the tables themselves, whichever addresses they have. */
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
    strangers: new Set(),
  }
}

/** Milliseconds of the quickest of some runs, as the others also measure what else the machine has to do. */
export async function quickest(run: () => unknown) {
  const times: number[] = []
  while (times.length < 5) {
    const start = performance.now()
    await run()
    times.push(performance.now() - start)
  }
  return Math.min(...times)
}

/** Ten times as many rows take some ten times as long; what looks at all rows for each of them takes a hundred times. */
export const TEN_TIMES_AS_MANY = 40
