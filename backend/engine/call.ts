import type { SentFile } from './multipart'
import type { Records } from './records'
import type { Query, Service } from './request'
import type { Row } from './table'

export type Right = 'landing' | 'add_screen' | 'edit_screen' | 'delete_screen'

/** The signed-in user, found by the token of the request. */
export interface User {
  id: number
  /** The key under which the tenant's rows are stored. */
  tenant: string
  /** The first part of the tenant's host name, which can change. */
  domain: string
  email: string
  /** The id of the tenant in the platform's table `clients`. */
  client?: number
  /** The user's stored row, without the password. */
  record: Row
  /** Ids of the active entities that a tenant's user has access to. */
  entities: number[]
  /** Whether the user is an administrator of the tenant, or the platform owner. */
  administrator: boolean
  may(screen: string, right: Right): boolean
}

/** A request from a signed-in user, with everything that its handler needs. */
export interface Call {
  method: string
  service: Service
  /** Values from the address, by their names in the pattern: { id: '5' } for "region/:id". */
  path: Record<string, string>
  query: Query
  body: Record<string, unknown>
  files: SentFile[]
  user: User
  /** The stored session that the token belongs to. */
  session: Row
  records: Records
  now: Date
  /**
   * Whether to do more than the real service has promised. If not, handlers leave out the fields and the
   * consequences that only this back end offers.
   */
  withProposals: boolean
  /** Collects the fields of the body that the table does not have, for the log. */
  unknownFields: Set<string>
}

/** A request that needs no session, such as signing in. */
export interface GuestCall extends Omit<Call, 'user' | 'session' | 'records'> {
  /** Returns the rows of the tenant with this subdomain ("acme" or "cmp_acme"). */
  recordsOf(prefix: unknown): Records
}

/** Handles a call and returns the body of the response. */
export type Handler = (call: Call) => unknown

export type GuestCalls = Record<string, (call: GuestCall) => unknown>

/** Handlers by method and address: { 'GET region/:id': … }. */
export type Calls = Record<string, Handler>
