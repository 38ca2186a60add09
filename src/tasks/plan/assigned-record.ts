import { $tenant } from '@/frame/requests/http'
import { currentOrigin } from '@/frame/session/origin'
import { session } from '@/frame/session/session'
import type { Step } from '@/kit/requests/chain'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { toIds, type Id } from '@/kit/values/ids'
import type { ChecklistType } from '../checklists/checklist'
import { reportingLine, type ReportingPerson } from '@/late-work/escalation/escalation-rows'
import { daysOffOf, type DaysOff, type Holiday, type WeekOff } from './days-off'
import type { StoredPlan } from './plan'
import type { Work } from './work'

/** A task or subtask, as far as its plan and its people go. */
export interface AssignedRecord extends Partial<StoredPlan> {
  id: Id
  name?: string | null
  assignes: Id[] | null
  department_list: Id[] | null
  tbl_kpi_additions_id?: Id[] | null
  /** True or 1 when the task has subtasks. */
  subtask_status?: boolean | number | null
  /** Off once it is deleted. */
  active?: unknown
}

export interface People {
  assignes: Id[]
  department_list: Id[]
}

interface AssignedChecklist {
  templatename: ChecklistType
  assignees: Id[] | null
  department_list: Id[] | null
}

/** The task or subtask itself. */
export const addressOf = ({ task, subtask }: Work) =>
  subtask === undefined ? path`chcklist_tasks/${task}` : path`chcklist_subtasks/${subtask}`

/** Its fields as they are written. */
export const wrapped = ({ subtask }: Work, fields: object) => ({
  [subtask === undefined ? 'chcklist_tasks' : 'chcklist_sub_tasks']: fields,
})

export const readRecord = async <Record = AssignedRecord>(work: Work) =>
  (await $tenant.get<{ data: Record }>(addressOf(work))).data.data

export const putFields = (work: Work, fields: Partial<AssignedRecord>, { user } = currentOrigin()) =>
  $tenant.put(addressOf(work), wrapped(work, { updated_by: user, ...fields }))

/** Tells a task that it has subtasks now. */
export const markStep = ({ checklist, task }: Work, after: string, origin = currentOrigin()): Step => ({
  failure: `${after}, but its task does not show it yet.`,
  run: () => putFields({ checklist, task }, { subtask_status: true }, origin),
})

export const readSubtasks = async (task: Id) =>
  listOf<AssignedRecord>(await $tenant.get(path`chcklist_subtasks/${task}/subtasks?active=true`))

/** Those that have been deleted too. */
export const readAllSubtasks = async (task: Id) =>
  listOf<AssignedRecord>(await $tenant.get(path`chcklist_subtasks/${task}/subtasks`))

/** What stands when a plan or its people are to be changed. */
export interface Background {
  type: ChecklistType
  record: AssignedRecord
  /** Those of the checklist, in whose place the people of a role-based task can stand. */
  checklistPeople: People
  line: ReadonlyMap<string, Id | null>
  daysOff: DaysOff
}

export async function readBackground(work: Work, { entity } = currentOrigin()): Promise<Background> {
  const [users, holidays, weekOffs, checklists, record] = await Promise.all([
    $tenant.get(path`users?active=true&entity_id=${entity}`).then(listOf<ReportingPerson>),
    $tenant.get(path`holiday?active=true&entity_id=${entity}`).then(listOf<Holiday>),
    $tenant.get(path`/weekoff?active=true&entity_id=${entity}`).then(listOf<WeekOff>),
    $tenant.get(path`chcklistmasters/${work.checklist}/view`).then(listOf<AssignedChecklist>),
    readRecord(work),
  ])
  const [checklist] = checklists
  if (!checklist || !record) throw new Error('The checklist or its task is missing')
  return {
    type: checklist.templatename,
    record,
    checklistPeople: {
      assignes: toIds(checklist.assignees),
      department_list: toIds(checklist.department_list),
    },
    line: reportingLine(users),
    daysOff: daysOffOf(session.text('BRANCH_ID'), holidays, weekOffs),
  }
}

/** Who does the work: a role-based task without people of its own is done by those of its checklist. */
export function peopleOf(record: AssignedRecord, { type, checklistPeople }: Background): People {
  const own = { assignes: toIds(record.assignes), department_list: toIds(record.department_list) }
  return type === 'responsibility' && own.assignes.length === 0 ? checklistPeople : own
}
