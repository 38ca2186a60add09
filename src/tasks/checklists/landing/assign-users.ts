import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/requests'
import type { Id } from '@/kit/values/ids'
import type { AssignedRecord, People } from '../../plan/assigned-record'
import { postOccurrences } from '../../plan/run-assignment'

type Task = AssignedRecord & { active?: boolean | null }

/** The first time at which somebody has to do a task of a role-based checklist. */
const occurrence = (task: Task, users_id: Id) => ({
  users_id,
  start_time: task.start_time?.[0],
  end_time: task.end_time?.[0],
  start_date: task.start_date?.[0],
  end_date: task.end_date?.[0],
  checklist_tasks_id: task.id,
  created_by: session.text('USER_ID'),
  frequency: task.frequency,
  occurance: task.occurance,
  entity: session.text('ENTITY_ID'),
})

/**
 * Gives all tasks of a role-based checklist to its people, and those that are planned and not deleted into their lists.
 * Answers what was not done, in words to be shown.
 */
export async function handToTasks(checklist: Id, { assignes, department_list }: People): Promise<string[]> {
  const answer = await $tenant.get(path`/chcklist_tasks/${checklist}/tasks`)
  const tasks = listOf<Task>(answer)
  const fields = { assignes, updated_by: session.text('USER_ID'), department_list }
  const { failed } = await sendAll(tasks, ({ id }) =>
    $tenant.put(path`chcklist_tasks/${id}`, { chcklist_tasks: fields }),
  )
  const due = tasks.filter(({ active, frequency }) => active !== false && frequency)
  const problems = await postOccurrences(
    due.flatMap((task) => assignes.map((person) => occurrence(task, person))),
  )
  if (failed.length) problems.unshift(`${failed.length} of ${tasks.length} tasks were not assigned`)
  return problems
}
