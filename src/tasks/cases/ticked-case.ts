import { $tenant } from '@/frame/requests/http'
import { openingLines } from '@/kit/answers/answer-lines'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { sameId, type Id } from '@/kit/values/ids'
import { clearCaseAlerts } from '../plan/clear-alerts'
import { expectRunning, type CaseInstance } from './case-records'
import { latestRows, type CaseTaskRow } from './case-rows'
import { pageHost, patchCase } from './save-case'

export interface TickGroup {
  task: Id
  name: string
  /** Whether the group has a heading. A task without subtasks is a single row and needs none. */
  isGroup: boolean
  rows: CaseTaskRow[]
}

/** Groups the rows by the tasks of the checklist, in their order. Rows of removed tasks come last. */
export function tickGroups(
  tasks: readonly { id: Id; name: string; subtask_status?: unknown }[],
  rows: readonly CaseTaskRow[],
): TickGroup[] {
  const left = rows.filter((row) => !tasks.some(({ id }) => sameId(id, row.checklist_tasks_id)))
  const groups = tasks
    .map(({ id, name, subtask_status }) => ({
      task: id,
      name,
      isGroup: Number(subtask_status) === 1,
      rows: rows.filter((row) => sameId(row.checklist_tasks_id, id)),
    }))
    .filter(({ rows }) => rows.length > 0)
  return [
    ...groups,
    ...left.map((row) => ({ task: `left ${row.id}`, name: row.name, isGroup: false, rows: [row] })),
  ]
}

/** Returns the status of a case, depending on how many of its tasks are ticked. */
function statusByTicks(ticked: number, all: number) {
  if (ticked === 0) return 'In Completed'
  return ticked === all ? 'Completed' : 'Partially Completed'
}

/** Returns the function that saves the ticked tasks. It returns the names of those that were not saved. */
export function tickSaver(instance: CaseInstance, checklist: Id) {
  const written = new Set<string>()

  return async function saveTicks(shown: readonly CaseTaskRow[]): Promise<string[]> {
    await expectRunning(instance, checklist)
    const rows = await latestRows(instance.id, shown, written)
    const ticked = rows.filter(({ isMarked }) => isMarked)
    await patchCase(instance, statusByTicks(ticked.length, rows.length), pageHost, {})
    const { failed } = await sendAll(
      ticked.filter(({ isStored }) => !isStored),
      async ({ id, users_id, remarks, completion_date, form_data, completed_form_data, ...row }) => {
        written.add(String(id))
        const part = { task: row.checklist_tasks_id, subtask: row.checklist_subtasks_id }
        await clearCaseAlerts(part, instance.id).catch((error) => logFailure('Alerts of a case', error))
        await $tenant.put(path`casebased_tasks/${id}`, {
          casebased_task: {
            users_id,
            remarks,
            completion_date: `${completion_date} 00:00:00`,
            status: 'completed',
            ...(openingLines({ form_data }).length && { completed_form_data }),
          },
        })
      },
    )
    if (failed.length) {
      const status = statusByTicks(ticked.length - failed.length, rows.length)
      await patchCase(instance, status, pageHost, {}, true)
    }
    return failed.map(({ item }) => item.name)
  }
}
