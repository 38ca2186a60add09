import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { logFailure } from '@/kit/requests/log'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { toIds, type Id } from '@/kit/values/ids'
import {
  escalationsOf,
  reportingLine,
  type EscalationLevel,
  type ReportingPerson,
} from '@/late-work/escalation/escalation-rows'
import { isOn } from '@/kit/values/switches'
import { readSetUp } from '@/late-work/escalation/scenario'
import { clearCaseAlerts } from '../plan/clear-alerts'
import type { CaseDraft, CaseRow } from './case-records'
import type { CaseTaskRow } from './case-rows'

/** How late tasks of cases escalate. */
export interface CaseEscalation {
  levels: EscalationLevel[]
  /** People the scenario leaves out. Only some screens respect this, and only for subtasks. */
  exempt: Id[] | null
}

export const readCaseUsers = async () =>
  listOf<ReportingPerson & { name: string }>(
    await $tenant.get(path`/users?active=true&entity_id=${session.text('ENTITY_ID')}`),
  )

export async function get_scenarioscheck(): Promise<CaseEscalation | null> {
  try {
    const setUp = await readSetUp('ES001')
    return setUp && isOn(setUp.esclation_config)
      ? { levels: setUp.esclation_details ?? [], exempt: setUp.users }
      : null
  } catch (error) {
    logFailure('Escalation of cases', error)
    return null
  }
}

interface Scope {
  checklist: Id
  instance: Id
  draft: CaseDraft
  escalation: CaseEscalation | null
  users: readonly ReportingPerson[]
  /** Whether people left out by the scenario get no escalations for subtasks. */
  exemptsSubtasks: boolean
}

/** Saves who is alerted if a task of the new case is late. */
export async function tiggerinstancebasedtask(
  row: CaseRow,
  { checklist, instance, draft, escalation, users, exemptsSubtasks }: Scope,
) {
  if (!escalation) return
  const line = reportingLine(users)
  const rule = {
    levels: escalation.levels,
    exempt: exemptsSubtasks && row.subtask !== null ? escalation.exempt : null,
  }
  const base = { date: row.expected_date, time: row.expected_time }
  const trigger = row.assignes.flatMap((user_id) =>
    escalationsOf(user_id, rule, line, base).map((escalated) => ({
      sub_domain: `cmp_${session.text('domain')}`,
      user_id,
      task_id: row.task,
      ...(row.subtask !== null && { subtask_id: row.subtask }),
      created_by: session.text('USER_ID'),
      frequency: 'casebased',
      start_date: draft.start_date,
      checklist_id: checklist,
      case_instance_id: instance,
      event_description: draft.particulars,
      ...escalated,
    })),
  )
  if (trigger.length) await $tenant.post('esclationtriggerbulk', { trigger })
}

interface MovedTask {
  row: Pick<CaseTaskRow, 'checklist_tasks_id' | 'checklist_subtasks_id' | 'assignes'>
  expected_date: string
  expected_time: string
}

/**
 * Moves the alerts about tasks of a case to their new dates, so that no one is alerted about work that is not
 * due yet. If that fails, the dates are still valid.
 */
export async function moveCaseAlerts(
  moved: readonly MovedTask[],
  case_: Pick<Scope, 'checklist' | 'instance' | 'draft'>,
) {
  if (!moved.length) return
  try {
    const escalation = await get_scenarioscheck()
    if (!escalation) return
    const scope = { ...case_, escalation, users: await readCaseUsers(), exemptsSubtasks: true }
    for (const { row, expected_date, expected_time } of moved) {
      const [task, subtask] = [row.checklist_tasks_id, row.checklist_subtasks_id || null]
      await clearCaseAlerts({ task, subtask }, case_.instance)
      const assignes = toIds(row.assignes)
      await tiggerinstancebasedtask({ task, subtask, assignes, expected_date, expected_time }, scope)
    }
  } catch (error) {
    logFailure('Alerts of a case', error)
  }
}
