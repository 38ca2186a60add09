import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { wasRefused } from '@/kit/requests/refusals'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { now, today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { clearEscalation } from './case-escalation'
import { expectRunning, type CaseInstance } from './case-records'
import { latestRows, type CaseTaskRow } from './case-rows'
import { savePlan, type ClosingWrite, type ShiftWrite, type TickedRow } from './save-plan'

/** What differs where cases are worked on. */
export interface CaseHost {
  /** Said when a marked row lacks its date, or none is marked. */
  incomplete: string
  /** Late tasks move the open ones below them, and are closed at the time of saving. */
  shifts: boolean
  /** The change of the case names its entity. */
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
) {
  const instance = {
    particulars,
    start_date,
    status,
    ...(namesEntity && { entity: session.text('ENTITY_ID') }),
    ...(status === 'Completed' && { completion_date: today(), ...completes }),
  }
  return $tenant.patch(path`case_instance/${id}`, { instance })
}

async function closeRow(instance: Id, { row, completion_date }: ClosingWrite<CaseTaskRow>) {
  const { checklist_tasks_id, checklist_subtasks_id, remarks, file_details, completed_form_data } = row
  await clearEscalation(instance, checklist_tasks_id, checklist_subtasks_id)
  await $tenant.put(path`casebased_tasks/${row.id}`, {
    casebased_task: { remarks, completion_date, file_details, status: 'completed', completed_form_data },
  })
}

/**
 * Writes the progress of a case: first the case, then what the user has marked in it. Answers the names of the tasks that
 * were not stored, which leave the case as it then really stands; null when there is nothing to save yet.
 */
export function caseSaver(instance: CaseInstance, host: CaseHost) {
  const written = new Set<string>()
  /** To when a late task has moved another one. */
  const moves = new Map<string, string>()
  const keyOf = ({ by, row }: ShiftWrite<CaseTaskRow>) => `${by.id} ${row.id}`
  const momentOf = ({ expected_date, expected_time }: TickedRow | ShiftWrite<CaseTaskRow>) =>
    `${expected_date} ${expected_time}`
  const planOf = (rows: readonly CaseTaskRow[]) =>
    savePlan(rows, host.shifts ? now().split(' ')[1]! : '00:00:00', host.shifts)

  return async function saveCase(shown: readonly CaseTaskRow[]): Promise<string[] | null> {
    if (!planOf(shown)) return null
    await expectRunning(instance)
    const rows = await latestRows(instance.id, shown, written)
    const plan = planOf(rows)
    // Somebody else has done it all.
    if (!plan) return []
    await patchCase(instance, plan.status, host)
    const closed = await sendAll(plan.closings, (closing) => {
      written.add(String(closing.row.id))
      return closeRow(instance.id, closing)
    })
    // What an earlier try has moved is not moved again.
    const due = plan.shifts.filter((shift) => moves.get(keyOf(shift)) !== momentOf(shift.row))
    const moved = await sendAll(due, (shift) => {
      const { row, expected_date, expected_time } = shift
      moves.set(keyOf(shift), momentOf(shift))
      return $tenant.put(path`casebased_tasks/${row.id}`, {
        casebased_task: { expected_date, expected_time },
      })
    })
    const [refused, unmoved] = [true, false].map((wanted) =>
      moved.failed.filter(({ error }) => wasRefused(error) === wanted).map(({ item }) => item.row.name),
    ) as [string[], string[]]
    // Late work is closed, whether its user may move what comes after it or not.
    if (refused.length)
      global_push_toast(
        'warning',
        `You do not have permission to move the expected dates of: ${refused.join(', ')}`,
      )
    const open = closed.failed.map(({ item }) => item.row.name)
    const isBegun = closed.done.length > 0 || rows.some(({ isStored }) => isStored)
    const reached = isBegun ? 'In Progress' : (instance.status ?? 'Just Added')
    if (open.length && plan.status !== reached) await patchCase(instance, reached, host)
    return [...open, ...unmoved]
  }
}
