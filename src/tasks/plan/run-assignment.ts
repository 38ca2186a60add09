import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/requests'
import { sameId, toIds, type Id } from '@/kit/values/ids'
import { isOn, readSetUp } from '../escalation/scenario'
import { triggerRows, type Occurrence } from './triggers'
import { firstOccurrences, scheduleRows, type Assignment, type Work } from './work'

/** What follows after a plan or the people of a task have been stored; the screens differ in these things only. */
interface Steps {
  of: 'Task' | 'SubTask'
  /** The times stored before are removed first. */
  replaces?: boolean
  /** Times that bear the entity. */
  slotEntity?: boolean
  /** The back end makes the first occurrences around days off, or they are posted with the plan's first time. */
  first: 'asked' | 'posted'
  /** Whether escalations follow, and from where they count. */
  escalates?: 'from the plan' | 'from the occurrence'
  /** Escalations that bear the entity. */
  triggerEntity?: boolean
  /** Who hears of the work by mail. */
  mails?: 'all but those left out' | 'all when it escalates'
}

/** The screens that assign work. */
export const assignmentSteps = {
  task: {
    of: 'Task',
    replaces: true,
    first: 'asked',
    escalates: 'from the plan',
    mails: 'all but those left out',
  },
  /** Subtasks that follow their task: the mail about the task tells of them. */
  subtaskOfTask: { of: 'SubTask', first: 'asked', escalates: 'from the plan', triggerEntity: true },
  subtask: { of: 'SubTask', first: 'asked', escalates: 'from the plan', mails: 'all when it escalates' },
  newSubtask: {
    of: 'SubTask',
    slotEntity: true,
    first: 'asked',
    escalates: 'from the occurrence',
    mails: 'all when it escalates',
  },
  taskList: { of: 'Task', replaces: true, first: 'posted' },
  subtaskList: { of: 'SubTask', first: 'posted' },
} satisfies Record<string, Steps>

/** From where escalations go up; steps without them need none. */
export interface AssignmentContext {
  /** Who reports to whom. */
  line: ReadonlyMap<string, Id | null>
  /** The day on which the plan falls due for the first time. */
  firstDay: string
}

interface Options {
  /** The work begins anew: with first occurrences, escalations and mails. */
  begins?: boolean
  /** The task had no times before. */
  isNew?: boolean
}

/**
 * Puts a task, or subtasks of one task, into people's lists. Each step is tried whatever became of the one before,
 * unless it builds on that one; answers what was not done, in words to be shown.
 */
export async function runAssignment(
  assignments: readonly Assignment[],
  steps: Steps,
  context?: AssignmentContext,
  { begins = true, isNew = false }: Options = {},
): Promise<string[]> {
  const [first] = assignments
  if (!first) return []
  const problems: string[] = []
  const attempt = async (problem: string, step: () => Promise<unknown>) => {
    try {
      await step()
    } catch (error) {
      logFailure(problem, error)
      problems.push(problem)
    }
  }

  if (begins && steps.first === 'posted')
    problems.push(...(await postOccurrences(assignments.flatMap(firstOccurrences))))
  if (steps.replaces && !isNew)
    await attempt('The former times were not removed', () =>
      $tenant.delete(path`delete_existing/${first.work.task}/delete`),
    )
  problems.push(...(await postSlots(assignments, steps.slotEntity)))

  const assigned = assignments.filter(({ people }) => people.length > 0)
  if (!begins || assigned.length === 0) return problems
  if (steps.first === 'asked') problems.push(...(await askForOccurrences(assigned, steps.of)))
  if (context && steps.escalates)
    await attempt('The escalations were not set, and nobody was told by mail', async () => {
      const goesOn = await escalate(assigned, steps, context)
      if (goesOn && steps.mails) problems.push(...(await mailPeople(first, steps)))
    })
  return problems
}

const failures = (failed: readonly unknown[], all: readonly unknown[], what: string) =>
  failed.length ? [`${failed.length} of ${all.length} ${what}`] : []

async function postSlots(assignments: readonly Assignment[], withEntity?: boolean) {
  const entity = withEntity ? session.text('ENTITY_ID') : undefined
  const rows = assignments.flatMap(scheduleRows)
  const { failed } = await sendAll(rows, (row) =>
    $tenant.post('checklist_frequency', { frequency: { ...row, entity } }),
  )
  return failures(failed, rows, 'times were not stored')
}

export async function postOccurrences(rows: readonly object[]) {
  const { failed } = await sendAll(rows, (row) => $tenant.post('assigned_tasks', { assigned__tasks: row }))
  return failures(failed, rows, 'first tasks were not created')
}

async function askForOccurrences(assignments: readonly Assignment[], flags: Steps['of']) {
  const { failed } = await sendAll(assignments, ({ work }) =>
    $tenant.get('holiday_weekoff_skip_assign_task', {
      params: { task_id: work.subtask ?? work.task, flags },
    }),
  )
  return failed.length ? ['The first tasks were not created'] : []
}

/** Answers whether the mails come next: they don't where task escalation does not exist. */
async function escalate(
  assignments: readonly Assignment[],
  { escalates, triggerEntity, mails }: Steps,
  { line, firstDay: day }: AssignmentContext,
): Promise<boolean> {
  const setUp = await readSetUp('ES001')
  if (!setUp) return setUp === null && mails === 'all but those left out'
  if (!isOn(setUp.esclation_config)) return true

  const start = escalates === 'from the plan' ? { day } : await firstOccurrence(assignments[0]!.work)
  if (!start) return true
  const rule = { levels: setUp.esclation_details ?? [], exempt: setUp.users }
  const entity_id = triggerEntity ? session.text('ENTITY_ID') : undefined
  const everybody = [...new Set(assignments.flatMap(({ people }) => people))]
  const trigger = everybody
    .flatMap((person) =>
      assignments
        .filter(({ people }) => people.includes(person))
        .flatMap((assignment) => triggerRows({ ...assignment, people: [person] }, rule, line, start)),
    )
    .map((row) => ({ ...row, entity_id }))
  if (trigger.length) await $tenant.post('esclationtriggerbulk', { trigger })
  return true
}

async function firstOccurrence({ subtask }: Work) {
  const { data } = await $tenant.get<{ data: Occurrence[] }>(
    path`assigned_tasks_get/${subtask}/subtask_level_assign`,
  )
  const [occurrence] = data.data
  return occurrence && { occurrence }
}

async function mailPeople({ work, people }: Assignment, { of, mails }: Steps) {
  const setUp = await readSetUp('ES004')
  if (!setUp || !isOn(setUp.mail_config)) return []
  const leftOut = mails === 'all but those left out' ? toIds(setUp.users) : []
  const told = people.filter((person) => !leftOut.some((id) => sameId(id, person)))
  const { failed } = await sendAll(told, (person) =>
    $tenant.get('send_mail_assign_tasks/mail', {
      params: {
        chckid: work.checklist,
        user_id: person,
        last_id: work.subtask ?? work.task,
        flags: of,
        loggedid: session.text('USER_ID'),
      },
    }),
  )
  return failures(failed, told, 'people were not told by mail')
}
