import { type Component } from 'vue'
import { lazyComponent } from '@/kit/requests/lazy-component'
import { sameId } from '@/kit/values/ids'
import type { WorkItem } from '../items/work-lists'

/** The panes in which items are worked on, and the event by which each says that the lists are out of date. */
const panes: Partial<Record<string, { pane: Component; event: string }>> = {
  'CHCK NonCaseBased': {
    pane: lazyComponent(() => import('../pane/ChecklistDetailShow.vue')),
    event: 'refreshData',
  },
  'CHCK CaseBased': {
    pane: lazyComponent(() => import('../cases/CaseDetailShow.vue')),
    event: 'caseRefresh',
  },
  'TKT ': {
    pane: lazyComponent(() => import('@/helpdesk/work/TicketDetailShow.vue')),
    event: 'TicketRefresh',
  },
  'VST ': {
    pane: lazyComponent(() => import('@/engagement/visits/VisitsDetailShow.vue')),
    event: 'VisitsRefresh',
  },
}

const typeOf = (item: WorkItem) => ('project_type' in item ? item.project_type : undefined)

export const paneOf = (item: WorkItem) => panes[[item.project_flag, typeOf(item)].join(' ')]

/** Tasks share their panes, as what is typed there belongs to the tasks themselves; all others have their own. */
export const paneKey = (item: WorkItem) =>
  [item.project_flag, item.project_flag === 'CHCK' ? typeOf(item) : item.id].join(' ')

/** Ids of different kinds can be equal. */
export const isSameItem = (a: WorkItem | null, b: WorkItem | null) =>
  a !== null &&
  b !== null &&
  sameId(a.id, b.id) &&
  a.project_flag === b.project_flag &&
  typeOf(a) === typeOf(b)
