import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { restoreBlanks } from '@/kit/forms/restore-blanks'
import { fingerprint } from '@/kit/forms/unsaved'
import { resumable } from '@/kit/requests/chain'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'
import type { StoredCategory } from '../services/category'
import { leastLoadedAssigner } from './least-loaded'
import { listedTicket } from './listed-tickets'
import { changedByOthers, isRemembered } from './shared-ticket'
import { slaText } from './sla-due'
import type { Allocation, ReadTicket, Ticket } from './ticket'
import {
  assignsAutomatically,
  candidatesOf,
  formOfTicket,
  type ListedService,
  type TicketForm,
} from './ticket-form'
import { changeAllocation, changeTicket } from './ticket-writes'

export const isOver = ({ ticket_status }: Ticket) => ['Closed', 'Cancelled'].includes(ticket_status ?? '')

/**
 * The contents of the page. `service` and `department_id` are missing if the service or category is inactive.
 */
interface Entries {
  form: TicketForm
  service?: ListedService
  department_id?: Id | null
}

/**
 * Returns the steps that save an edited ticket. Changes that others have made in the meantime are kept. If
 * the service changes, the previous assignees lose the ticket. A retry continues with the failed step and the
 * current entries.
 */
export function ticketEdit(ticket: ReadTicket, entries: () => Entries, users: () => readonly { id: Id }[]) {
  const merge = sharedEntries(formOfTicket(ticket), {
    description: 'the description',
    service_id: 'the service',
    excepted_close_date: 'the expected close date',
  })
  /** Whether the service has been changed here. The previous assignees then lose the ticket. */
  let isMoved = false
  let needsPeople = false
  let assign: (() => Promise<void>) | undefined
  /** Whether this form may have assigned the ticket already. */
  let isAssigned = false

  const storeTicket = (sent: Entries) =>
    changeShared({
      held: ticket,
      look: () => listedTicket(ticket),
      // A ticket that has been closed or cancelled can no longer be edited, nor can an open one that others
      // have worked on since. An assignment by this form does not count.
      obstacle: (now) =>
        (isOver(now) || (!ticket.ticket_status && now.ticket_status && !isAssigned)) && changedByOthers(now),
      async write(now) {
        const { form } = sent
        const shown = formOfTicket(now)
        const merged = merge(form, shown)
        const isOwnService = sameId(merged.service_id, form.service_id)
        const service = isOwnService ? sent.service : undefined
        isMoved ||= !sameId(merged.service_id, now.service_id)
        needsPeople = isOwnService && !(now.assigned_to ?? now.assignedto_list)?.length
        /** Keeps the saved values of blank fields that the user has not filled in. */
        const kept = (fields: Partial<Ticket>) => restoreBlanks(fields, shown, now)
        const changed = kept({
          department_id: isOwnService ? await departmentOf(sent, now) : now.department_id,
          service_id: merged.service_id!,
          service_category_id: (isOwnService ? form : now).service_category_id!,
          description: merged.description,
          is_auto: service ? Boolean(service.assign_type) : now.is_auto,
          file_details: merged.file_details,
          raised_by: ticket.raised_by,
        })
        const further = kept({
          updated_by: session.text('USER_ID'),
          excepted_close_date: merged.excepted_close_date,
          excepted_response_date: merged.excepted_response_date,
          person_incharge: merged.person_incharge,
          sla: service ? slaText(service.sla_reslove_tme) : now.sla,
          service_dept: merged.service_dept,
        })
        const fields = { ...changed, ...further }
        // Files that are only remembered may have been changed elsewhere since, so they are not sent back.
        if (isRemembered(ticket) && fingerprint(fields.file_details) === fingerprint(shown.file_details))
          delete fields.file_details
        await changeTicket('changed', ticket.id, fields)
        updateTicketHistory(ticket, changed)
      },
    })

  async function endFormer() {
    assign = undefined
    if (!isMoved) return
    const rows = await rowsOrNone<Allocation>($tenant.get('ticket_allocation?active=true'))
    const former = rows.filter(({ ticket_no }) => ticket_no === ticket.tkt_id)
    const { failed } = await sendAll(former, ({ id }) => changeAllocation(id, { active: false }))
    if (failed.length) throw failed[0]!.error
  }

  /** Assigns the ticket automatically if its service has changed or no one has it. */
  async function assignAutomatically() {
    const { service } = entries()
    if (!service || !assignsAutomatically(service) || !(isMoved || needsPeople)) return
    assign ??= leastLoadedAssigner(ticket.id, candidatesOf(service, users(), null), true)
    isAssigned = true
    await assign()
  }

  const service = () => entries().form.service_id
  return resumable([
    { failure: 'The ticket was not saved.', sends: entries, run: storeTicket },
    {
      failure: 'The ticket is saved, but its previous assignees still have it.',
      sends: service,
      run: endFormer,
    },
    { failure: 'The ticket is saved, but not assigned.', sends: service, run: assignAutomatically },
  ])
}

/**
 * Returns the department of the chosen category. If an inactive category was not changed, the ticket keeps
 * its department.
 */
async function departmentOf({ form, department_id }: Entries, now: ReadTicket) {
  if (department_id !== undefined) return department_id
  if (sameId(form.service_category_id, now.service_category_id)) return now.department_id
  const { data } = await $tenant.get<{ data: StoredCategory }>(
    path`service_category/${form.service_category_id}`,
  )
  return data.data.department
}

/** Adds the edit to the history of the ticket. The server only records the events that a request names. */
function updateTicketHistory({ id, tkt_id, raised_date }: Ticket, changed: Partial<Ticket>) {
  const ticket_history = {
    ticket_id: id,
    ...changed,
    raised_date: raised_date?.slice(0, 10) ?? '',
    history_status: 'Ticket Edited',
    created_by: session.text('USER_ID'),
    tkt_id,
    entity: session.text('ENTITY_ID'),
  }
  $tenant.post('ticket_history', { ticket_history }).catch((error) => logFailure('Ticket history', error))
}
