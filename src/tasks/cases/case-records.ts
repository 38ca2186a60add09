import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { GREEN } from '@/kit/lists/status-colours'
import { listOf, noneIfMissing, rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { refreshed, stillListed } from '@/kit/requests/shared-record'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import type { CaseTask } from './expected-dates'

export interface CaseInstance {
  id: Id
  particulars: string | null
  description?: string | null
  start_date: string | null
  status: string | null
  completion_date: string | null
  expected_completion_date?: string | null
  owner?: string | null
  completed_by?: string | null
  /** The number of tasks. Some responses wrap it in a list. */
  total_record?: number | number[] | null
  comp_record?: number | number[] | null
}

/** Whether the tasks are due on numbered days. People have these as ordinary tasks; the case itself has none. */
export const isByDayNumber = ({ particulars }: { particulars?: string | null }) => isBlank(particulars)

export const nameOfCase = ({ particulars, description }: CaseInstance) =>
  particulars || description || 'Case by day number'

/** Loads the active cases of a checklist. */
export const readCases = async (checklist: Id) =>
  listOf<CaseInstance>(await $tenant.get(path`case_instance/${checklist}/instance?active=true`))

const GONE = 'This case has been replaced or inactivated in the meantime.'

/** Throws if the case has been replaced or inactivated since it was opened. */
export const expectRunning = (instance: CaseInstance, checklist: Id) =>
  refreshed(instance, () =>
    stillListed(() => readCases(checklist), instance, `${GONE} Your entries are still here.`),
  )

/** Whether no one has worked on the case yet. Only then can it be edited or inactivated. */
export const isFresh = ({ status, comp_record }: CaseInstance) =>
  status === 'Just Added' && Number(countText(comp_record)) === 0

/**
 * Throws if someone has worked on a case since it was listed, because their work would be lost, or if it is
 * gone. `mayBeGone` allows that for retries: an earlier attempt may have inactivated it.
 */
export async function expectFresh(id: Id, checklist: Id, mayBeGone = false) {
  const now = (await noneIfMissing(readCases(checklist))).find((one) => sameId(one.id, id))
  if (!now && !mayBeGone) throw new FinalError(GONE)
  if (now && !isFresh(now))
    throw new FinalError('Someone has started to work on this case, so it can no longer be changed.')
}

export const inactivateCase = (id: Id) => $tenant.put(path`/case_instance/${id}/inactivate`, {})

const DARK_BLUE = { background: '#e6e8f5', color: '#1a237e' }
const ORANGE = { background: '#fde8e0', color: '#ad3509' }
const COLOURS = new Map([
  ['Completed', GREEN],
  ['In Progress', DARK_BLUE],
])
export const caseColours = (status: string) => COLOURS.get(status) ?? ORANGE

export const countText = (count: CaseInstance['total_record']) => String([count ?? 0].flat()[0] ?? 0)

/** What the user enters for a case: its date and what happened. */
export interface CaseDraft {
  start_date: string | null
  particulars: string | null
}

export const readCaseTasks = async (checklist: Id) =>
  listOf<CaseTask>(await $tenant.get(path`chcklist_tasks/${checklist}/tasks?active=true`))

/** A saved task of a case. */
export interface CreatedTask {
  id: Id
  assignes: Id[] | null
  checklist_tasks_id: Id
  checklist_subtasks_id: Id | null
  expected_date: string | null
  expected_time: string | null
}

/** Loads the tasks of a case. If creating it failed, it may have none. */
export const readCreatedTasks = (instance: Id) =>
  rowsOrNone<CreatedTask>($tenant.get(path`casebased_tasks/${instance}/casebse_id?active=true`))

/** Whether a saved task of a case belongs to this task or subtask of the checklist. */
export const isTaskOf =
  ({ task, subtask }: Pick<CaseRow, 'task' | 'subtask'>) =>
  ({ checklist_tasks_id, checklist_subtasks_id }: CreatedTask) =>
    sameId(checklist_tasks_id, task) && sameId(checklist_subtasks_id, subtask)

/** A task or subtask of a new case, with its assignees. */
export interface CaseRow {
  task: Id
  subtask: Id | null
  assignes: Id[]
  expected_date: string
  expected_time: string
}

export const storedRow = (row: CaseRow, instance: Id, checklist: Id) => ({
  assignes: row.assignes,
  checklist_tasks_id: row.task,
  checklist_subtasks_id: row.subtask,
  case_instance_id: instance,
  checklist_case_id: checklist,
  expected_date: row.expected_date,
  expected_time: row.expected_time,
  entity: session.text('ENTITY_ID'),
})
