import { session } from '@/frame/session/session'
import { toIds, type Id } from '@/kit/values/ids'
import type { DailyChoice, StoredPlan } from './plan'
import { slotsOf } from './slots'
import type { Due } from './succession/steps'

/** A task of a checklist, or one of the task's subtasks. */
export interface Work {
  checklist: Id
  task: Id
  subtask?: Id
}

/** Who does a piece of work, and when. */
export interface Assignment {
  work: Work
  plan: Partial<StoredPlan> & { tbl_kpi_additions_id?: Id[] | null }
  people: readonly Id[]
  /** The plan as it was when its form was opened, where the form may have changed it. */
  former?: Partial<StoredPlan>
  /** The daily choice of the form, which some rows bear whatever the kind of their plan; without a form, its own. */
  daily?: DailyChoice | null
}

const idsOf = ({ task, subtask }: Work) => ({
  checklist_tasks_id: task,
  checklist_subtasks_id: subtask,
  created_by: session.text('USER_ID'),
})

/** One schedule row for each person and each time of the plan. */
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

/** The work as each person gets it for the first time: with the first time of the plan and, mostly, without a date. */
export function firstOccurrences({ work, plan, people, daily }: Assignment) {
  const [slot] = slotsOf(plan)
  if (!slot) return []
  // Weekly subtasks bear the choice that the form holds for daily ones.
  const choice = { Daily: plan.occurance, Weekly: work.subtask ? daily : undefined }[String(plan.frequency)]
  return people.map((person) => ({
    users_id: person,
    ...slot,
    frequency: plan.frequency,
    occurance: choice ?? undefined,
    ...idsOf(work),
  }))
}

/** The work of one person at a time of the plan, when others are at work on it already. */
export const occurrenceOn = (due: Due, { work, plan }: Assignment, users_id: Id) => ({
  users_id,
  ...due,
  ...idsOf(work),
  entity: session.text('ENTITY_ID'),
  tbl_kpi_additions_id: toIds(plan.tbl_kpi_additions_id)[0],
})

/** The first occurrences for the tasks of a checklist whose people change: with the date, where the plan names one. */
export function datedOccurrences({ work, plan, people }: Assignment) {
  const [slot] = slotsOf(plan)
  if (!slot) return []
  const { start_time, end_time, start_date, end_date } = slot
  return people.map((users_id) => ({
    users_id,
    start_time,
    end_time,
    start_date,
    end_date,
    checklist_tasks_id: work.task,
    created_by: session.text('USER_ID'),
    frequency: plan.frequency,
    occurance: plan.frequency === 'Daily' ? plan.occurance : undefined,
    entity: session.text('ENTITY_ID'),
  }))
}
