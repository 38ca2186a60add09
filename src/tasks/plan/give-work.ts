import { $tenant } from '@/frame/requests/http'
import type { Origin } from '@/frame/session/origin'
import { foundOrNone } from '@/kit/requests/rejections'
import { readOnce } from '@/kit/requests/read-once'
import { ExplainedError } from '@/kit/requests/save-failure'
import { sendEach } from '@/kit/requests/send-all'
import type { Id } from '@/kit/values/ids'
import type { AssignmentKind } from './assignment-kinds'
import type { DaysOff } from './days-off'
import { missingTimes, timesOf } from './missing-times'
import { isDated } from './plan'
import { firstAfter } from './succession/changed-plan'
import type { Due } from './succession/steps'
import { occurrenceOn, type Assignment } from './work'
import { openWorkOf } from './work-of'
import type { Candidate } from './work-so-far'

/** Sets the user and entity to those at the start of the save. The session may have changed since. */
export const signedBy =
  ({ entity, user }: Origin) =>
  <Row extends object>(row: Row): Row => ({ ...row, created_by: user, ...('entity' in row && { entity }) })

interface Giving {
  kind: AssignmentKind
  daysOff: DaysOff
  daysOffFor: (person: Id) => DaysOff
  origin: Origin
  /** Receives the time of a person's new work. It is called first, because the response may be lost. */
  note: (person: Id, due: Due) => void
}

/** Gives people the work that they lack. */
export async function giveWork(
  assignment: Assignment,
  candidates: readonly Candidate[],
  { kind: { first, asks }, daysOff, daysOffFor, origin, note }: Giving,
) {
  if (!candidates.length) return
  const { work, plan, people, left = [] } = assignment
  const post = (rows: readonly object[]) =>
    sendEach(rows.map(signedBy(origin)), (assigned__tasks) =>
      $tenant.post('assigned_tasks', { assigned__tasks }),
    )

  // The server may skip people who have had some of the work.
  if (asks && candidates.length === people.length && candidates.every(({ isNew }) => isNew)) {
    // If all dates of a plan have passed, the work begins with the first one.
    const passed = isDated(plan.frequency ?? null) ? firstAfter('', plan, daysOff) : null
    const due = missingTimes(timesOf(plan, daysOff), [], [])[0] ?? passed
    if (due) for (const person of people) note(person, due)
    // The server would also give the work to assignees who have left.
    if (left.length) return post(due ? people.map((person) => occurrenceOn(due, assignment, person)) : [])
    const params = { task_id: work.subtask, flags: 'SubTask' }
    return $tenant.get('holiday_weekoff_skip_assign_task', { params })
  }

  const openTime = readOnce(() => readOpenTime(assignment, candidates, origin))
  const rowsOf = async ({ person, had, added, isNew }: Candidate) => {
    const begin = isNew && first?.({ ...assignment, people: [person] })
    if (begin) {
      if (isDue(begin[0])) note(person, begin[0])
      return begin
    }
    const due = missingTimes(timesOf(plan, daysOffFor(person)), had, added)
    if (isNew && !due.length) due.push(await openTime())
    if (due[0]) note(person, due[0])
    return due.map((one) => occurrenceOn(one, assignment, person))
  }
  const rows = (await Promise.all(candidates.map(rowsOf))).flat()
  await post(rows)
}

/** Whether an occurrence has a date, so that alerts can count from it. */
const isDue = (row: object | undefined): row is Due => Boolean(row && Reflect.get(row, 'start_date'))

/** Returns the time that a colleague still has to do, for new assignees of a plan whose dates have passed. */
async function readOpenTime(
  { work, people, left = [] }: Assignment,
  candidates: readonly Candidate[],
  origin: Origin,
): Promise<Due> {
  const fresh = new Set(candidates.map(({ person, isNew }) => isNew && person))
  for (const colleague of [...people, ...left].filter((person) => !fresh.has(person))) {
    const open = await foundOrNone(openWorkOf(colleague, work, origin))
    const [first] = [...open].sort((a, b) => a.start_date.localeCompare(b.start_date))
    if (!first) continue
    const { frequency, start_date, start_time, end_time, actual_start_date, end_date } = first
    return { frequency, start_date, start_time, end_time, actual_start_date, end_date }
  }
  throw new ExplainedError('All dates of the plan have passed. Add a date in the future.')
}
