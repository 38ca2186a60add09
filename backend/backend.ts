import { calls } from './calls'
import { surveyLinkCalls } from './calls/engagement/surveys'
import { guestCalls } from './calls/frame/guests'
import { proposedCalls } from './calls/proposed'
import type { Call, GuestCall, User } from './engine/call'
import { openFile } from './engine/file'
import { Records } from './engine/records'
import { Refusal } from './engine/refusal'
import { type BackendRequest, type BackendResponse, type ParsedRequest, readRequest } from './engine/request'
import { Router } from './engine/router'
import { COMMON, type Keeper, Store } from './engine/store'
import type { Row } from './engine/table'
import { isRecord, toId, toIds, words } from './engine/values'
import { bulkTable } from './mechanisms/bulk'
import { sendFile } from './mechanisms/files'
import { freeLeavers } from './mechanisms/liftcare/contract-state'
import { announceMails } from './mechanisms/outbox'
import { plainCall } from './mechanisms/plain'
import { storeAll } from './mechanisms/write'
import { hasOldSamples, seedStore } from './seed/store'
import { findSession, placeOf, readUser } from './session/sessions'
import { findTable, schema } from './tables'
import { isAnswered } from './tables/plain-calls'

export type { Row }

export interface Backend {
  handle(request: BackendRequest, withProposals?: boolean): Promise<BackendResponse>
  /** Returns the stored rows of a tenant. Common tables are the same for all tenants. */
  rows(table: string, tenant?: string): Row[]
  /** Returns the first row of the tenant "acme" with these fields. Throws if there is none. */
  row(table: string, fields: Record<string, unknown>): Row
  insert(table: string, row: Record<string, unknown>, tenant?: string): Row
  /** Whether the saved data began with older samples, so that some screens may have nothing to show. */
  hasOldSamples(): boolean
  close(): void
}

interface Options {
  /** The file that stores the data. Without it, the data is only kept in memory. */
  file?: string
  /** Receives every row that is written, if there is no file. */
  keeper?: Keeper
  now?: () => Date
  log?: (line: string) => void
  /** Whether to answer calls that the real service has not promised. */
  withProposals?: boolean
}

/** Query parameters that name the signed-in user. They are ignored, as the token identifies the user. */
const SIGNED_IN = new Set(
  words('user_id users_id logged_user_id logged_emp_id logged_user loggedid from_user'),
)

const members = new Router(calls)
/** Tables that have their own calls for saving records, which check more than the plain ones. */
const SINGLE = new Set(
  Object.keys(calls).flatMap((key) => /^(?:POST|PUT) (\w+)(?:\/:\w+)?$/.exec(key)?.[1] ?? []),
)
const guests = new Router(guestCalls)
/** Calls from people who answer a survey through an emailed link. The code in the link replaces a session. */
const linkGuests = new Router(surveyLinkCalls)

