import { dayjs, STORED_DATE } from '@/kit/values/dates'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { addTimes, secsToTime } from '@/kit/values/time-of-day'
import { isOff } from '@/kit/values/switches'

/** The fields that decide when a task or subtask of a case is due. */
interface Timed {
  id: Id
  sla_response?: number | string | null
  /** "mins", "hrs" or "days". */
  sla_response_timespan?: string | null
  /** The task or subtask that has to be done first. Empty or 0 if there is none. */
  dependent_on?: Id | null
}

export interface CaseSubtask extends Timed {
  name: string
  active: unknown
  assignes?: Id[] | null
}

export interface CaseTask extends Timed {
  name: string
  assignes?: Id[] | null
  subtask_list: CaseSubtask[] | null
}

export interface Moment {
  /** "YYYY-MM-DD". */
  date: string
  /** "HH:mm:ss". */
  time: string
}

/** A task or subtask with the time when it should be done. */
export type Expected<Work> = Work & { expected: Moment }
export type ExpectedTask = Expected<CaseTask> & { subtasks: Expected<CaseSubtask>[] }

const SECONDS: Record<string, number> = { mins: 60, hrs: 3600 }

function addAllowed({ date, time }: Moment, { sla_response, sla_response_timespan }: Timed): Moment {
  const amount = Number(sla_response) || 0
  const later = (days: number) => dayjs(date).add(days, 'day').format(STORED_DATE)
  if (sla_response_timespan === 'days') return { date: later(amount), time }
  const unit = SECONDS[sla_response_timespan ?? '']
  if (!unit) return { date, time }
  const sum = addTimes(time, secsToTime(amount * unit))
  return { date: later(sum.days), time: sum.time }
}

/** Sorts by the id each item depends on. Those without a dependency come first. */
const inOrder = <Work extends Timed>(work: readonly Work[]): Work[] =>
  [...work].sort((a, b) => Number(a.dependent_on ?? -1) - Number(b.dependent_on ?? -1))

/** Returns the calculated items in the order in which they are created. */
const ofOrder = <Work extends Timed>(work: readonly Work[], done: readonly Expected<Work>[]) =>
  inOrder(work).flatMap(({ id }) => done.find((item) => item.id === id) ?? [])

/** Whether work has an allowed time. */
export const hasSla = ({ sla_response, sla_response_timespan }: Omit<Timed, 'id'>) =>
  Boolean(sla_response_timespan && Number(sla_response))

/**
 * Returns when work should be done: its allowed time after its dependency or the start of the case. Without
 * an allowed time, this is the start of the case, whatever the work depends on.
 */
function expectedAfter(work: Timed, done: readonly Expected<Timed>[], base: Moment): Moment {
  if (!hasSla(work)) return base
  const before = isBlank(work.dependent_on) ? undefined : done.find(({ id }) => sameId(id, work.dependent_on))
  return addAllowed(before?.expected ?? base, work)
}

/**
 * Calculates each item after the one it depends on, and returns all in this order. Items that depend on each
 * other count from the start of the case.
 */
function calculated<Work extends Timed>(
  work: readonly Work[],
  momentOf: (item: Work, done: readonly Expected<Work>[]) => Moment,
) {
  const left = new Set(inOrder(work))
  const done: Expected<Work>[] = []
  function calculate(item: Work) {
    left.delete(item)
    const before = [...left].find(({ id }) => sameId(id, item.dependent_on))
    if (before) calculate(before)
    done.push({ ...item, expected: momentOf(item, done) })
  }
  for (const item of left) calculate(item)
  return done
}

/**
 * Returns the tasks and active subtasks of a case with their expected times, sorted by the id that each
 * depends on.
 */
export function checkingtable_SLAtime(tasks: readonly CaseTask[], base: Moment): ExpectedTask[] {
  const subtasksOf = new Map(
    tasks.map(({ id, subtask_list }) => [
      id,
      calculated(
        (subtask_list ?? []).filter(({ active }) => !isOff(active)),
        (subtask, done) => expectedAfter(subtask, done, base),
      ),
    ]),
  )
  const expected = calculated(
    tasks,
    (task, done) => subtasksOf.get(task.id)!.at(-1)?.expected ?? expectedAfter(task, done, base),
  )
  return ofOrder(tasks, expected).map((task) => ({
    ...task,
    subtasks: ofOrder(task.subtask_list ?? [], subtasksOf.get(task.id)!),
  }))
}
