import { $tenant } from '@/frame/requests/http'
import { readLookup } from '@/frame/requests/lookups'
import { session } from '@/frame/session/session'
import { fingerprint } from '@/kit/forms/unsaved'
import { createOnce } from '@/kit/requests/create-once'
import type { Step } from '@/kit/requests/chain'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { filterAsync } from '@/kit/requests/send-all'
import { ExplainedError } from '@/kit/requests/save-failure'
import { dayjs, STORED_DATE, today } from '@/kit/values/dates'
import { sameValues, type Id } from '@/kit/values/ids'
import { readTicket } from '../use-ticket'
import type { FoundLift } from './lift-search'

export interface TicketForm {
  ticket_date: string | null
  contact_person_name: string
  contact_person_number: string
  ticket_category: Id | null
  checklist_id: Id | null
  customer_comment_id: Id | null
}

export const blankTicket = (): TicketForm => ({
  ticket_date: today(),
  contact_person_name: '',
  contact_person_number: '',
  ticket_category: null,
  checklist_id: null,
  customer_comment_id: null,
})

/**
 * Returns a new ticket as it is sent. Its date is sent as noon in local time: midnight in India is still the
 * day before in UTC, and some servers only keep the date.
 */
const ticketRecord = (form: TicketForm, { customer_id, lift_id }: FoundLift) => ({
  ticket_date: dayjs(form.ticket_date).hour(12).toDate().toISOString(),
  customer_id,
  lift_id,
  contact_person_name: form.contact_person_name,
  contact_person_number: form.contact_person_number,
  ticket_category: form.ticket_category,
  checklist_id: form.checklist_id,
  customer_comment_id: form.customer_comment_id,
  ticket_raised_time: dayjs().format('HH:mm'),
  status: 'Open',
  auto_assign: false,
})

interface StoredTicket {
  id: Id
  ticket_code: string
}

interface RaisedTicket {
  tkt_id: Id
  ticket_no: string
  status: string
}

/** Loads the tickets of a lift in a period. Some servers leave out their ids. */
export function ticketsOf(lift_id: Id, from_date: string, to_date: string) {
  const params = { selected_lift: lift_id, from_date, to_date }
  return rowsOrNone<RaisedTicket>($tenant.get('get_ticket_history_dtl', { params }))
}

/** Adds missing ids to tickets. That needs a long list of all tickets. */
export async function withIds(tickets: readonly RaisedTicket[]) {
  if (tickets.every(({ tkt_id }) => tkt_id)) return tickets
  const all = await readLookup<StoredTicket>('ticket_code_dataset', {
    table: 'ticket_detail',
    columns: ['id', 'ticket_code'],
  })
  const ids = new Map(all.map(({ id, ticket_code }) => [ticket_code, id]))
  return tickets.map((ticket) => ({ ...ticket, tkt_id: ticket.tkt_id ?? ids.get(ticket.ticket_no) }))
}

const hasHistory = async (ticket_no: string) =>
  (await rowsOrNone($tenant.get(path`get_tkt_history_data/${ticket_no}`))).length > 0

/** Whether a ticket is for this call, and no one has worked on it yet. */
async function isNew({ tkt_id, ticket_no, status }: RaisedTicket, call: ReturnType<typeof ticketRecord>) {
  if (status !== 'Open' || (await hasHistory(ticket_no))) return false
  const ticket = await readTicket(tkt_id)
  return Boolean(ticket && sameValues(ticket, call, 'contact_person_name', 'contact_person_number'))
}

/** Returns the steps that raise a ticket and begin its history. A retry does not raise a second ticket. */
export function raiseSteps(form: () => TicketForm, lift: () => FoundLift): Step[] {
  const create = createOnce({
    async find(sent: ReturnType<typeof ticketRecord>) {
      const day = dayjs(sent.ticket_date).format(STORED_DATE)
      const tickets = await withIds(await ticketsOf(sent.lift_id, day, day))
      const found = await filterAsync(tickets, (one) => isNew(one, sent))
      return found.map(({ tkt_id, ticket_no }) => ({ id: tkt_id, ticket_code: ticket_no }))
    },
    // None need to be excluded: `isNew` ignores older tickets, which have a history.
    known: () => [],
    create: async (ticket_detail) =>
      (await $tenant.post('ticket_detail', { ticket_detail })).data.data as StoredTicket,
  })
  let ticket_no = ''
  let tried = ''
  /** Whether an earlier attempt saved the ticket before the user corrected it. */
  let isOutdated = false
  return [
    {
      failure: 'The ticket was not raised.',
      sends: () => [form(), lift().lift_id],
      async run(entries) {
        const stored = await create.stored()
        isOutdated = Boolean(stored) && fingerprint(entries) !== tried
        tried = fingerprint(entries)
        ticket_no = (stored ?? (await create(ticketRecord(form(), lift())))).ticket_code
      },
    },
    {
      failure: 'The ticket was raised as you first entered it.',
      run() {
        if (!isOutdated) return
        isOutdated = false
        throw new ExplainedError('Your later changes are not in it. Press again to continue.')
      },
    },
    {
      failure: 'The ticket is raised, but its history does not show it yet.',
      isStored: () => hasHistory(ticket_no),
      run: () =>
        $tenant.post('/fmsticket_detail_history', {
          fms_ticket_detail_history: { ticket_no, operation: 'Created', done_by: session.number('USER_ID') },
        }),
    },
  ]
}
