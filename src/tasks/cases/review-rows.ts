import { sameId, toIds, type Id } from '@/kit/values/ids'
import type { CaseRow } from './case-records'
import type { CaseSubtask, CaseTask, Expected, ExpectedTask } from './expected-dates'

/** A piece of work of a case that is about to begin: its people can be taken off before anything is stored. */
export interface ReviewRow extends CaseRow {
  key: string
  task_name: string
  subtask_name: string
  /** Those named in the checklist who still work here. */
  offered: { id: Id; name: string }[]
}

interface User {
  id: Id
  name: string
}

/** One row for each task without subtasks, and for each subtask of the others. */
export function reviewRows(tasks: readonly ExpectedTask[], users: readonly User[]): ReviewRow[] {
  const row = (
    task: ExpectedTask,
    work: Expected<CaseTask | CaseSubtask>,
    subtask?: CaseSubtask,
  ): ReviewRow => {
    const named = new Set(toIds(work.assignes).map(String))
    const offered = users.filter(({ id }) => named.has(String(id))).map(({ id, name }) => ({ id, name }))
    return {
      key: `${task.id} ${subtask?.id ?? ''}`,
      task: task.id,
      subtask: subtask?.id ?? null,
      task_name: task.name,
      subtask_name: subtask?.name ?? '',
      offered,
      assignes: toIds(work.assignes).filter((id) => offered.some((user) => sameId(user.id, id))),
      expected_date: work.expected.date,
      expected_time: work.expected.time,
    }
  }
  return tasks.flatMap((task) =>
    task.subtasks.length ? task.subtasks.map((subtask) => row(task, subtask, subtask)) : [row(task, task)],
  )
}

/** Says which tasks nobody will do; empty when all have people. */
export function unmanned(rows: readonly ReviewRow[]): string {
  const names = rows
    .filter(({ assignes }) => assignes.length === 0)
    .map(({ subtask_name, task_name }) => subtask_name || task_name)
  return names.length ? `No one is assigned to: ${names.join(', ')}` : ''
}
