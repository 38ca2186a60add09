import { currentOrigin } from '@/frame/session/origin'
import { resumable } from '@/kit/requests/chain'
import { toIds } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import { readAllSubtasks, type AssignedRecord } from '../plan/assigned-record'
import { followingSubtasks } from '../plan/following-subtasks'
import type { LeaverCheck } from '../plan/leavers'
import type { DailyChoice, StoredPlan } from '../plan/plan'
import { assignmentKinds } from '../plan/assignment-kinds'
import { assignmentSteps } from '../plan/run-assignment'
import { storeEntries, type Entries } from '../plan/store-entries'
import type { Work } from '../plan/work'
import { workSoFar } from '../plan/work-so-far'

interface Form {
  entries: () => Required<Pick<Entries, 'plan' | 'assignes'>>
  /** Returns the same entries from a saved record. */
  entriesOf: (record: AssignedRecord) => Entries
  /** Returns the choice for daily plans, whatever the frequency. */
  daily: () => DailyChoice | null
  leavers: LeaverCheck
  /** Whether the subtasks are assigned too. */
  withSubtasks: boolean
}

/**
 * Returns a function that returns the steps for each click on "Save". They save a plan and its assignees,
 * copy both to the subtasks of a task, and assign the work.
 */
export function frequencySave(
  work: Work,
  read: AssignedRecord,
  { entries, entriesOf, daily, leavers, withSubtasks }: Form,
) {
  const isTask = work.subtask === undefined
  const stored = storeEntries(work, read, entries, entriesOf)
  const origin = currentOrigin()
  /** Finds out who lacks work. Shared, so that people's lists are loaded only once for each save. */
  let soFar: ReturnType<typeof workSoFar>
  const given = (work: Work, former: Partial<StoredPlan>) => ({
    work,
    plan: stored.record(),
    former,
    people: toIds(stored.record().assignes),
    daily: daily(),
  })
  const own = [
    stored.step,
    ...assignmentSteps({
      kind: isTask ? assignmentKinds.taskList : assignmentKinds.subtaskList,
      assignments: () => [given(work, read)],
      after: 'Saved',
      isNew: !read.frequency,
      soFar: () => soFar,
      leavers,
    }),
  ]
  const subtasks = followingSubtasks(work, stored.fields, () => readAllSubtasks(work.task))
  const inLists = assignmentSteps({
    kind: assignmentKinds.subtaskList,
    // Deleted subtasks must not reappear in people's lists.
    assignments: () =>
      subtasks
        .all()
        .filter(({ record }) => !isOff(record.active))
        // Subtasks may be listed without their previous plan. It was then usually that of their task.
        .map(({ work, former }) =>
          given(
            work,
            former.frequency ? { ...former, start_date: former.start_date ?? read.start_date } : read,
          ),
        ),
    after: 'Saved',
    soFar: () => soFar,
    leavers,
  })
  const save = resumable(isTask ? [...own, subtasks.step, ...(withSubtasks ? inLists : [])] : own)
  return () => {
    soFar = workSoFar(origin)
    return save
  }
}
