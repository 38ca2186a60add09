import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { answerOr } from '@/kit/requests/shared-record'
import { shownDate, shownTime } from '@/kit/values/dates'
import { isOn } from '@/kit/values/switches'
import { fullTime } from '@/kit/values/time-of-day'
import type { DaysOff } from '../../plan/days-off'
import { isHandedOverOnce, isClosed, type Occurrence } from '../../plan/occurrence'
import { isDated } from '../../plan/plan'
import { nextOccurrence } from '../../plan/succession/next-occurrence'
import { isOf, workOf } from '../../plan/work-of'
import { endsWithTask, type TaskItem } from '../items/task-item'
import type { Definition } from './definition'
import { isSameWork } from '../../plan/succession/same-work'

/** The record of a new occurrence, which starts open. */
export type NewOccurrence = ReturnType<typeof newOccurrence>

function newOccurrence(closed: TaskItem, due: NonNullable<ReturnType<typeof nextOccurrence>>) {
  return {
    // Their head may have handed the work over.
    users_id: String(closed.users_id),
    created_by: session.text('USER_ID'),
    checklist_tasks_id: closed.task_id,
    checklist_subtasks_id: closed.subtask_id,
    frequency: closed.frequency,
    entity: session.text('ENTITY_ID'),
    tbl_kpi_additions_id: closed.tbl_kpi_additions_id,
    ...due,
  }
}

/** Returns the occurrence after the one that was closed or handed over, or null if there is none. */
export function followingWork(
  closed: TaskItem,
  definition: Definition,
  daysOff: DaysOff,
): NewOccurrence | null {
  if (!isOn(definition.active) || endsWithTask(closed) || isHandedOverOnce(closed)) return null
  const due = nextOccurrence(closed, definition, daysOff)
  return due && newOccurrence(closed, due)
}

/**
 * Whether the work recurs. If no next date is created, closing it ends it for good. If the plan is unknown,
 * it counts as recurring: lists of tasks may leave out their plans.
 */
export const hasNextDate = (item: TaskItem, definition: Partial<Definition> | undefined, daysOff: DaysOff) =>
  definition?.active === undefined ||
  definition.frequency === undefined ||
  followingWork(item, definition as Definition, daysOff) !== null

/** Returns the message about the next date, such as "Next date: 24-12-2026, 14:00." */
export const nextDateText = (next: Pick<NewOccurrence, 'start_date' | 'start_time'> | null) =>
  next
    ? `Next date: ${[shownDate(next.start_date), shownTime(next.start_time)].filter(Boolean).join(', ')}.`
    : 'No next date.'

/**
 * Returns a function that saves the next occurrence, unless its holder already has it. Retries never save it
 * twice. The function returns what the holder has to do next, or null if nothing is left.
 */
export function nextPoster() {
  const create = createOnce({
    find: async (next: NewOccurrence) =>
      (await workSince(next)).filter((row) => isOpen(row) && isSameWork(next, row)),
    // An existing row is the same work, no matter who saved it.
    known: () => [],
    create: async (assigned__tasks: NewOccurrence) =>
      void (await $tenant.post('assigned_tasks', { assigned__tasks })),
  })
  return async (next: NewOccurrence): Promise<NewOccurrence | null> => {
    const standing = await answerOr(undefined, async () => standingFor(next, await workSince(next)))
    if (standing !== undefined) return standing
    await create(next)
    return next
  }
}

/** Loads the holder's work on the task since that occurrence, except work handed over for one time only. */
async function workSince(next: NewOccurrence) {
  const { checklist_tasks_id: task, checklist_subtasks_id: subtask } = next
  return (await workOf(next.users_id, next, next.start_date))
    .filter(isOf({ task, subtask }))
    .filter((row) => !isHandedOverOnce(row))
}

const isOpen = ({ status }: Occurrence) => !isClosed(status)

export const momentOf = ({ start_date, start_time }: Pick<Occurrence, 'start_date' | 'start_time'>) =>
  `${start_date} ${fullTime(start_time) ?? ''}`

/**
 * Returns the open work that makes the next occurrence unnecessary: the same one, or a later one if this date
 * was closed early. Returns null if nothing is left to do, and undefined if the occurrence has to be created.
 */
function standingFor(next: NewOccurrence, rows: readonly Occurrence[]): NewOccurrence | null | undefined {
  const same = rows.filter((row) => isSameWork(next, row))
  if (same.some(isOpen)) return next
  if (!same.length) return undefined
  const [later] = rows
    .filter((row) => isOpen(row) && momentOf(row) > momentOf(next))
    .sort((one, other) => momentOf(one).localeCompare(momentOf(other)))
  if (later) {
    const { start_date, start_time, end_time } = later
    return { ...next, start_date, start_time, end_time }
  }
  // A date listed in the plan is due only once, so it is not created again after it was completed.
  const isDone = ({ status, actual_start_date }: Occurrence) =>
    status === 'completed' && actual_start_date === next.actual_start_date
  return isDated(next.frequency) && same.some(isDone) ? null : undefined
}
