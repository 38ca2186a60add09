import { syncReportRows } from '@/analytics/report-sync'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { Step } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { rowsOrNone } from '@/kit/requests/list-of'
import { dayjs, now, readTimeStamp, STORED_DATE, today } from '@/kit/values/dates'
import { logFailure } from '@/kit/requests/log'
import type { ReportingPerson } from '@/late-work/escalation/escalation-rows'
import type { Id } from '@/kit/values/ids'
import { readActiveRecords } from '@/frame/requests/record-list'
import { listTickets } from '../tickets/listed-tickets'
import { findCategory, findService } from '../tickets/shared-ticket'
import { slaText } from '../tickets/sla-due'
import type { Allocation, ReadTicket, Ticket } from '../tickets/ticket'
import { storedMoment } from '../tickets/ticket-form'
import { createTicket } from '../tickets/ticket-writes'
import { allocationAdder } from '../work/allocation-rows'
import { finishOf } from '../work/closing-rule'
import { applyEscalation } from '../work/ticket-escalation'

/** Returns the copy of a rejected ticket, for the same people and with the same closing date. */
const forwardedCopy = (ticket: Ticket, tkt_id: string, user: Id, assigned_date: string): Partial<Ticket> => ({
  tkt_id,
  department_id: ticket.department_id,
  subdepartment_id: ticket.subdepartment_id,
  service_id: ticket.service_id,
  service_category_id: ticket.service_category_id,
  description: ticket.description,
  assigned_to: ticket.assigned_to,
  assigned_by: ticket.assigned_by,
  assigned_dept: ticket.assigned_dept,
  assigned_date,
  person_incharge: ticket.person_incharge,
  sla: ticket.sla,
  excepted_close_date: storedMoment(ticket.excepted_close_date),
  forward_flag: 'Forward',
  raised_by: user,
  created_by: user,
  raised_date: today(),
  ticket_status: 'Assigned',
  entity: session.number('ENTITY_ID') ?? undefined,
  parent_ticket_id: ticket.id,
})

/** Adds the department and the SLA to a ticket from a list that lacks them. */
async function completed(ticket: Ticket): Promise<Ticket> {
  if (ticket.department_id !== undefined && ticket.sla !== undefined) return ticket
  const [category, service] = await Promise.all([
    findCategory(ticket.service_category_id),
    findService(ticket.service_id),
  ])
  const known = service ? slaText(service.sla_reslove_tme) : null
  const { department_id = category?.department ?? null, sla = known } = ticket
  return { ...ticket, department_id, sla }
}

type Part = Omit<Allocation, 'id'>

/** Returns an assignee's part of the copy, not finished yet. Named tasks are not copied. */
const copiedRow = (row: Part, copy: CopiedTicket): Part => ({
  ticket_no: copy.tkt_id,
  ticket_id: copy.id,
  assigned_to: row.assigned_to,
  assigned_status: row.assigned_status,
  sequence_status: row.sequence_status,
  sequence_order: row.sequence_order,
  expected_closure_date: row.expected_closure_date,
  ticket_expected_close_date: storedMoment(row.ticket_expected_close_date),
  entity: session.text('ENTITY_ID'),
})

type CopiedTicket = Pick<Ticket, 'id' | 'tkt_id'>

async function findCopies(ticket: Ticket, number: string): Promise<CopiedTicket[]> {
  const from = readTimeStamp(ticket.closed_date)?.format(STORED_DATE) ?? today()
  const tickets = await listTickets<ReadTicket>({ from, to: today() })
  return tickets.filter(({ tkt_id }) => tkt_id === number)
}

/** Returns the copy of a rejected ticket if it exists. Only the people of the copy can see it. */
export const findCopy = async (ticket: Ticket, number: string): Promise<CopiedTicket | undefined> =>
  (await findCopies(ticket, number))[0]

/** Loads the parts that the assignees had of the rejected ticket. */
function formerParts(ticket_no: string): Promise<Part[]> {
  const params = { ticket_no, entity_id: session.text('ENTITY_ID') }
  return rowsOrNone($tenant.get('allocation_ticket/by_ticket_no?active=true', { params }))
}

/** Saves who is alerted if the repeated work is late. If that fails, the copy is still valid. */
async function escalate(ticket: Ticket, copy: CopiedTicket, parts: readonly Part[]) {
  // Finishing a ticket without a closing rule ends no alerts.
  if (!readTimeStamp(ticket.excepted_close_date)?.isAfter(dayjs()) || finishOf(parts) === 'atOnce') return
  try {
    const users = await readActiveRecords<ReportingPerson>('users')
    await applyEscalation({ ...ticket, ...copy }, ticket.assigned_to ?? [], users)
  } catch (error) {
    logFailure('Escalation of a ticket', error)
  }
}

/** Returns the steps that create the copy of a rejected ticket and give all assignees their part again. */
export function copySteps(ticket: Ticket, number: string, done: () => unknown): Step[] {
  const create = createOnce({
    find: () => findCopies(ticket, number),
    // The number of the copy is unique.
    known: () => [],
    create: (copy: Partial<Ticket>) => createTicket('forwarded', copy),
  })
  // The same for each attempt, because a copy with other data would be created in addition.
  const assigned_date = now()
  let copy: CopiedTicket
  let former: Part[] = []
  let parts: (() => Promise<unknown>)[] | undefined
  return [
    {
      failure: `${ticket.tkt_id} is closed, but its copy ${number} was not created.`,
      async run() {
        const whole = await completed(ticket)
        copy = await create(forwardedCopy(whole, number, session.text('USER_ID'), assigned_date))
        syncReportRows('Tickets', copy.id)
      },
    },
    {
      failure: `${number} was created, but some people do not have their part of it yet.`,
      async run() {
        if (!parts) {
          former = await formerParts(ticket.tkt_id)
          parts = former.map((row) => {
            const add = allocationAdder()
            return () => add(copiedRow(row, copy))
          })
        }
        for (const add of parts) await add()
        void escalate(ticket, copy, former)
        await done()
      },
    },
  ]
}
