import { fingerprint } from '@/kit/forms/unsaved'
import { resumable, type Step } from '@/kit/requests/chain'
import type { Id } from '@/kit/values/ids'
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
import { presentPlan } from './plan-draft'
import { assignmentKinds } from './assignment-kinds'
import { assignmentSteps } from './run-assignment'
import { storeEntries, type Entries } from './store-entries'
import type { Due } from './succession/steps'
import type { Work } from './work'

interface Form {
  entries: () => Entries
  /** Returns the same entries from a saved record. */
  entriesOf: (record: AssignedRecord) => Entries
  daily: () => DailyChoice | null
  leavers: LeaverCheck
  /** Collects when people begin with the task or subtask, if the save gives it to them. */
  begun: Map<string, Due>
}

/** Returns the same text for equal plans. Weekdays are saved in the order in which they were chosen. */
function planText(record: AssignedRecord) {
  const plan = presentPlan(record)
  return fingerprint({ ...plan, day_of_the_week: plan.day_of_the_week?.toSorted() })
}
const peopleText = (people: readonly Id[]) => [...new Set(people.map(String))].sort().join()

/** Returns the steps that save a plan or its assignees and assign the work. After a failure they resume. */
export function assignmentSave(
  work: Work,
  known: Background,
  { entries, entriesOf, daily, leavers, begun }: Form,
) {
  const changesPlan = 'plan' in entries()
  const former = peopleOf(known.record, known)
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
      begun,
    }),
  ]
  if (work.subtask !== undefined || Number(known.record.subtask_status) !== 1) return resumable(steps)

  // Subtasks follow their task if they have no plan, or no assignees, or had the same ones.
  const isFollowing = (subtask: AssignedRecord) => {
    if (changesPlan) return !subtask.frequency || planText(subtask) === planText(known.record)
    return !subtask.assignes?.length || peopleText(subtask.assignes) === peopleText(former.assignes)
  }
  const subtasks = followingSubtasks(
    work,
    stored.fields,
    async () => (await readSubtasks(work.task)).filter(isFollowing),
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
