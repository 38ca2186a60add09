import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { wasRejected } from '@/kit/requests/rejections'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { now, today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { clearCaseAlerts } from '../plan/clear-alerts'
import { moveCaseAlerts } from './case-escalation'
import { expectRunning, type CaseInstance } from './case-records'
import { latestRows, type CaseTaskRow } from './case-rows'
import { savePlan, type ClosingWrite, type ShiftWrite, type TickedRow } from './save-plan'

/** What differs between the screens that save cases. */
export interface CaseHost {
  /** Shown if nothing is marked, or a marked task has no date. */
  incomplete: string
  /** Whether a late task moves the open ones below it. Tasks are then closed at the current time of day. */
  shifts: boolean
  /** Whether changes to the case include its entity. */
  namesEntity: boolean
}

export const viewHost: CaseHost = {
  incomplete: 'Please Fill the Status and Completion Date',
  shifts: true,
  namesEntity: true,
}
export const pageHost: CaseHost = { incomplete: 'Fill the Fields', shifts: false, namesEntity: false }

export function patchCase(
  { id, particulars, start_date }: CaseInstance,
  status: string,
  { namesEntity }: CaseHost,
  completes = { updated_by: session.text('USER_ID') } as object,
  /** Whether an earlier request has completed the case by mistake. */
  isCorrection = false,
) {
  const instance = {
    particulars,
    start_date,
    status,
    ...(namesEntity && { entity: session.text('ENTITY_ID') }),
    ...(status === 'Completed' && { completion_date: today(), ...completes }),
    ...(isCorrection && { completion_date: null }),
  }
  return $tenant.patch(path`case_instance/${id}`, { instance })
}

async function closeRow(instance: Id, { row, completion_date }: ClosingWrite<CaseTaskRow>) {
  const { checklist_tasks_id, checklist_subtasks_id, remarks, file_details, completed_form_data } = row
  await clearCaseAlerts({ task: checklist_tasks_id, subtask: checklist_subtasks_id }, instance)
  await $tenant.put(path`casebased_tasks/${row.id}`, {
    casebased_task: { remarks, completion_date, file_details, status: 'completed', completed_form_data },
  })
}

/**
 * Returns the function that saves the status of a case and then closes the tasks the user has marked. It
 * returns the names of the tasks that were not saved, or null if nothing is marked or a date is missing. If
 * closing fails, the status of the case is corrected.
 */
export function caseSaver(instance: CaseInstance, checklist: Id, host: CaseHost) {
  const written = new Set<string>()
  /** The date to which a late task has moved another one, by the ids of both. */
  const moves = new Map<string, string>()
  const keyOf = ({ by, row }: ShiftWrite<CaseTaskRow>) => `${by.id} ${row.id}`
  const momentOf = ({ expected_date, expected_time }: TickedRow | ShiftWrite<CaseTaskRow>) =>
    `${expected_date} ${expected_time}`
  const planOf = (rows: readonly CaseTaskRow[]) =>
    savePlan(rows, host.shifts ? now().split(' ')[1]! : '00:00:00', host.shifts)

  return async function saveCase(shown: readonly CaseTaskRow[]): Promise<string[] | null> {
    if (!planOf(shown)) return null
    await expectRunning(instance, checklist)
    const rows = await latestRows(instance.id, shown, written)
    const plan = planOf(rows)
    // Someone else has closed the marked tasks in the meantime.
    if (!plan) return []
    await patchCase(instance, plan.status, host)
    const closed = await sendAll(plan.closings, (closing) => {
      written.add(String(closing.row.id))
      return closeRow(instance.id, closing)
    })
    // Skip tasks that an earlier attempt has already moved.
    const due = plan.shifts.filter((shift) => moves.get(keyOf(shift)) !== momentOf(shift.row))
    const moved = await sendAll(due, (shift) => {
      const { row, expected_date, expected_time } = shift
      moves.set(keyOf(shift), momentOf(shift))
      return $tenant.put(path`casebased_tasks/${row.id}`, {
        casebased_task: { expected_date, expected_time },
      })
    })
    void moveCaseAlerts(
      moved.done.map(({ item }) => item),
      { checklist, instance: instance.id, draft: instance },
    )
    const [refused, unmoved] = [true, false].map((wanted) =>
      moved.failed.filter(({ error }) => wasRejected(error) === wanted).map(({ item }) => item.row.name),
    ) as [string[], string[]]
    // A late task is closed even if the user may not move the tasks after it.
    if (refused.length)
      global_push_toast(
        'warning',
        `You do not have permission to move the expected dates of: ${refused.join(', ')}`,
      )
    const open = closed.failed.map(({ item }) => item.row.name)
    const isBegun = closed.done.length > 0 || rows.some(({ isStored }) => isStored)
    const reached = isBegun ? 'In Progress' : (instance.status ?? 'Just Added')
    if (open.length && plan.status !== reached) await patchCase(instance, reached, host, {}, true)
    return [...open, ...unmoved]
  }
}
