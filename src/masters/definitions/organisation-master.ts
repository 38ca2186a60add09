import { $http } from '@/frame/http'
import { path } from '@/kit/path'
import { SERIAL_NUMBER, type Given, type MasterDefinition } from '../engine/definition'

type Filled = 'client' | 'list' | 'changed' | 'export'

/** What the masters of a tenant's organisation have in common; a member's own words go before it. */
export const organisationMaster = (
  master: Omit<MasterDefinition, Filled> & Partial<Pick<MasterDefinition, Filled>>,
): MasterDefinition => ({
  client: $http,
  list: (active, { entity }) => path`${master.table}?active=${active}&entity_id=${entity}`,
  changed: { inactivate: 'inActivated successfully', activate: 'Activated successfully', in: 'toast' },
  export: { file: master.title, columns: [SERIAL_NUMBER, ...master.columns] },
  ...master,
})

/** Paths and route names of the three screens; the forms of some masters have a stem of their own. */
export const organisationPlaces = (
  stem: string,
  formStem = stem,
  name = stem,
): MasterDefinition['places'] => ({
  landing: { path: `/${stem}`, name: `${name}_landing` },
  add: { path: `/${formStem}/add`, name: `${name}_add` },
  edit: { path: `/${formStem}/edit/:id`, name: `${name}_edit` },
})

/** The active records of another master, for pick lists. */
export const activeRecords =
  (table: string) =>
  ({ entity }: Given) =>
    path`${table}?active=true&entity_id=${entity}`

interface Named {
  name: string
}

/** Is the name of a new record taken in this entity? */
export const newName =
  (endpoint: string) =>
  ({ name }: Named, { entity }: Given) =>
    path`${endpoint}/${name.toLowerCase()}/${entity}`

/** Is the name taken by another record than the one under edit? */
export const changedName =
  (endpoint: string) =>
  ({ name }: Named, { id, entity }: Given) =>
    path`${endpoint}/${name}/${id}/${entity}`

/** The same for checks that leave no record out: a record may keep its own name. */
export const otherName =
  (endpoint: string) =>
  ({ name }: Named, { entity, loaded }: Given) =>
    name.toLowerCase() === String(loaded.name).toLowerCase()
      ? null
      : path`${endpoint}/${name.toLowerCase()}/${entity}`

export const nameInEntity = ({ name }: Named, { entity }: Given) => ({ name, entity })
