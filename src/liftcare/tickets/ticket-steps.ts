import { $tenant } from '@/frame/requests/http'
import { latestFirst } from '@/kit/lists/latest-first'
import type { Step } from '@/kit/requests/chain'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { readTicket, type TicketWork } from './use-ticket'

// Requests that the actions on a ticket share.

export interface Moment {
  date: string
  time: string
}

export const put = (address: string, wrapper: string, fields: object) =>
  $tenant.put(address, { [wrapper]: fields })

export const ownAllocation = ({ id, userId }: TicketWork, call: string, fields: object, wrapper = OWN) =>
  put(path`${call}/${id}/${userId}`, wrapper, fields)
const OWN = 'fms_ticket_detail_allocation_params'

export const putTicket = (
  { id }: TicketWork,
  call: string,
  status: string,
  wrapper = 'ticket_detail_params',
  more: object = {},
) => put(path`${call}/${id}`, wrapper, { status, ...more })

/** Returns a function that checks the status of the ticket. The server rejects the same status twice. */
export const isStoredAs =
  ({ id }: TicketWork, status: string) =>
  async () =>
    (await readTicket(id))?.status === status

type Operation = 'Assigned' | 'Pause' | 'Completed' | 'Closed' | 'Cancel' | 'Reassigned'

interface HistoryEntry {
  id: Id
  inserted_at: string
  operation: string
  done_by_name: string | null
  comments: string | null
}

/** Loads when a ticket was last taken back, and its latest pause since then. */
export async function readHistory(ticket_no: string) {
  const rows = await rowsOrNone<HistoryEntry>($tenant.get(path`get_tkt_history_data/${ticket_no}`))
  const entries = latestFirst(rows, 'inserted_at')
  const found = entries.find(({ operation }) => operation === 'Pause' || operation === 'Reassigned')
  return {
    pause: found?.operation === 'Pause' ? found : undefined,
    reassigned: entries.find(({ operation }) => operation === 'Reassigned'),
  }
}

export const addToHistory = (
  { known, userId }: TicketWork,
  operation: Operation,
  more: { comments?: string; assigned_to?: Id[]; active?: boolean },
) =>
  $tenant.post('fmsticket_detail_history', {
    fms_ticket_detail_history: { ticket_no: known.ticket!.request_id, operation, done_by: userId, ...more },
  })

/**
 * Returns the step that adds an entry to the history. There is one of each kind until the ticket is taken
 * back, so an existing entry is not added again.
 */
export function historyStep(
  work: TicketWork,
  operation: Operation,
  more: () => Parameters<typeof addToHistory>[2],
): Step {
  const ticket_no = work.known.ticket!.request_id
  return {
    failure: 'Everything is saved except the line in the history.',
    async isStored() {
      const entries = await rowsOrNone<{ operation: string }>(
        $tenant.get(path`get_tkt_history_data/${ticket_no}`),
      )
      return entries.some((entry) => entry.operation === operation)
    },
    run: () => addToHistory(work, operation, more()),
  }
}
