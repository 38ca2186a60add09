import type { Records } from '../engine/records'
import type { Row } from '../engine/table'
import { toIds } from '../engine/values'
import { hashPassword, makePassword } from '../session/passwords'
import { masterRights, RIGHTS } from '../session/rights'
import { writeMail } from './outbox'

/** Gives a new tenant the processes of the platform, with the same ids. */
export function copyProcesses(platform: Records, tenant: Records) {
  for (const { id, name } of platform.all('process')) tenant.insert('process', { id, name, entity_id: null })
}

/** Adds a process to the platform and all tenants, with an id that none of them uses yet. */
export function addProcess(platform: Records, name: unknown): Row {
  const tenants = platform.all('clients').map(({ place }) => platform.forTenant(String(place)))
  const ids = [platform, ...tenants].flatMap((records) => records.all('process').map(({ id }) => id))
  const process = { id: Math.max(0, ...ids) + 1, name, entity_id: null }
  for (const tenant of tenants) tenant.insert('process', process)
  return platform.insert('process', process)
}

/** Sets up a tenant with its first user, who has all rights. The password is in the owner's outbox. */
export function beginTenant(platform: Records, client: Row, companies: number[]) {
  const tenant = platform.forTenant(String(client.place))
  copyProcesses(platform, tenant)

  const role = tenant.insert('roles', { name: 'Admin', code: '', features: [], entity_id: null })
  const { modules, screens } = masterRights(tenant)
  const all = Object.fromEntries(RIGHTS.map((right) => [right, true]))
  tenant.insert('modules_role_right', {
    role_id: role.id,
    entity_id: null,
    modules,
    screens: screens.map(({ id }) => ({ id, ...all })),
  })

  const password = makePassword()
  const user = tenant.insert('users', {
    name: client.person_name,
    email: client.email,
    roles: [role.id],
    entity: companies,
    entity_id: companies[0] ?? null,
    password: hashPassword(password),
  })
  writeMail(platform, { kind: 'new_user', to: [user.email], parameters: { password }, record: user.id })
}

/** Gives a tenant's administrators access to its new companies. */
export function openCompanies(platform: Records, client: Row, companies: number[]) {
  if (!companies.length) return
  const tenant = platform.forTenant(String(client.place))
  const roles = new Set(tenant.where('roles', { name: 'Admin' }).map(({ id }) => id))
  for (const { id, roles: own, entity, entity_id } of tenant.all('users')) {
    if (!toIds(own).some((role) => roles.has(role))) continue
    tenant.update('users', id, { entity: [...toIds(entity ?? entity_id), ...companies] })
  }
}
