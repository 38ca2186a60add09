import { createBackend, type Backend } from './backend'
import type { Call } from './engine/call'
import { Records } from './engine/records'
import { Query } from './engine/request'
import { Store } from './engine/store'
import { toIds } from './engine/values'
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

/**
 * Returns the body with which the sample user of a role sends a record for approval. The levels up to their
 * own start as approved.
 */
export function approvalRequest(
  backend: Backend,
  transaction_type: string,
  transaction_type_id: number,
  role: string,
) {
  const { email } = sampleUsers.find((sample) => sample.role === role && sample.tenant === 'acme')!
  const sender = backend.row('users', { email }).id
  const levels = backend
    .rows('approval_list')
    .filter((level) => level.transaction_type === transaction_type && level.active !== false)
  const own = levels.findIndex(({ users_id }) => toIds(users_id).includes(sender))
  const isPassed = (place: number) =>
    place < own || (place === own && levels[place]!.condition_apply === 'OR')
  const approval_process = levels.flatMap((level, place) =>
    toIds(level.users_id).map((user_id) => {
      const isApproved = isPassed(place) || (place === own && user_id === sender)
      return {
        transaction_type,
        transaction_type_id,
        approval_setting_id: level.id,
        approval_condition: level.condition_apply,
        level: level.level,
        mr_transaction_type: level.mr_approval_type,
        user_id,
        approved_status: isApproved ? 'Approved' : 'Just Created',
        approved_by: isApproved ? sender : null,
        approved_seq: levels[place + 1]?.id ?? null,
        open_seq: place === 0 || isPassed(place - 1),
      }
    }),
  )
  return { approval_process }
}

/** Returns the body of a decision on a record. It names all approval rows that are still waiting. */
export function decisionOn(
  backend: Backend,
  transaction_type: string,
  transaction_type_id: number,
  approved_status: string,
) {
  const approval_process_bulk = backend
    .rows('approval_process')
    .filter(
      (row) =>
        row.transaction_type === transaction_type &&
        row.transaction_type_id === transaction_type_id &&
        row.approved_status === 'Just Created',
    )
    .map(({ id, user_id }) => ({ id, user_id, approved_status }))
  return { approval_process_bulk, transaction_type, transaction_type_id }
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
