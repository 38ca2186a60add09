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
import type { TaskItem } from '../items/task-item'
import type { Definition } from './definition'
import { isSameWork } from './same-work'

/** What is stored of new work; it starts open. */
export type NewOccurrence = ReturnType<typeof newOccurrence>

function newOccurrence(closed: TaskItem, due: NonNullable<ReturnType<typeof nextOccurrence>>) {
  const user = session.text('USER_ID')
  return {
    users_id: user,
    created_by: user,
    checklist_tasks_id: closed.task_id,
    checklist_subtasks_id: closed.subtask_id,
    frequency: closed.frequency,
    entity: session.text('ENTITY_ID'),
    tbl_kpi_additions_id: closed.tbl_kpi_additions_id,
    ...due,
  }
}

/** The work that follows the one closed or handed over; null when none does. */
export function followingWork(
  closed: TaskItem,
  definition: Definition,
  daysOff: DaysOff,
): NewOccurrence | null {
  if (!isOn(definition.active) || isHandedOverOnce(closed)) return null
  const due = nextOccurrence(closed, definition, daysOff)
  return due && newOccurrence(closed, due)
}

/**
 * Whether work would come back, so that it ends when it is closed where no next date is made. In doubt it would: lists of
 * tasks need not tell their plans.
 */
export const hasNextDate = (item: TaskItem, definition: Partial<Definition> | undefined, daysOff: DaysOff) =>
  definition?.active === undefined ||
  definition.frequency === undefined ||
  followingWork(item, definition as Definition, daysOff) !== null

/** What people read of it: "Next date: 24-12-2026, 14:00." */
export const nextDateText = (next: Pick<NewOccurrence, 'start_date' | 'start_time'> | null) =>
  next
    ? `Next date: ${[shownDate(next.start_date), shownTime(next.start_time)].filter(Boolean).join(', ')}.`
    : 'No next date.'

/**
 * Stores the next occurrence once, however often its user has to try, and not where its holder has it already. Answers
 * what he has to do next; null when nothing is left.
 */
export function nextPoster() {
  const create = createOnce({
    find: async (next: NewOccurrence) =>
      (await workSince(next)).filter((row) => isOpen(row) && isSameWork(next, row)),
    // It is the same work, whoever has stored it.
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

/** What the holder has got of the same task from that date on; what came to him for one time only leads to no other date. */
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
 * The work that makes a next date needless: the same, as after the transfer of a task that both have done, or, where that
 * date was closed before its turn, the open one that has followed it. Undefined where the date is still to be made.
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
  // The dates that a plan names are its whole schedule: one that is done does not come again.
  const isDone = ({ status, actual_start_date }: Occurrence) =>
    status === 'completed' && actual_start_date === next.actual_start_date
  return isDated(next.frequency) && same.some(isDone) ? null : undefined
}
