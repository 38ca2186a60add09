import { resumable, type Step } from '@/kit/requests/chain'
import {
  inheritedPeople,
  peopleOf,
  readSubtasks,
  type AssignedRecord,
  type Background,
} from './assigned-record'
import { followingSubtasks } from './following-subtasks'
import type { LeaverCheck } from './leavers'
import type { DailyChoice } from './plan'
import { assignmentKinds } from './assignment-kinds'
import { assignmentSteps } from './run-assignment'
import { storeEntries, type Entries } from './store-entries'
import type { Work } from './work'

interface Form {
  entries: () => Entries
  /** Returns the same entries from a saved record. */
  entriesOf: (record: AssignedRecord) => Entries
  daily: () => DailyChoice | null
  leavers: LeaverCheck
}

/** Returns the steps that save a plan or its assignees and assign the work. After a failure they resume. */
export function assignmentSave(work: Work, known: Background, { entries, entriesOf, daily, leavers }: Form) {
  const changesPlan = 'plan' in entries()
  // Transfers replace one of the saved assignees, so a task must not leave them to its checklist.
  const withPlan = (record: AssignedRecord) => (changesPlan ? inheritedPeople(record, known) : undefined)
  const stored = storeEntries(work, known.record, entries, entriesOf, withPlan)
  const given = (work: Work, record: AssignedRecord, former: AssignedRecord) => ({
    work,
    plan: record,
    former: { ...former, ...peopleOf(former, known) },
    people: peopleOf(record, known).assignes,
    daily: daily(),
  })

  // People keep their open work. Closing it leads to the next time of the new plan.
  const steps: Step[] = [
    stored.step,
    ...assignmentSteps({
      kind: work.subtask === undefined ? assignmentKinds.task : assignmentKinds.subtask,
      assignments: () => [given(work, stored.record(), known.record)],
      after: 'Saved',
      known: () => known,
      leavers,
    }),
  ]
  if (work.subtask !== undefined || Number(known.record.subtask_status) !== 1) return resumable(steps)

  // Subtasks without a plan, or without assignees, take over those of their task.
  const lacking = ({ frequency, assignes }: AssignedRecord) => (changesPlan ? !frequency : !assignes?.length)
  const subtasks = followingSubtasks(
    work,
    stored.fields,
    async () => (await readSubtasks(work.task)).filter(lacking),
    withPlan,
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
      leavers,
    }),
  ])
}
