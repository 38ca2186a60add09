import { session } from '@/frame/session/session'
import { toIds, type Id } from '@/kit/values/ids'
import { isDated, type DailyChoice, type StoredPlan } from './plan'
import { slotsOf } from './slots'
import type { Due } from './succession/steps'

/** A task of a checklist, or one of that task's subtasks. */
export interface Work {
  checklist: Id
  task: Id
  subtask?: Id
}

/** Who does a task or subtask, and when. */
export interface Assignment {
  work: Work
  plan: Partial<StoredPlan> & { tbl_kpi_additions_id?: Id[] | null }
  people: readonly Id[]
  /** Assignees who get nothing because they have left. */
  left?: readonly Id[]
  /** The plan and the assignees as they were when the form opened. */
  former?: Partial<StoredPlan> & { assignes?: Id[] | null }
  /**
   * The form's choice for daily plans, which some rows include whatever the frequency of their plan. If it is
   * undefined, the plan's own choice is used.
   */
  daily?: DailyChoice | null
}

/** Work that a person has just been given, and when it is first due. */
export interface BegunWork extends Pick<Assignment, 'work' | 'plan'> {
  person: Id
  due: Due
}

const idsOf = ({ task, subtask }: Work) => ({
  checklist_tasks_id: task,
  checklist_subtasks_id: subtask,
  created_by: session.text('USER_ID'),
})

/** Returns a schedule row for each person and each time of the plan. */
export const scheduleRows = ({ work, plan, people, daily }: Assignment) =>
  people.flatMap((person) =>
    slotsOf(plan).map((slot) => ({
      users_id: person,
      frequency: plan.frequency,
      occurance: (daily === undefined ? plan.occurance : daily) ?? undefined,
      ...slot,
      ...idsOf(work),
      checklist_id: work.checklist,
    })),
  )

/** Returns each person's first occurrence, at the first time of the plan. Only dated plans give it a date. */
export function firstOccurrences({ work, plan, people, daily }: Assignment) {
  const [slot] = slotsOf(plan)
  if (!slot) return []
  // Weekly subtasks also send the form's choice for daily plans.
  const choice = { Daily: plan.occurance, Weekly: work.subtask ? daily : undefined }[String(plan.frequency)]
  return people.map((person) => ({
    users_id: person,
    ...slot,
    frequency: plan.frequency,
    occurance: choice ?? undefined,
    ...idsOf(work),
  }))
}

/** Returns a person's occurrence at a given time of the plan. */
export const occurrenceOn = (due: Due, { work, plan }: Assignment, users_id: Id) => ({
  users_id,
  ...due,
  ...idsOf(work),
  entity: session.text('ENTITY_ID'),
  tbl_kpi_additions_id: toIds(plan.tbl_kpi_additions_id)[0],
})

/** Returns the first occurrences for new assignees of a checklist, or undefined if the plan has no dates. */
export function datedOccurrences({ work, plan, people }: Assignment) {
  if (!isDated(plan.frequency ?? null)) return undefined
  const [slot] = slotsOf(plan)
  if (!slot) return []
  return people.map((users_id) => ({
    users_id,
    ...slot,
    ...idsOf(work),
    frequency: plan.frequency,
    entity: session.text('ENTITY_ID'),
  }))
}
