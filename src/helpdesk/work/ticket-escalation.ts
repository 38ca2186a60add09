import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { dayjs, readTimeStamp, STORED_DATE } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { escalationsOf, reportingLine, type ReportingPerson } from '@/late-work/escalation/escalation-rows'
import { isOn } from '@/kit/values/switches'
import { readSetUp } from '@/late-work/escalation/scenario'
import type { Ticket } from '../tickets/ticket'
import { activeRows } from './allocation-rows'

const CLOCK = 'HH:mm:ss'

/** Saves who is alerted if a ticket is not closed in time. If that fails, the assignment is still valid. */
export async function applyEscalation(
  ticket: Ticket,
  assignees: readonly Id[],
  users: readonly ReportingPerson[],
) {
  const due = readTimeStamp(ticket.excepted_close_date)
  if (!due) return
  try {
    const setUp = await readSetUp('ES009')
    if (!setUp || !isOn(setUp.esclation_config)) return
    const rule = { levels: setUp.esclation_details ?? [], exempt: setUp.users }
    const base = { date: due.format(STORED_DATE), time: due.format(CLOCK) }
    const line = reportingLine(users)
    const now = dayjs()
    const trigger = assignees.flatMap((user_id) =>
      escalationsOf(user_id, rule, line, base).map((escalation) => ({
        ticket_id: ticket.id,
        user_id,
        reporting_id: escalation.reporting_id,
        end_date: base.date,
        end_time: base.time,
        start_date: now.format(STORED_DATE),
        start_time: now.format(CLOCK),
        created_by: session.text('USER_ID'),
        esclation_date: escalation.esclation_date,
        esclation_time: escalation.esclation_time,
        sub_domain: `cmp_${session.text('domain')}`,
      })),
    )
    if (trigger.length) await $tenant.post('esclationtriggerbulk', { trigger })
  } catch (error) {
    logFailure('Escalation of a ticket', error)
  }
}

/** Ends the alerts about these people's parts of a ticket. If one cannot be ended, the others still are. */
export async function clearTriggers(ticket: Id, people: readonly Id[]) {
  const found = await sendAll(people, (user) =>
    rowsOrNone<{ id: Id }>($tenant.get(path`esclationtriggerTicket/${user}/${ticket}`)),
  )
  const triggers = found.done.flatMap(({ answer }) => answer)
  const ended = await sendAll(triggers, ({ id }) => $tenant.put(path`esclationtrigger/${id}/inactivate`, {}))
  for (const { error } of [...found.failed, ...ended.failed]) logFailure('Alerts of a ticket', error)
}

/** Ends all alerts about a cancelled ticket. Its assignees are taken from its parts: some lists leave them out. */
export async function endEscalation({ id, tkt_id }: Pick<Ticket, 'id' | 'tkt_id'>) {
  try {
    const people = (await activeRows(tkt_id)).map(({ assigned_to }) => assigned_to)
    await clearTriggers(id, [...new Set(people)])
  } catch (error) {
    logFailure('Alerts of a ticket', error)
  }
}
