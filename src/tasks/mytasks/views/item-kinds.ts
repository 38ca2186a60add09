import type { Component } from 'vue'
import VisitsDetailShow from '@/engagement/visits/VisitsDetailShow.vue'
import TicketDetailShow from '@/helpdesk/work/TicketDetailShow.vue'
import { sameId } from '@/kit/values/ids'
import CaseDetailShow from '../cases/CaseDetailShow.vue'
import type { WorkItem } from '../items/work-lists'
import ChecklistDetailShow from '../pane/ChecklistDetailShow.vue'

/** The panes in which items are worked on, and the event by which each says that the lists are out of date. */
const panes: Partial<Record<string, { pane: Component; event: string }>> = {
  'CHCK NonCaseBased': { pane: ChecklistDetailShow, event: 'refreshData' },
  'CHCK CaseBased': { pane: CaseDetailShow, event: 'caseRefresh' },
  'TKT ': { pane: TicketDetailShow, event: 'TicketRefresh' },
  'VST ': { pane: VisitsDetailShow, event: 'VisitsRefresh' },
}

const typeOf = (item: WorkItem) => ('project_type' in item ? item.project_type : undefined)

export const paneOf = (item: WorkItem) => panes[[item.project_flag, typeOf(item)].join(' ')]

/** Ids of different kinds can be equal. */
export const isSameItem = (a: WorkItem | null, b: WorkItem | null) =>
  a !== null &&
  b !== null &&
  sameId(a.id, b.id) &&
  a.project_flag === b.project_flag &&
  typeOf(a) === typeOf(b)
