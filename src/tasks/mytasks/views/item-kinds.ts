import { type Component } from 'vue'
import { lazyComponent } from '@/kit/requests/lazy-component'
import { sameId } from '@/kit/values/ids'
import type { WorkItem } from '../items/work-lists'

/** The pane for each kind of item, and the event it emits when lists are outdated. */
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

/** Returns the key of an item's pane. Tasks can share one, because they hold their entries themselves. */
export const paneKey = (item: WorkItem) =>
  [item.project_flag, item.project_flag === 'CHCK' ? typeOf(item) : item.id].join(' ')

/** Whether two items are the same. Items of different kinds can have equal ids. */
export const isSameItem = (a: WorkItem | null, b: WorkItem | null) =>
  a !== null &&
  b !== null &&
  sameId(a.id, b.id) &&
  a.project_flag === b.project_flag &&
  typeOf(a) === typeOf(b)
