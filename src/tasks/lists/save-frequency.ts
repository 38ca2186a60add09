import { resumable } from '@/kit/requests/chain'
import { toIds, type Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import { readAllSubtasks, type AssignedRecord } from '../plan/assigned-record'
import { followingSubtasks } from '../plan/following-subtasks'
import type { DailyChoice } from '../plan/plan'
import { assignmentKinds } from '../plan/assignment-kinds'
import { assignmentSteps } from '../plan/run-assignment'
import { storeEntries, type Entries } from '../plan/store-entries'
import type { Work } from '../plan/work'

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
 * subtasks of a task take over its plan and its people.
 */
export function frequencySave(
  work: Work,
  read: AssignedRecord,
  { entries, entriesOf, daily, present, withSubtasks }: Form,
) {
  const isTask = work.subtask === undefined
  const stored = storeEntries(work, read, entries, entriesOf)
  const given = (work: Work) => ({
    work,
    plan: stored.record(),
    people: present(toIds(stored.record().assignes)),
    daily: daily(),
  })
  const own = [
    stored.step,
    ...assignmentSteps({
      kind: isTask ? assignmentKinds.taskList : assignmentKinds.subtaskList,
      assignments: () => [given(work)],
      after: 'Saved',
      isNew: !read.frequency,
      changesPlan: true,
    }),
  ]
  if (!isTask) return resumable(own)

  const subtasks = followingSubtasks(work, stored.fields, () => readAllSubtasks(work.task))
  const inLists = assignmentSteps({
    kind: assignmentKinds.subtaskList,
    // Deleted subtasks must not come back into people's lists.
    assignments: () =>
      subtasks
        .all()
        .filter(({ record }) => !isOff(record.active))
        .map(({ work }) => given(work)),
    after: 'Saved',
    changesPlan: true,
  })
  return resumable([...own, subtasks.step, ...(withSubtasks ? inLists : [])])
}
