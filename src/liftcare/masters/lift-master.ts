import { $api } from '@/frame/http'
import { path } from '@/kit/path'
import type { MasterDefinition } from '@/masters/engine/definition'

type Filled = 'client' | 'list' | 'changed' | 'places'

/** What the masters of lift maintenance have in common; a member's own words go before it. */
export const liftMaster = (
  master: Omit<MasterDefinition, Filled> & Partial<Pick<MasterDefinition, Filled>>,
): MasterDefinition => ({
  client: $api,
  list: (active) => path`${master.table}?active=${active}`,
  changed: { inactivate: 'Inactivated successfully', activate: 'Activated successfully', in: 'dialog' },
  places: {
    landing: { path: `/${master.table}`, name: master.table },
    add: { path: `/${master.table}/add`, name: `${master.table}_add` },
    edit: { path: `/${master.table}/edit/:id`, name: `${master.table}_edit` },
  },
  ...master,
})
