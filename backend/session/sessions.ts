import { createHash, randomBytes } from 'node:crypto'
import type { User } from '../engine/call'
import { addDays, toMoment } from '../engine/dates'
import type { Records } from '../engine/records'
import { Refusal } from '../engine/refusal'
import { COMMON } from '../engine/store'
import type { Row } from '../engine/table'
import { folded, toIds } from '../engine/values'
import { isPassword } from './passwords'
import { activeRoles, isAdministrator, OWNERS_TYPE, rightsOfRoles, rightsOfType } from './rights'

const DAYS_VALID = 30

/** Returns the subdomain of a tenant: "acme" for the sign-in prefixes "acme" and "cmp_acme". */
export function tenantOf(prefix: unknown): string {
  const tenant = folded(prefix).replace(/^cmp_/, '')
  return /^[\w-]+$/.test(tenant) ? tenant : 'unknown'
}

/** Returns the key under which the rows of a tenant are stored. Active tenants take precedence. */
export function placeOf(records: Records, prefix: unknown): string {
  const domain = tenantOf(prefix)
  if (domain === COMMON) return COMMON
  const found = records.all('clients').filter(({ sub_domain }) => folded(sub_domain) === domain)
  return String((found.find(({ active }) => active !== false) ?? found.at(-1))?.place ?? 'unknown')
}

export const userTable = (tenant: string) => (tenant === COMMON ? 'common_users' : 'users')

/** Returns the active users with this email. A person may have a separate user in each entity. */
export const usersWithEmail = (records: Records, email: unknown): Row[] =>
  records
    .where(userTable(records.tenant), { active: true })
    .filter((user) => folded(user.email) === folded(email) && folded(email) !== '')

/** Returns the user with this email and password, if there is one. */
export function findByPassword(records: Records, email: unknown, password: unknown): Row | undefined {
  return usersWithEmail(records, email).find((user) => isPassword(user.password, String(password ?? '')))
}

export function openSession(records: Records, user: Row): string {
  const token = randomBytes(32).toString('base64url')
  const now = toMoment(records.now)
  for (const { id, expires_at } of records.all('sessions')) {
    if (String(expires_at) < now) records.remove('sessions', id)
  }
  records.insert('sessions', {
    token: stored(token),
    user_id: user.id,
    tenant: records.tenant,
    expires_at: toMoment(addDays(records.now, DAYS_VALID)),
  })
  return token
}

/** Ends all sessions of a user except for `kept`. */
export function closeSessions(records: Records, user: number, kept?: number) {
  for (const { id } of sessionsOf(records, user)) if (id !== kept) records.remove('sessions', id)
}

/** Switches the session to another user of the same person. */
export function moveSession(records: Records, session: Row, user: number) {
  if (session.user_id !== user) records.update('sessions', session.id, { user_id: user })
}

const sessionsOf = (records: Records, user: number) =>
  records.where('sessions', { user_id: user, tenant: records.tenant })

/** Returns the session for an "Authorization" header. Throws a 401 if there is none or it has expired. */
export function findSession(records: Records, header: string | undefined): Row {
  const token = /^Bearer (.+)$/.exec(header ?? '')?.[1]
  const session = token ? records.where('sessions', { token: stored(token) })[0] : undefined
  if (!session || String(session.expires_at) < toMoment(records.now))
    throw new Refusal(401, 'Sign in to continue.')
  return session
}

/** Returns the hash of a token. Only hashes are stored, so no one can sign in with a copy of the data. */
const stored = (token: string) => createHash('sha256').update(token).digest('hex')

/** Returns the user of a session with everything that decides what they may see and do. */
export function readUser(records: Records, session: Row): User {
  const record = records.get(userTable(records.tenant), session.user_id)
  if (!record || record.active === false) throw new Refusal(401, 'This account is no longer active.')
  const { password: _, ...open } = record
  const common = records.tenant === COMMON
  const client = common ? undefined : records.where('clients', { place: records.tenant })[0]
  let screens: Map<string, ReturnType<typeof rightsOfType>[number]> | undefined
  return {
    id: record.id,
    tenant: records.tenant,
    domain: common ? COMMON : folded(client?.sub_domain),
    email: String(record.email),
    client: client?.id,
    record: open as Row,
    entities: client ? openEntities(records, client, record) : [],
    administrator: common ? isOwner(records, record) : isAdministrator(records, record.roles),
    may(screen, right) {
      // All platform users may add and edit templates. Inactivating what they refer to needs a right.
      if (common && screen === LIBRARY && right !== 'delete_screen') return true
      screens ??= new Map(
        (common
          ? rightsOfType(records, record.user_types_id)
          : rightsOfRoles(
              records,
              activeRoles(records, record.roles).map(({ id }) => id),
            ).screens
        ).map((row) => [row.screen_code, row]),
      )
      return screens.get(screen)?.[right] ?? false
    },
  }
}

/** Returns the ids of the companies in which a person can choose to work. */
export function choosableEntities(records: Records, client: unknown, email: unknown): number[] {
  const row = records.get('clients', client)
  const users = row ? usersWithEmail(records, email) : []
  return [...new Set(users.flatMap((user) => openEntities(records, row!, user)))]
}

/** Returns the ids of the active entities that a user has access to. */
function openEntities(records: Records, client: Row, user: Row): number[] {
  if (client.active === false) return []
  const own = new Set(toIds(user.entity ?? user.entity_id))
  return records
    .where('entities', { client_id: client.id, active: true })
    .filter(({ id }) => own.has(id))
    .map(({ id }) => id)
}

const LIBRARY = 'COMMON_SCN_LIBRARY'

/** Whether a platform user is the owner. No other platform user is an administrator. */
function isOwner(records: Records, { user_types_id }: Row) {
  const type = records.get('usertypes', user_types_id)
  return type?.code === OWNERS_TYPE && type.active !== false
}
