import { computed, reactive } from 'vue'
import { useRecordList, type RecordListOptions } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'

/** An event in the history of a ticket. */
export interface TicketEvent {
  id: Id
  ticket_id: Id | null
  created_at: string | null
  created_by: Id | null
  history_status: string | null
  description: string | null
}

/** Loads the events of all tickets. `instead` is the option of a record list. */
export const useTicketHistory = (instead?: RecordListOptions<TicketEvent>['instead']) =>
  useRecordList<TicketEvent>(path`ticket_history?entity_id=${session.text('ENTITY_ID')}`, { instead })

/**
 * Returns the loading state of the history, without its rows, for a report that also works without them.
 * Never counts as failed.
 */
export const orEmpty = (list: ListedRows<TicketEvent>) =>
  reactive({
    rows: [],
    count: computed(() => (list.failed ? 0 : list.count)),
    reading: computed(() => list.reading),
    failed: false,
    readAgain: list.readAgain,
  })

/**
 * Returns when each ticket was raised, by its id. The tickets themselves only hold the day. The history of a
 * rejected ticket's copy begins with its assignment.
 */
export const raisedMoments = (events: readonly TicketEvent[]) =>
  new Map(
    ['Ticket Assigned', 'Ticket Raised'].flatMap((status) =>
      events
        .filter(({ history_status }) => history_status === status)
        .map(({ ticket_id, created_at }) => [String(ticket_id), created_at] as const),
    ),
  )
