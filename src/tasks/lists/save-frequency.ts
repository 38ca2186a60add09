import { currentOrigin } from '@/frame/session/origin'
import { resumable } from '@/kit/requests/chain'
import { toIds, type Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import { readAllSubtasks, type AssignedRecord } from '../plan/assigned-record'
import { followingSubtasks } from '../plan/following-subtasks'
import type { DailyChoice, StoredPlan } from '../plan/plan'
import { assignmentKinds } from '../plan/assignment-kinds'
import { assignmentSteps } from '../plan/run-assignment'
import { storeEntries, type Entries } from '../plan/store-entries'
import type { Work } from '../plan/work'
import { workLists, type WorkLists } from '../plan/work-by-person'

interface Form {
  entries: () => Required<Pick<Entries, 'plan' | 'assignes'>>
  /** The same entries, as a record holds them. */
  entriesOf: (record: AssignedRecord) => Entries
  /** The daily choice, whatever the kind of the plan. */
  daily: () => DailyChoice | null
  /** Those of some people who have not left. */
  present: (people: Id[]) => Id[]
  /** The subtasks come into people's lists as well. */
  withSubtasks: boolean
}

/**
 * Stores when a task or subtask is due and who does it, as the form says at each save, and puts it into their lists. The
 * subtasks of a task take over its plan and its people. Answers the steps for each press of "Save".
 */
export function frequencySave(
  work: Work,
  read: AssignedRecord,
  { entries, entriesOf, daily, present, withSubtasks }: Form,
) {
  const isTask = work.subtask === undefined
  const stored = storeEntries(work, read, entries, entriesOf)
  const origin = currentOrigin()
  /** Read anew at each press, but only once for a task and its subtasks. */
  let lists: WorkLists
  const given = (work: Work, former: Partial<StoredPlan>) => ({
    work,
    plan: stored.record(),
    former,
    people: present(toIds(stored.record().assignes)),
    daily: daily(),
  })
  const own = [
    stored.step,
    ...assignmentSteps({
      kind: isTask ? assignmentKinds.taskList : assignmentKinds.subtaskList,
      assignments: () => [given(work, read)],
      after: 'Saved',
      isNew: !read.frequency,
      lists: () => lists,
    }),
  ]
  const subtasks = followingSubtasks(work, stored.fields, () => readAllSubtasks(work.task))
  const inLists = assignmentSteps({
    kind: assignmentKinds.subtaskList,
    // Deleted subtasks must not come back into people's lists.
    assignments: () =>
      subtasks
        .all()
        .filter(({ record }) => !isOff(record.active))
        // Lists of subtasks need not tell their plans; these mostly come from their task.
        .map(({ work, former }) =>
          given(
            work,
            former.frequency ? { ...former, start_date: former.start_date ?? read.start_date } : read,
          ),
        ),
    after: 'Saved',
    lists: () => lists,
  })
  const save = resumable(isTask ? [...own, subtasks.step, ...(withSubtasks ? inLists : [])] : own)
  return () => {
    lists = workLists(origin)
    return save
  }
}
