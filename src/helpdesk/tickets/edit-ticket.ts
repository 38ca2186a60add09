import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { sendAll } from '@/kit/requests/requests'
import { resumable } from '@/kit/requests/resumable'
import { sameId, type Id } from '@/kit/values/ids'
import { leastLoadedAssigner } from './least-loaded'
import { slaText } from './sla-due'
import type { Allocation, ReadTicket } from './ticket'
import { assignsItself, candidatesOf, type ListedService, type TicketForm } from './ticket-form'
import { changeAllocation, changeTicket } from './ticket-writes'

/** Stores an edited ticket; another service ends what its people had of it. */
export function ticketEdit(
  ticket: ReadTicket,
  form: TicketForm,
  service: ListedService,
  department_id: Id | null,
  users: readonly { id: Id }[],
) {
  const isMoved = !sameId(ticket.service_id, form.service_id)
  let former: Allocation[] = []
  const assign = leastLoadedAssigner(ticket.id, candidatesOf(service, users, null), true)
  const changed = {
    department_id,
    service_id: form.service_id!,
    service_category_id: form.service_category_id!,
    description: form.description,
    is_auto: Boolean(service.assign_type),
    file_details: form.file_details,
    raised_by: ticket.raised_by,
  }

  async function readFormer() {
    if (!isMoved) return
    const rows = listOf<Allocation>(await $tenant.get('ticket_allocation?active=true'))
    former = rows.filter(({ ticket_no }) => ticket_no === ticket.tkt_id)
  }

  async function storeTicket() {
    await changeTicket('changed', ticket.id, {
      ...changed,
      updated_by: session.text('USER_ID'),
      excepted_close_date: form.excepted_close_date,
      excepted_response_date: form.excepted_response_date,
      person_incharge: form.person_incharge,
      sla: slaText(service.sla_reslove_tme),
      service_dept: form.service_dept,
    })
    updateTicketHistory()
  }

  /** The back end notes all other events by itself. */
  function updateTicketHistory() {
    const ticket_history = {
      ticket_id: ticket.id,
      ...changed,
      raised_date: ticket.raised_date?.slice(0, 10) ?? '',
      history_status: 'Ticket Edited',
      created_by: session.text('USER_ID'),
      tkt_id: ticket.tkt_id,
      entity: session.text('ENTITY_ID'),
    }
    $tenant.post('ticket_history', { ticket_history }).catch((error) => logFailure('Ticket history', error))
  }

  async function endFormer() {
    const { failed } = await sendAll(former, ({ id }) => changeAllocation(id, { active: false }))
    former = failed.map(({ item }) => item)
    if (failed.length) throw failed[0]!.error
  }

  return resumable([
    { failure: 'The ticket was not saved.', run: readFormer },
    { failure: 'The ticket was not saved.', run: storeTicket },
    { failure: 'The ticket is saved, but its former assignees still have it.', run: endFormer },
    {
      failure: 'The ticket is saved, but not assigned.',
      // Whoever has it already keeps it as long as its service stays.
      run: () => assignsItself(service) && (isMoved || !ticket.assigned_to?.length) && assign(),
    },
  ])
}
