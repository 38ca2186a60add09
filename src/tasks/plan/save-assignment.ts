import { sendAll } from '@/kit/requests/requests'
import { today } from '@/kit/values/dates'
import { peopleOf, putFields, readSubtasks, type Background, type People } from './assigned-record'
import { firstDueDay } from './first-due-day'
import type { StoredPlan } from './plan'
import { assignmentSteps, runAssignment } from './run-assignment'
import type { Work } from './work'

/** What is changed: the plan, or who works by it. */
export type Change = { plan: Partial<StoredPlan> } | { people: People }

/**
 * Stores a plan or its people, and puts the work into people's lists. Rejects when the record itself was not stored;
 * answers what else was not done, in words to be shown.
 */
export async function saveAssignment(work: Work, change: Change, known: Background): Promise<string[]> {
  const fields = 'plan' in change ? change.plan : change.people
  await putFields(work, fields)

  const record = { ...known.record, ...fields }
  const context = { line: known.line, firstDay: firstDueDay(record, known.daysOff, today()) ?? today() }
  const problems = await runAssignment(
    [{ work, plan: record, people: peopleOf(record, known).assignes }],
    work.subtask === undefined ? assignmentSteps.task : assignmentSteps.subtask,
    context,
    // People who have the work already go on with it: a new plan counts from their next occurrence.
    { begins: 'people' in change || !known.record.frequency },
  )
  if (work.subtask !== undefined || Number(known.record.subtask_status) !== 1) return problems
  return [...problems, ...(await handOn(work, change, known, context))]
}

/** Subtasks without a plan, or without people, take over those of their task. */
async function handOn(
  work: Work,
  change: Change,
  known: Background,
  context: Parameters<typeof runAssignment>[2],
) {
  const fields = 'plan' in change ? change.plan : change.people
  const failure = ['The subtasks did not follow']
  const subtasks = await readSubtasks(work.task).catch(() => null)
  if (!subtasks) return failure
  const lacking = subtasks.filter((subtask) =>
    'plan' in change ? !subtask.frequency : !subtask.assignes?.length,
  )
  const { done, failed } = await sendAll(lacking, ({ id }) => putFields({ ...work, subtask: id }, fields))
  const assignments = done.map(({ item }) => {
    const record = { ...item, ...fields }
    return {
      work: { ...work, subtask: item.id },
      plan: record,
      people: peopleOf(record, known).assignes,
    }
  })
  const problems = await runAssignment(
    assignments.filter(({ plan }) => plan.frequency),
    assignmentSteps.subtaskOfTask,
    context,
  )
  return failed.length ? [...failure, ...problems] : problems
}
