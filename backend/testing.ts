import { createBackend, type Backend } from './backend'
import type { Call } from './engine/call'
import { toMoment } from './engine/dates'
import { Records } from './engine/records'
import { Query } from './engine/request'
import { Store } from './engine/store'
import { sampleUsers } from './seed'
import { approvalRows } from './seed/approvals'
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
  return { approval_process: approvalRows(levels, transaction_type_id, sender, new Date()) }
}

/** Returns the body of a decision on a record. It names all waiting approval rows that the decision changes. */
export function decisionOn(
  backend: Backend,
  transaction_type: string,
  transaction_type_id: number,
  approved_status: string,
) {
  const waiting = backend
    .rows('approval_process')
    .filter(
      (row) =>
        row.transaction_type === transaction_type &&
        row.transaction_type_id === transaction_type_id &&
        row.approved_status === 'Just Created',
    )
  const open = waiting.find(({ open_seq }) => open_seq)?.approval_setting_id
  const more = approved_status === 'Approved' ? {} : { open_seq: true, active: false }
  const approval_process_bulk = waiting.map(({ id, user_id }) => ({
    id,
    user_id,
    approved_status,
    approved_on: toMoment(new Date()),
    ...more,
  }))
  return { approval_process_bulk, approved_setting_id: open, transaction_type, transaction_type_id }
}

/** Returns the body with which a user decides on a record in the inbox. */
export function inboxDecision(
  backend: Backend,
  transaction_type: string,
  transaction_type_id: number,
  user_id: number,
  approved_status: string,
) {
  const own = backend.row('approval_process', { transaction_type, transaction_type_id, user_id })
  return {
    item_mstrs_id: [transaction_type_id],
    proc_approval_id: [own.id],
    proc_approval_setting_id: [own.approval_setting_id],
    transaction_type,
    approved_status,
  }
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
