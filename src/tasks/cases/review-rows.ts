import { screen_auth } from '@/frame/session/rights'
import { sameId, toIds, type Id } from '@/kit/values/ids'
import { isTaskOf, type CaseRow, type CreatedTask } from './case-records'
import type { CaseSubtask, CaseTask, Expected, ExpectedTask } from './expected-dates'

/** A task or subtask of a new case. Some screens let the user remove assignees before the case is saved. */
export interface ReviewRow extends CaseRow {
  key: string
  task_name: string
  subtask_name: string
  /** The assignees in the checklist or the replaced case who are still active users. */
  offered: { id: Id; name: string }[]
}

interface User {
  id: Id
  name: string
}

/**
 * Returns a row for each subtask, and for each task without subtasks. People are assigned as in the replaced
 * case. Tasks that had no one there take the assignees of the checklist.
 */
export function reviewRows(
  tasks: readonly ExpectedTask[],
  users: readonly User[],
  replaced: readonly CreatedTask[] = [],
): ReviewRow[] {
  const active = (ids: readonly Id[]) => ids.filter((id) => users.some((user) => sameId(user.id, id)))
  const row = (
    task: ExpectedTask,
    work: Expected<CaseTask | CaseSubtask>,
    subtask?: CaseSubtask,
  ): ReviewRow => {
    const part = { task: task.id, subtask: subtask?.id ?? null }
    const before = active(toIds(replaced.find(isTaskOf(part))?.assignes))
    const planned = active(toIds(work.assignes))
    const named = new Set([...planned, ...before].map(String))
    const offered = users.filter(({ id }) => named.has(String(id))).map(({ id, name }) => ({ id, name }))
    return {
      key: `${task.id} ${subtask?.id ?? ''}`,
      ...part,
      task_name: task.name,
      subtask_name: subtask?.name ?? '',
      offered,
      assignes: before.length ? before : planned,
      expected_date: work.expected.date,
      expected_time: work.expected.time,
    }
  }
  return tasks.flatMap((task) =>
    task.subtasks.length ? task.subtasks.map((subtask) => row(task, subtask, subtask)) : [row(task, task)],
  )
}

/**
 * Returns a message that names the tasks without assignees, or an empty string. The remedy follows if the
 * checklist assigns no one to one of them, and the user can change that.
 */
export function missingAssignees(rows: readonly ReviewRow[], remedy: string): string {
  const missing = rows.filter(({ assignes }) => assignes.length === 0)
  if (!missing.length) return ''
  const names = missing.map(({ subtask_name, task_name }) => subtask_name || task_name)
  const mayAssign = screen_auth('SCN_CHCK_MY_CHECKLIST', 'edit_screen')
  const isRemedied = mayAssign && missing.some(({ offered }) => offered.length === 0)
  return `No one is assigned to: ${names.join(', ')}${isRemedied ? `. ${remedy}` : ''}`
}
