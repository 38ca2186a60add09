import { resumable, type Step } from '@/kit/requests/chain'
import { peopleOf, readSubtasks, type AssignedRecord, type Background } from './assigned-record'
import { followingSubtasks } from './following-subtasks'
import type { DailyChoice } from './plan'
import { assignmentKinds } from './assignment-kinds'
import { assignmentSteps } from './run-assignment'
import { storeEntries, type Entries } from './store-entries'
import type { Work } from './work'

interface Form {
  entries: () => Entries
  /** The same entries, as a record holds them. */
  entriesOf: (record: AssignedRecord) => Entries
  /** The daily choice. */
  daily: () => DailyChoice | null
}

/**
 * Stores a plan or its people as they stand at each save, and puts the work into people's lists. Saved again after a
 * failure, it goes on from there.
 */
export function assignmentSave(work: Work, known: Background, { entries, entriesOf, daily }: Form) {
  const changesPlan = 'plan' in entries()
  const stored = storeEntries(work, known.record, entries, entriesOf)
  const given = (work: Work, record: AssignedRecord, former: AssignedRecord) => ({
    work,
    plan: record,
    former: changesPlan ? former : undefined,
    people: peopleOf(record, known).assignes,
    daily: daily(),
  })

  // People who have the work already go on with it: a new plan counts from their next occurrence.
  const steps: Step[] = [
    stored.step,
    ...assignmentSteps({
      kind: work.subtask === undefined ? assignmentKinds.task : assignmentKinds.subtask,
      assignments: () => [given(work, stored.record(), known.record)],
      after: 'Saved',
      known: () => known,
    }),
  ]
  if (work.subtask !== undefined || Number(known.record.subtask_status) !== 1) return resumable(steps)

  // Subtasks without a plan, or without people, take over those of their task.
  const subtasks = followingSubtasks(work, stored.fields, async () =>
    (await readSubtasks(work.task)).filter(({ frequency, assignes }) =>
      changesPlan ? !frequency : !assignes?.length,
    ),
  )
  return resumable([
    ...steps,
    subtasks.step,
    ...assignmentSteps({
      kind: assignmentKinds.subtaskOfTask,
      assignments: () =>
        subtasks
          .all()
          .filter(({ record }) => record.frequency)
          .map(({ work, record, former }) => given(work, record, former)),
      after: 'Saved',
      known: () => known,
    }),
  ])
}
