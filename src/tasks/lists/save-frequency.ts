import { $tenant } from '@/frame/http'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/requests'
import type { Id } from '@/kit/values/ids'
import { putFields, type AssignedRecord } from '../plan/assigned-record'
import type { DailyChoice, StoredPlan } from '../plan/plan'
import { assignmentSteps, runAssignment } from '../plan/run-assignment'
import type { Work } from '../plan/work'

export interface Frequency {
  plan: Partial<StoredPlan>
  people: Id[]
  /** The daily choice of the form, whatever the kind of the plan. */
  daily: DailyChoice | null
}

interface TaskOptions {
  /** The task had no plan before. */
  isNew: boolean
  /** The subtasks come into people's lists as well. */
  withSubtasks: boolean
}

const fieldsOf = ({ plan, people }: Frequency) => ({ ...plan, assignes: people })

/**
 * Stores when a subtask is due and who does it, and puts it into their lists. Rejects when the subtask itself was not
 * stored; answers what else was not done, in words to be shown.
 */
export async function saveSubtaskFrequency(work: Work, frequency: Frequency): Promise<string[]> {
  await putFields(work, fieldsOf(frequency))
  return runAssignment([{ work, ...frequency }], assignmentSteps.subtaskList)
}

/** The same for a task, whose subtasks take over its plan and its people. */
export async function saveTaskFrequency(
  work: Work,
  frequency: Frequency,
  { isNew, withSubtasks }: TaskOptions,
): Promise<string[]> {
  await putFields(work, fieldsOf(frequency))
  const problems = await Promise.all([
    runAssignment([{ work, ...frequency }], assignmentSteps.taskList, undefined, { isNew }),
    handOn(work, frequency, withSubtasks),
  ])
  return problems.flat()
}

type Subtask = AssignedRecord & { active?: boolean | null }

async function handOn(work: Work, frequency: Frequency, assigns: boolean): Promise<string[]> {
  const subtasks = await $tenant
    .get(path`chcklist_subtasks/${work.task}/subtasks`)
    .then(listOf<Subtask>)
    .catch(() => null)
  if (!subtasks) return ['The subtasks did not follow']

  const { done, failed } = await sendAll(subtasks, ({ id }) =>
    putFields({ ...work, subtask: id }, fieldsOf(frequency)),
  )
  const problems = failed.length ? [`${failed.length} of ${subtasks.length} subtasks did not follow`] : []
  if (!assigns) return problems
  // Deleted subtasks must not come back into people's lists.
  const assignments = done
    .filter(({ item }) => item.active !== false)
    .map(({ item }) => ({ work: { ...work, subtask: item.id }, ...frequency }))
  return [...problems, ...(await runAssignment(assignments, assignmentSteps.subtaskList))]
}
