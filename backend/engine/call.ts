import type { SentFile } from './multipart'
import type { Records } from './records'
import type { Query, Service } from './request'
import type { Row } from './table'

export type Right = 'landing' | 'add_screen' | 'edit_screen' | 'delete_screen'

/** Who is signed in, as the token says. */
export interface User {
  id: number
  /** The name under which the tenant's rows are kept. */
  tenant: string
  /** The prefix of the tenant's address, which can change. */
  domain: string
  email: string
  /** The tenant's row among the platform's clients. */
  client?: number
  /** The stored user, without the password. */
  record: Row
  /** The entities open to the user; nothing outside them is seen. */
  entities: number[]
  /** Administrators of a tenant, and the platform owner. */
  administrator: boolean
  may(screen: string, right: Right): boolean
}

/** One request on its way through the back end. */
export interface Call {
  method: string
  service: Service
  /** Address values by the names of the pattern: { id: '5' } for "region/:id". */
  path: Record<string, string>
  query: Query
  body: Record<string, unknown>
  files: SentFile[]
  user: User
  /** The stored session behind the token. */
  session: Row
  records: Records
  now: Date
  /** Members of a body that its table does not have. */
  strangers: Set<string>
}

/** A request of somebody who is not signed in. */
export interface GuestCall extends Omit<Call, 'user' | 'session' | 'records'> {
  /** The rows of the tenant with this prefix. */
  recordsOf(prefix: unknown): Records
}

/** Answers a call with the body to send. */
export type Handler = (call: Call) => unknown

export type GuestCalls = Record<string, (call: GuestCall) => unknown>

/** Handlers by method and address: { 'GET region/:id': … }. */
export type Calls = Record<string, Handler>
