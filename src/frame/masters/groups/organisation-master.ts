import { $tenant } from '../../requests/http'
import { path } from '@/kit/requests/path'
import { SERIAL_NUMBER, type MasterDefinition, type MemberOf } from '../definition'
import type { Given } from '../given'

/**
 * What the masters of a tenant's organisation have in common; a member's own words go before it. A name that is taken
 * does not stay in their add forms; everything else does, also between two openings beside a pick list. A changed name
 * is seen in the list, and nothing is said of it.
 */
export const organisationMaster = (
  master: MemberOf<'client' | 'list' | 'changed' | 'export'>,
): MasterDefinition => ({
  client: $tenant,
  list: (active, { entity }) => path`${master.table}?active=${active}&entity_id=${entity}`,
  changed: { inactivate: 'inActivated successfully', activate: 'Activated successfully', in: 'toast' },
  export: { file: master.title, columns: [SERIAL_NUMBER, ...master.columns] },
  ...master,
  add: master.add && { dropsTaken: true, staysFilled: true, locksOnMessage: true, ...master.add },
  edit: master.edit && { locksOnMessage: true, success: '', ...master.edit },
})

/** The active records of another master, for pick lists. */
export const activeRecords =
  (table: string) =>
  ({ entity }: Given) =>
    path`${table}?active=true&entity_id=${entity}`

// What a form asks before it saves: which records bear the name already?

interface Named {
  name: string
}

/** All of this entity. */
export const sameName =
  (endpoint: string) =>
  ({ name }: Named, { entity }: Given) =>
    path`${endpoint}/${name.toLowerCase()}/${entity}`

/** All but the record under edit, which the back end leaves out. */
export const othersOfSameName =
  (endpoint: string) =>
  ({ name }: Named, { id, entity }: Given) =>
    path`${endpoint}/${name}/${id}/${entity}`

/** All, where the back end leaves none out: a record that keeps its name is not asked about. */
export const sameNameIfChanged = (endpoint: string) => (values: Named, given: Given) =>
  values.name.toLowerCase() === String(given.loaded.name).toLowerCase()
    ? null
    : sameName(endpoint)(values, given)
