import { screen_auth } from '@/frame/session/rights'
import { fewNames } from '@/kit/requests/partly-saved'
import { sameId, toIds, type Id } from '@/kit/values/ids'
import { isTaskOf, type CaseRow, type CreatedTask } from './case-records'
import { hasSla, type CaseSubtask, type CaseTask, type Expected, type ExpectedTask } from './expected-dates'

/** A task or subtask of a new case. Some screens let the user remove assignees before the case is saved. */
export interface ReviewRow extends CaseRow {
  key: string
  task_name: string
  subtask_name: string
  /** The assignees in the checklist or the replaced case who are still active users. */
  offered: { id: Id; name: string }[]
  hasSla: boolean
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
      hasSla: hasSla(work),
    }
  }
  return tasks.flatMap((task) =>
    task.subtasks.length ? task.subtasks.map((subtask) => row(task, subtask, subtask)) : [row(task, task)],
  )
}

const namesOf = (rows: readonly ReviewRow[]) =>
  fewNames(rows.map(({ subtask_name, task_name }) => subtask_name || task_name))

const mayEditChecklist = () => screen_auth('SCN_CHCK_MY_CHECKLIST', 'edit_screen')

/**
 * Returns a message that names the tasks without assignees, or an empty string. The remedy follows if the
 * checklist assigns no one to one of them, and the user can change that.
 */
export function missingAssignees(rows: readonly ReviewRow[], remedy: string): string {
  const missing = rows.filter(({ assignes }) => assignes.length === 0)
  if (!missing.length) return ''
  const isRemedied = mayEditChecklist() && missing.some(({ offered }) => offered.length === 0)
  return `No one is assigned to: ${namesOf(missing)}${isRemedied ? `. ${remedy}` : ''}`
}

/**
 * Returns a message that names the tasks without an SLA. Returns an empty string if there are none, or if the
 * user cannot set one.
 */
export function missingSlas(rows: readonly ReviewRow[]): string {
  const missing = rows.filter((row) => !row.hasSla)
  if (!missing.length || !mayEditChecklist()) return ''
  return `No SLA, so due as soon as the case begins: ${namesOf(missing)}. Use "Set SLA" in the checklist first.`
}
