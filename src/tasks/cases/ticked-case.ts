import { $tenant } from '@/frame/http'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/requests'
import { sameId, type Id } from '@/kit/values/ids'
import type { CaseInstance } from './case-records'
import { withClosedMeanwhile, type CaseTaskRow } from './case-rows'
import { pageHost, patchCase } from './save-case'

export interface TickGroup {
  task: Id
  name: string
  /** Stands over several rows; a task without subtasks is its own row. */
  isGroup: boolean
  rows: CaseTaskRow[]
}

/** The rows by the tasks of the checklist, in their order; last those whose task has left the checklist since. */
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

/** What a case is called by how many of its tasks are ticked. */
export function statusByTicks(ticked: number, all: number) {
  if (ticked === 0) return 'In Completed'
  return ticked === all ? 'Completed' : 'Partially Completed'
}

/** Stores the ticks; answers the names of the tasks that were not stored. */
export async function saveTicks(instance: CaseInstance, shown: readonly CaseTaskRow[]): Promise<string[]> {
  const rows = await withClosedMeanwhile(instance.id, shown)
  const ticked = rows.filter(({ isMarked }) => isMarked)
  await patchCase(instance, statusByTicks(ticked.length, rows.length), pageHost, {})
  const { failed } = await sendAll(ticked, (row) =>
    $tenant.put(path`casebased_tasks/${row.id}`, {
      casebased_task: {
        users_id: row.users_id,
        remarks: row.remarks,
        completion_date: `${row.completion_date} 00:00:00`,
        status: 'completed',
      },
    }),
  )
  const open = failed.filter(({ item }) => !item.isStored)
  if (open.length) {
    await patchCase(instance, statusByTicks(ticked.length - open.length, rows.length), pageHost, {})
  }
  return open.map(({ item }) => item.name)
}
