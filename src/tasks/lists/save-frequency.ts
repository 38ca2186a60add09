import { resumable } from '@/kit/requests/chain'
import type { Id } from '@/kit/values/ids'
import { putFields, readAllSubtasks, type AssignedRecord } from '../plan/assigned-record'
import { followingSubtasks } from '../plan/following-subtasks'
import type { DailyChoice, StoredPlan } from '../plan/plan'
import { assignmentKinds, assignmentSteps } from '../plan/run-assignment'
import type { Work } from '../plan/work'

export interface Frequency {
  plan: Partial<StoredPlan>
  people: Id[]
  /** The daily choice of the form, whatever the kind of the plan. */
  daily: DailyChoice | null
}

interface Options {
  /** The task had no plan before. */
  isNew: boolean
  /** The subtasks come into people's lists as well. */
  withSubtasks: boolean
}

type Subtask = AssignedRecord & { active?: boolean | null }

/**
 * Stores when a task or subtask is due and who does it, as the form says at each save, and puts it into their lists. The
 * subtasks of a task take over its plan and its people.
 */
export function frequencySave(work: Work, frequency: () => Frequency, { isNew, withSubtasks }: Options) {
  const isTask = work.subtask === undefined
  const fields = () => ({ ...frequency().plan, assignes: frequency().people })
  const own = [
    { failure: 'Not saved.', sends: fields, run: (sent: object) => putFields(work, sent) },
    ...assignmentSteps({
      kind: isTask ? assignmentKinds.taskList : assignmentKinds.subtaskList,
      assignments: () => [{ work, ...frequency() }],
      after: 'Saved',
      isNew,
    }),
  ]
  if (!isTask) return resumable(own)

  const subtasks = followingSubtasks<Subtask>(work, fields, () => readAllSubtasks(work.task))
  const inLists = assignmentSteps({
    kind: assignmentKinds.subtaskList,
    // Deleted subtasks must not come back into people's lists.
    assignments: () =>
      subtasks
        .all()
        .filter(({ record }) => record.active !== false)
        .map(({ work }) => ({ work, ...frequency() })),
    after: 'Saved',
  })
  return resumable([...own, subtasks.step, ...(withSubtasks ? inLists : [])])
}
