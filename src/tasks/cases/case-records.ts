import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { GREEN } from '@/kit/lists/status-colours'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { refreshed, stillListed } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'
import type { CaseTask } from './expected-dates'

export interface CaseInstance {
  id: Id
  particulars: string | null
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

/** Throws if the case has been replaced or inactivated since it was opened. */
export const expectRunning = (instance: CaseInstance, checklist: Id) =>
  refreshed(instance, () =>
    stillListed(
      async () =>
        listOf<CaseInstance>(await $tenant.get(path`case_instance/${checklist}/instance?active=true`)),
      instance,
      'This case has been replaced or inactivated in the meantime. Your entries are still here.',
    ),
  )

/** Whether no one has worked on the case yet. Only then can it be edited or inactivated. */
export const isFresh = ({ status }: CaseInstance) => status === 'Just Added'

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
