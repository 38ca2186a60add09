import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { restoreBlanks } from '@/kit/forms/restore-blanks'
import { fingerprint } from '@/kit/forms/unsaved'
import { resumable } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'
import type { StoredCategory } from '../services/category'
import { activeRows } from '../work/allocation-rows'
import { leastLoadedAssigner } from './least-loaded'
import { listedTicket } from './listed-tickets'
import { changedByOthers, isRemembered } from './shared-ticket'
import { slaText } from './sla-due'
import type { ReadTicket, Ticket } from './ticket'
import {
  assignsAutomatically,
  candidatesOf,
  formOfTicket,
  type ListedService,
  type TicketForm,
} from './ticket-form'
import { changeAllocation, changeTicket, updateTicketHistory } from './ticket-writes'

export const isOver = ({ ticket_status }: Ticket) => ['Closed', 'Cancelled'].includes(ticket_status ?? '')

/** The fields that lists do not contain. All but the files depend on the service. */
const UNLISTED = ['file_details', 'service_dept', 'person_incharge', 'excepted_response_date'] as const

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
        // What is only remembered may have been changed elsewhere since, so it is not sent back.
        if (isRemembered(ticket))
          for (const field of isMoved ? UNLISTED.slice(0, 1) : UNLISTED)
            if (fingerprint(merged[field]) === fingerprint(shown[field])) delete fields[field]
        await changeTicket('changed', ticket.id, fields)
        updateTicketHistory('Ticket Edited', ticket, changed)
      },
    })

  async function endFormer() {
    assign = undefined
    if (!isMoved) return
    const { failed } = await sendAll(await activeRows(ticket.tkt_id), ({ id }) =>
      changeAllocation(id, { active: false }),
    )
    if (failed.length) throw failed[0]!.error
  }

  /** Assigns the ticket automatically if its service has changed or no one has it. */
  async function assignAutomatically() {
    const { service } = entries()
    if (!service || !assignsAutomatically(service) || !(isMoved || needsPeople)) return
    assign ??= leastLoadedAssigner(ticket, candidatesOf(service, users(), null), true)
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
 * Returns the department of a newly chosen category. Otherwise the ticket keeps its own, which may be a
 * different one.
 */
async function departmentOf({ form, department_id }: Entries, now: ReadTicket) {
  if (sameId(form.service_category_id, now.service_category_id)) return now.department_id
  if (department_id !== undefined) return department_id
  const { data } = await $tenant.get<{ data: StoredCategory }>(
    path`service_category/${form.service_category_id}`,
  )
  return data.data.department
}
