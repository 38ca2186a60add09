import { $tenant } from '@/frame/requests/http'
import { rowsOrNone } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import type { Slab } from './slab-score'

/** Loads the scores of a checklist by days of delay. Most checklists have none. */
export const readSlabs = (checklist_id: Id, others: object = {}) =>
  rowsOrNone<Slab>($tenant.get('/getSlab/bychecklist', { params: { checklist_id, ...others } }))
