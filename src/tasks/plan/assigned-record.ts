import { $tenant } from '@/frame/requests/http'
import { currentOrigin } from '@/frame/session/origin'
import { session } from '@/frame/session/session'
import type { Step } from '@/kit/requests/chain'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { toIds, type Id } from '@/kit/values/ids'
import type { ChecklistType } from '../checklists/checklist'
import { reportingLine, type ReportingPerson } from '@/late-work/escalation/escalation-rows'
import { daysOffOf, type DaysOff, type Holiday, type WeekOff } from './days-off'
import type { StoredPlan } from './plan'
import type { Work } from './work'

/** The fields of a task or subtask that concern its plan and its assignees. */
export interface AssignedRecord extends Partial<StoredPlan> {
  id: Id
  name?: string | null
  assignes: Id[] | null
  department_list: Id[] | null
  tbl_kpi_additions_id?: Id[] | null
  form_name?: string | null
  /** Whether the task has subtasks, as true or 1. */
  subtask_status?: boolean | number | null
  /** Turned off when the record is deleted. */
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

export const addressOf = ({ task, subtask }: Work) =>
  subtask === undefined ? path`chcklist_tasks/${task}` : path`chcklist_subtasks/${subtask}`

/** Wraps the fields in the key that the server expects. */
export const wrapped = ({ subtask }: Work, fields: object) => ({
  [subtask === undefined ? 'chcklist_tasks' : 'chcklist_sub_tasks']: fields,
})

export const readRecord = async <Record = AssignedRecord>(work: Work) =>
  (await $tenant.get<{ data: Record }>(addressOf(work))).data.data

export const putFields = (work: Work, fields: Partial<AssignedRecord>, { user } = currentOrigin()) =>
  $tenant.put(addressOf(work), wrapped(work, { updated_by: user, ...fields }))

/** Returns the step that marks a task as having subtasks. */
export const markStep = ({ checklist, task }: Work, after: string, origin = currentOrigin()): Step => ({
  failure: `${after}, but its task does not show it yet.`,
  run: () => putFields({ checklist, task }, { subtask_status: true }, origin),
})

export const readSubtasks = (task: Id) =>
  rowsOrNone<AssignedRecord>($tenant.get(path`chcklist_subtasks/${task}/subtasks?active=true`))

/** Loads the subtasks of a task, including deleted ones. */
export const readAllSubtasks = (task: Id) =>
  rowsOrNone<AssignedRecord>($tenant.get(path`chcklist_subtasks/${task}/subtasks`))

/** The data that is needed to change a plan or its assignees. */
export interface Background {
  type: ChecklistType
  record: AssignedRecord
  /** The assignees of the checklist, who do the tasks of a role-based checklist by default. */
  checklistPeople: People
  line: ReadonlyMap<string, Id | null>
  /** The days off of the user's branch. */
  daysOff: DaysOff
  /** Returns the days off of a person's branch, or of the user's if theirs is unknown. */
  daysOffFor: (person: Id) => DaysOff
}

interface Placed {
  id: Id
  branch_id?: Id | null
}

/** Loads the active users, with their heads and branches, and the days off of these branches. */
export async function readPeople(
  { entity } = currentOrigin(),
): Promise<Pick<Background, 'line' | 'daysOff' | 'daysOffFor'>> {
  const [users, holidays, weekOffs] = await Promise.all([
    $tenant.get(path`users?active=true&entity_id=${entity}`).then(listOf<ReportingPerson & Placed>),
    rowsOrNone<Holiday>($tenant.get(path`holiday?active=true&entity_id=${entity}`)),
    rowsOrNone<WeekOff>($tenant.get(path`/weekoff?active=true&entity_id=${entity}`)),
  ])
  const branches = new Map(users.map(({ id, branch_id }) => [String(id), branch_id]))
  const own = session.text('BRANCH_ID')
  return {
    line: reportingLine(users),
    daysOff: daysOffOf(own, holidays, weekOffs),
    daysOffFor: (person) => daysOffOf(branches.get(String(person)) || own, holidays, weekOffs),
  }
}

export async function readBackground(work: Work, origin = currentOrigin()): Promise<Background> {
  const [people, checklists, record] = await Promise.all([
    readPeople(origin),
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
    ...people,
  }
}

/** Returns the checklist's assignees if it is role-based and the task has none of its own yet. */
export const inheritedPeople = ({ assignes }: AssignedRecord, { type, checklistPeople }: Background) =>
  type === 'responsibility' && toIds(assignes).length === 0 && checklistPeople.assignes.length > 0
    ? checklistPeople
    : undefined

/** Returns who does the work. */
export const peopleOf = (record: AssignedRecord, known: Background): People =>
  inheritedPeople(record, known) ?? {
    assignes: toIds(record.assignes),
    department_list: toIds(record.department_list),
  }
