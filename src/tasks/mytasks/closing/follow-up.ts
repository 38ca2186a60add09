import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { ifFound } from '@/kit/requests/rejections'
import { now } from '@/kit/values/dates'
import { sameId, toIds } from '@/kit/values/ids'
import { escalationsOf, reportingLine } from '@/late-work/escalation/escalation-rows'
import { isOn } from '@/kit/values/switches'
import type { EscalationSetUp } from '@/late-work/escalation/scenario'
import type { ClosingStatus } from '../../plan/occurrence'
import type { TaskClass } from '../due-class'
import type { ActiveUser } from '../items/surroundings'
import type { TaskItem } from '../items/task-item'
import type { NewOccurrence } from './post-next'

interface Escalating {
  /** The scenario for late tasks: null if it has no set-up, undefined if there is no such scenario. */
  setUp: EscalationSetUp | null | undefined
  /** Whether work also escalates for people the scenario excludes. */
  everybody?: boolean
  /** Whether to leave out alerts whose time has already passed. */
  onlyAhead?: boolean
}

/**
 * Saves who is alerted if the next occurrence is late. Returns false if the organisation has no escalation
 * scenario for tasks. No email about the closed work is sent then.
 */
export async function escalateNext(
  next: Omit<NewOccurrence, 'tbl_kpi_additions_id' | 'entity' | 'created_by'>,
  closed: Pick<TaskItem, 'checklist_id' | 'occurance'>,
  users: readonly ActiveUser[],
  { setUp, everybody = false, onlyAhead = false }: Escalating,
) {
  if (!setUp) return setUp === null
  if (!isOn(setUp.esclation_config)) return true
  const escalations = escalationsOf(
    next.users_id,
    { levels: setUp.esclation_details ?? [], exempt: everybody ? null : setUp.users },
    reportingLine(users),
    { date: next.start_date, time: next.end_time ?? next.start_time ?? '' },
  )
  const due = escalations.filter(
    ({ esclation_date, esclation_time }) => !onlyAhead || `${esclation_date} ${esclation_time}` > now(),
  )
  const trigger = due.map(({ reporting_id, ...moment }) => ({
    sub_domain: `cmp_${session.text('domain')}`,
    user_id: next.users_id,
    reporting_id,
    start_time: next.start_time,
    end_time: next.end_time,
    task_id: next.checklist_tasks_id,
    subtask_id: next.checklist_subtasks_id,
    checklist_id: closed.checklist_id,
    created_by: session.text('USER_ID'),
    frequency: next.frequency,
    occurance: closed.occurance,
    start_date: next.start_date,
    ...moment,
  }))
  if (trigger.length) await $tenant.post('esclationtriggerbulk', { trigger })
  return true
}

/** Requests the email about closed work. `fromEverybody` includes users whom the scenario excludes. */
export async function mailStatus(
  closed: TaskItem,
  status: ClosingStatus,
  status_delay: TaskClass,
  fromEverybody: boolean,
  setUp: Escalating['setUp'],
) {
  if (setUp === undefined) return
  const user = session.text('USER_ID')
  if (!fromEverybody && toIds(setUp?.users).some((id) => sameId(id, user))) return
  // The string "true" does not turn these emails on.
  if (setUp && Number(setUp.mail_config) !== 1) return
  const params = {
    status,
    checklist_name: closed.checklist_name,
    task_name: closed.task_name,
    loggedid: user,
    flags: closed.subtask_name ? 'SubTask' : 'Task',
    status_delay,
    start_date: closed.start_date,
  }
  // A 404 means that there is no one to notify.
  await ifFound($tenant.get('assigned_tasks_get/mail/send', { params }))
}
