import { $tenant } from '@/frame/requests/http'
import type { Origin } from '@/frame/session/origin'
import { foundOrNone } from '@/kit/requests/rejections'
import { sendEach } from '@/kit/requests/send-all'
import { ExplainedError } from '@/kit/requests/save-failure'
import { today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { addedDates, newDates } from './added-dates'
import type { AssignmentKind } from './assignment-kinds'
import type { DaysOff } from './days-off'
import { firstAfter } from './succession/changed-plan'
import { later, type Due } from './succession/steps'
import { occurrenceOn, type Assignment } from './work'
import type { WorkLists } from './work-by-person'
import { isOf, openWorkOf } from './work-of'

/** Sets the user and entity to those at the start of the save. The session may have changed since. */
export const signedBy =
  ({ entity, user }: Origin) =>
  <Row extends object>(row: Row): Row => ({ ...row, created_by: user, ...('entity' in row && { entity }) })

/** Saves the occurrences, which puts them into people's lists. */
export const giveWork = (rows: readonly object[], origin: Origin) =>
  sendEach(rows.map(signedBy(origin)), (assigned__tasks) =>
    $tenant.post('assigned_tasks', { assigned__tasks }),
  )

/**
 * Assigns the work to the people in `without`, who have none of it yet. The server only does so for everyone
 * at once, so if some already have it, the others get it from here.
 */
export async function beginWork(
  assignment: Assignment,
  without: readonly Id[],
  { of, first }: AssignmentKind,
  daysOff: DaysOff,
  origin: Origin,
) {
  const { work, people } = assignment
  if (first !== 'asked') return giveWork(first({ ...assignment, people: without }), origin)
  if (without.length === people.length) {
    const params = { task_id: work.subtask ?? work.task, flags: of }
    await $tenant.get('holiday_weekoff_skip_assign_task', { params })
    return
  }
  const holders = people.filter((person) => !without.includes(person))
  const due = await comingDate(assignment, holders, daysOff, origin)
  await giveWork(
    without.map((person) => occurrenceOn(due, assignment, person)),
    origin,
  )
}

/** Returns the next time of the plan or, after its last date, the one that a colleague still has to do. */
async function comingDate(
  { work, plan }: Assignment,
  holders: readonly Id[],
  daysOff: DaysOff,
  origin: Origin,
): Promise<Due> {
  const coming = firstAfter(later(today(), -1, 'day'), plan, daysOff)
  if (coming) return coming
  for (const holder of holders) {
    const open = await foundOrNone(openWorkOf(holder, work, origin))
    const [first] = [...open].sort((a, b) => a.start_date.localeCompare(b.start_date))
    if (!first) continue
    const { frequency, start_date, start_time, end_time, actual_start_date, end_date } = first
    return { frequency, start_date, start_time, end_time, actual_start_date, end_date }
  }
  throw new ExplainedError('All dates of the plan have passed. Add a date in the future.')
}

/** Returns occurrences for dates that were added to the plan and come before a person's open work. */
export function addedWork(assignment: Assignment, lists: WorkLists, daysOff: DaysOff) {
  const { work, plan, former, people } = assignment
  const dates = former ? newDates(plan, former) : []
  return people.flatMap((person) =>
    addedDates(dates, lists.of(person).filter(isOf(work)), plan, daysOff).map((due) =>
      occurrenceOn(due, assignment, person),
    ),
  )
}
