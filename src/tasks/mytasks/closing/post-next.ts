import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { secondLook } from '@/kit/requests/shared-record'
import { sameId } from '@/kit/values/ids'
import { shownDate, shownTime } from '@/kit/values/dates'
import { isOn } from '@/kit/values/switches'
import { fullTime } from '@/kit/values/time-of-day'
import type { DaysOff } from '../../plan/days-off'
import { isDated } from '../../plan/plan'
import { isClosed } from '../items/stored-work'
import type { Occurrence, TaskItem } from '../items/task-item'
import { nextOccurrence } from '../succession/next-occurrence'
import type { Definition } from './definition'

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
  if (!isOn(definition.active) || Number(closed.switch_task_flags) === 1) return null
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

/** Stores the next occurrence once, however often its user has to try, and not where its holder has it already. */
export function nextPoster() {
  const create = createOnce({
    find: findOccurrences,
    // It is the same work, whoever has stored it.
    known: () => [],
    create: async (assigned__tasks: NewOccurrence) =>
      void (await $tenant.post('assigned_tasks', { assigned__tasks })),
  })
  return async (next: NewOccurrence) => {
    if (!(await isGiven(next))) await create(next)
  }
}

type Given = Pick<
  NewOccurrence,
  | 'users_id'
  | 'entity'
  | 'checklist_tasks_id'
  | 'checklist_subtasks_id'
  | 'frequency'
  | 'start_date'
  | 'start_time'
  | 'actual_start_date'
>

/** Whether its holder has the same work already, as after the transfer of a task that both have done. */
export async function isGiven(next: Given): Promise<boolean> {
  const look = async () => ({ stands: (await findOccurrences(next)).length > 0 })
  return (await secondLook({ stands: false }, look)).stands
}

/**
 * Work that another date follows: what came to its holder for one time only makes none. A date that its plan names can be
 * done before its turn; what follows it stands already.
 */
const isContinued = ({ status, switch_task_flags, actual_start_date }: Occurrence, next: Given) =>
  Number(switch_task_flags) !== 1 &&
  (!isClosed(status) ||
    (status === 'completed' && isDated(next.frequency) && actual_start_date === next.actual_start_date))

async function findOccurrences(next: Given) {
  const answer = await $tenant.get(path`tasks_assigned/${next.users_id}/show/${next.start_date}`, {
    params: { entity_id: next.entity },
  })
  return listOf<Occurrence>(answer).filter(
    (row) =>
      isContinued(row, next) &&
      sameId(row.checklist_tasks_id, next.checklist_tasks_id) &&
      sameId(row.checklist_subtasks_id, next.checklist_subtasks_id) &&
      row.start_date === next.start_date &&
      fullTime(row.start_time) === fullTime(next.start_time),
  )
}
