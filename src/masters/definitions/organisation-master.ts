import { $http } from '@/frame/http'
import { path } from '@/kit/path'
import type { MasterDefinition } from '../engine/definition'

type Filled = 'client' | 'list' | 'changed'

/** What the masters of a tenant's organisation have in common; a member's own words go before it. */
export const organisationMaster = (
  master: Omit<MasterDefinition, Filled> & Partial<Pick<MasterDefinition, Filled>>,
): MasterDefinition => ({
  client: $http,
  list: (active, { entity }) => path`${master.table}?active=${active}&entity_id=${entity}`,
  changed: { inactivate: 'inActivated successfully', activate: 'Activated successfully', in: 'toast' },
  ...master,
})

/** Paths and route names of a master whose three screens share one stem. */
export const organisationPlaces = (stem: string, addStem = stem): MasterDefinition['places'] => ({
  landing: { path: `/${stem}`, name: `${stem}_landing` },
  add: { path: `/${addStem}/add`, name: `${stem}_add` },
  edit: { path: `/${addStem}/edit/:id`, name: `${stem}_edit` },
})