export function createBackend({
  file,
  keeper,
  now = () => new Date(),
  log = () => {},
  withProposals = true,
}: Options = {}): Backend {
  const store = new Store(file ? announceMails(openFile(file), log) : keeper)
  if (store.empty) store.takeOver(seedStore(now()))
  /** The entity that each session named last, for new rows that do not name one. */
  const entities = new Map<number, number>()

  function answer(
    request: ParsedRequest,
    headers: BackendRequest['headers'],
    unknownFields: Set<string>,
    withProposals: boolean,
  ): unknown {
    const { method, segments } = request
    const checkPromise = (pattern: string) => {
      if (!withProposals && proposedCalls.has(pattern)) throw unknownCall(pattern)
    }
    const moment = now()
    const context = { now: moment, withProposals, unknownFields }
    const body = isRecord(request.body) ? request.body : { list: request.body }
    const guest = (request.query.one('link_code') ? linkGuests : guests).find(method, segments)
    if (guest) {
      checkPromise(guest.pattern)
      const platform = new Records(store, schema, COMMON, moment)
      const recordsOf = (prefix: unknown) => platform.forTenant(placeOf(platform, prefix))
      const call: GuestCall = { ...request, ...context, body, path: guest.path, recordsOf }
      return guest.handler(call)
    }

    const common = new Records(store, schema, COMMON, moment)
    const session = findSession(common, headers.authorization)
    const tenant = String(session.tenant)
    const user = readUser(new Records(store, schema, tenant, moment), session)
    if (tenant !== COMMON && user.entities.length === 0 && segments[0] !== 'get_features_by_role') {
      throw new Refusal(403, 'You do not have access to any active entity.')
    }
    // This call switches to another company, where the person may have a different user account.
    if (segments[0] !== 'get_email_by_entity') checkEntities(request, user)
    const entity = namedEntity(request, user) ?? entities.get(session.id) ?? user.entities[0]
    if (entity) entities.set(session.id, entity)
    const records = new Records(store, schema, tenant, moment, user.id, entity)
    const call: Call = { ...request, ...context, body, path: {}, user, session, records }
    // Lifts may have reached the day on which they leave their contract.
    freeLeavers(records)

    const found = members.find(method, segments)
    if (found) checkPromise(found.pattern)
    else if (!isAnswered(withProposals, method, segments))
      throw unknownCall(`${method} ${segments.join('/')}`)
    const result = found ? found.handler({ ...call, path: found.path }) : generalAnswer(call, segments)
    if (result === undefined) throw unknownCall(`${method} ${segments.join('/')}`)
    return result
  }

  const rows = (table: string, tenant = 'acme') =>
    structuredClone(new Records(store, schema, tenant, now()).all(findTable(table).name))

  return {
    handle(request, isOpen = withProposals) {
      return Promise.resolve(respond(request, isOpen))
    },
    rows,
    row(table, fields) {
      const wanted = Object.entries(fields)
      const found = rows(table).find((row) => wanted.every(([field, value]) => row[field] === value))
      if (!found) throw new Error(`There is no ${table} with ${JSON.stringify(fields)}`)
      return found
    },
    insert: (table, row, tenant = 'acme') =>
      new Records(store, schema, tenant, now()).insert(findTable(table).name, row),
    hasOldSamples: () => hasOldSamples(store, now()),
    close: () => store.close(),
  }

  function respond(request: BackendRequest, withProposals: boolean): BackendResponse {
    const allowed = allowOrigin(request)
    if (request.method.toUpperCase() === 'OPTIONS') return { status: 204, headers: allowed, body: '' }
    const headers = {
      ...allowed,
      'Content-Type': 'application/json; charset=utf-8',
      'Cache-Control': 'no-store',
    }
    try {
      const parsed = readRequest(request)
      if (parsed.service === 'files')
        return sendFile(
          new Records(store, schema, COMMON, now()),
          parsed.segments,
          request.headers.referer,
          headers,
        )
      const unknownFields = new Set<string>()
      const body = store.atomically(() => answer(parsed, request.headers, unknownFields, withProposals))
      const surplus = [...parsed.query.unread.filter((name) => !SIGNED_IN.has(name)), ...unknownFields]
      if (surplus.length) log(`${request.method} ${request.url} takes no ${surplus.join(', ')}`)
      return { status: 200, headers, body: JSON.stringify(body) }
    } catch (error) {
      const status = error instanceof Refusal ? error.status : 500
      const message =
        error instanceof Refusal ? error.message : 'Something went wrong on the server. Try again.'
      if (status === 404 || status === 500)
        log(`${status} ${request.method} ${request.url}: ${String(error)}`)
      return { status, headers, body: JSON.stringify({ message }) }
    }
  }
}

const unknownCall = (call: string) => new Refusal(404, `There is no ${call}.`)

/** Handles calls without a specific handler: plain table calls and lists of new records. */
function generalAnswer(call: Call, [address = '', id, action, ...more]: string[]): unknown {
  if (more.length) return undefined
  const table = schema.at(address)
  if (table && !table.closed) return plainCall(call, table, id, action)
  const filled = call.method === 'POST' && id === undefined ? bulkTable(address) : undefined
  if (!filled || filled.closed) return undefined
  if (filled.addresses.some((name) => SINGLE.has(name)))
    throw new Refusal(422, 'These records can only be saved one at a time.')
  return storeAll(call, filled)
}

/** Rejects requests for entities that the user has no access to. */
function checkEntities({ query }: ParsedRequest, { tenant, entities }: User) {
  if (tenant === COMMON) return
  const asked = toIds([...query.list('entity_id'), ...query.list('entity')])
  if (asked.some((id) => id > 0 && !entities.includes(id)))
    throw new Refusal(403, 'You do not have access to this entity.')
}

/** Returns the entity that a request names, if the user has access to it. */
function namedEntity({ query, body }: ParsedRequest, { entities }: User): number | undefined {
  const id = toId(
    query.one('entity_id') ?? query.one('entity') ?? (isRecord(body) ? body.entity_id : undefined),
  )
  return id !== undefined && entities.includes(id) ? id : undefined
}

/** Returns the headers that let the client call from another origin. */
const allowOrigin = ({ headers }: BackendRequest): Record<string, string> => ({
  'Access-Control-Allow-Origin': headers.origin ?? '*',
  'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE, OPTIONS',
  'Access-Control-Allow-Headers': 'Authorization, X-CSRF-TOKEN, Content-Type, Accept',
  'Access-Control-Max-Age': '600',
  Vary: 'Origin',
})
