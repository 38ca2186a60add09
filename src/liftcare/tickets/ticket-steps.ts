import { $tenant } from '@/frame/requests/http'
import type { Step } from '@/kit/requests/chain'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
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

type Operation = 'Assigned' | 'Pause' | 'Closed' | 'Cancel'

/**
 * Returns the step that adds an entry to the history. There is one of each kind until the ticket is taken
 * back, so an existing entry is not added again.
 */
export function historyStep(work: TicketWork, operation: Operation, more: () => object): Step {
  const ticket_no = work.known.ticket!.request_id
  return {
    failure: 'Everything is saved except the line in the history.',
    async isStored() {
      const entries = await rowsOrNone<{ operation: string }>(
        $tenant.get(path`get_tkt_history_data/${ticket_no}`),
      )
      return entries.some((entry) => entry.operation === operation)
    },
    run: () =>
      $tenant.post('fmsticket_detail_history', {
        fms_ticket_detail_history: { ticket_no, operation, done_by: work.userId, ...more() },
      }),
  }
}
