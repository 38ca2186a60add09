import { $tenant } from '../../requests/http'
import { path } from '@/kit/requests/path'
import { SERIAL_NUMBER, type MasterDefinition, type MemberOf } from '../definition'
import type { Given } from '../given'

/**
 * Defines a master of the organisation. The properties in `master` override the shared ones. Add forms clear
 * a name that is taken, but keep their entries while closed. Edit forms show no message after saving.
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

/** Returns the address of another master's active records, for pick lists. */
export const activeRecords =
  (table: string) =>
  ({ entity }: Given) =>
    path`${table}?active=true&entity_id=${entity}`

// Name checks: each one returns the address that finds records with the same name.

interface Named {
  name: string
}

/** Finds all records of the entity with this name. */
export const sameName =
  (endpoint: string) =>
  ({ name }: Named, { entity }: Given) =>
    path`${endpoint}/${name.toLowerCase()}/${entity}`

/** Finds the other records with this name, but not the one being edited. */
export const othersOfSameName =
  (endpoint: string) =>
  ({ name }: Named, { id, entity }: Given) =>
    path`${endpoint}/${name}/${id}/${entity}`

/** For addresses that also return the record being edited: checks the name only if it has changed. */
export const sameNameIfChanged = (endpoint: string) => (values: Named, given: Given) =>
  values.name.toLowerCase() === String(given.loaded.name).toLowerCase()
    ? null
    : sameName(endpoint)(values, given)
