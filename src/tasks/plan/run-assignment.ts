import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import type { Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/requests'
import { today } from '@/kit/values/dates'
import { sameId, toIds, type Id } from '@/kit/values/ids'
import { isOn, readSetUp } from '../escalation/scenario'
import type { Background } from './assigned-record'
import { firstDueDay } from './first-due-day'
import { workSeeker } from './open-work'
import { triggerRows, type Occurrence } from './triggers'
import { datedOccurrences, firstOccurrences, scheduleRows, type Assignment, type Work } from './work'

/** What follows after a plan or the people of a task have been stored; the screens differ in these things only. */
interface Kind {
  of: 'Task' | 'SubTask'
  /** The back end makes the first occurrences around days off, or they are posted as these rows. */
  first: 'asked' | ((assignment: Assignment) => { users_id: Id }[])
  /** The times of the plan are stored for each person; those of a task take the place of the former ones. */
  slots?: 'added' | 'replaced'
  /** Times that bear the entity. */
  slotEntity?: boolean
  /** Whether escalations follow, and from where they count. */
  escalates?: 'from the plan' | 'from the occurrence'
  /** Escalations that bear the entity. */
  triggerEntity?: boolean
  /** Who hears of the work by mail. */
  mails?: 'all but those left out' | 'all when it escalates'
}

/** The screens that assign work. */
export const assignmentKinds = {
  task: {
    of: 'Task',
    first: 'asked',
    slots: 'replaced',
    escalates: 'from the plan',
    mails: 'all but those left out',
  },
  /** Subtasks that follow their task: the mail about the task tells of them. */
  subtaskOfTask: {
    of: 'SubTask',
    first: 'asked',
    slots: 'added',
    escalates: 'from the plan',
    triggerEntity: true,
  },
  subtask: {
    of: 'SubTask',
    first: 'asked',
    slots: 'added',
    escalates: 'from the plan',
    mails: 'all when it escalates',
  },
  newSubtask: {
    of: 'SubTask',
    first: 'asked',
    slots: 'added',
    slotEntity: true,
    escalates: 'from the occurrence',
    mails: 'all when it escalates',
  },
  taskList: { of: 'Task', first: firstOccurrences, slots: 'replaced' },
  subtaskList: { of: 'SubTask', first: firstOccurrences, slots: 'added' },
  /** The tasks of a role-based checklist, once somebody fills the role. */
  role: { of: 'Task', first: datedOccurrences },
} satisfies Record<string, Kind>

interface Run {
  kind: Kind
  /** A task or the subtasks of one, as they stand at each try. */
  assignments: () => readonly Assignment[]
  /** What has been stored before: "Saved". Messages go on from there. */
  after: string
  /** From where escalations go up and when they begin; kinds without them need none. */
  known?: () => Pick<Background, 'line' | 'daysOff'>
  /** The work begins anew: with first occurrences, escalations and mails. */
  begins?: () => boolean
  /** The task had no times before. */
  isNew?: boolean
}

/**
 * Puts work into people's lists. Each step goes on where it has failed: nobody gets the same work twice, be it that an
 * answer was lost or that only a time was corrected.
 */
export function assignmentSteps({
  kind,
  assignments,
  after,
  known,
  begins = () => true,
  isNew,
}: Run): Step[] {
  const lacking = workSeeker()
  const assigned = () => (begins() ? assignments().filter(({ people }) => people.length > 0) : [])
  let hasSlots = !isNew
  let mailsFollow = false
  const told: Id[] = []

  const occurrences: Step = {
    failure: `${after}, but not everybody has got the work yet.`,
    sends: assigned,
    run: (given: readonly Assignment[]) => sendEach(given, (assignment) => begin(assignment, kind, lacking)),
  }
  const slots: Step = {
    failure: `${after}, but its times are not stored yet.`,
    sends: () => assignments().flatMap(scheduleRows),
    async run(rows: ReturnType<typeof scheduleRows>) {
      const [first] = assignments()
      if (first && kind.slots === 'replaced' && hasSlots)
        await $tenant.delete(path`delete_existing/${first.work.task}/delete`)
      hasSlots = true
      const entity = kind.slotEntity ? session.text('ENTITY_ID') : undefined
      await sendEach(rows, (row) => $tenant.post('checklist_frequency', { frequency: { ...row, entity } }))
    },
  }
  const escalations: Step = {
    failure: `${after}, but nobody would hear of late work yet.`,
    sends: assigned,
    async run(given: readonly Assignment[]) {
      mailsFollow = given.length > 0 && (await escalate(given, kind, known!()))
    },
  }
  const mails: Step = {
    failure: `${after}, but not everybody has been told by mail.`,
    sends: () => assigned()[0],
    async run(given?: Assignment) {
      if (given && mailsFollow) await mailPeople(given, kind, told)
    },
  }

  const isPosted = kind.first !== 'asked'
  return [
    ...(isPosted ? [occurrences] : []),
    ...(kind.slots ? [slots] : []),
    ...(isPosted ? [] : [occurrences]),
    ...(kind.escalates ? [escalations] : []),
    ...(kind.mails ? [mails] : []),
  ]
}

/** Sends all, and then fails when one has failed. */
export async function sendEach<Item>(items: readonly Item[], send: (item: Item) => Promise<unknown>) {
  const { failed } = await sendAll(items, send)
  if (failed[0]) throw failed[0].error
}

/** Gives the work to those who have none of it. */
async function begin(assignment: Assignment, { of, first }: Kind, lacking: ReturnType<typeof workSeeker>) {
  const { work, people } = assignment
  const without = await lacking(work, people)
  if (without.length === 0) return
  if (first === 'asked') {
    const params = { task_id: work.subtask ?? work.task, flags: of }
    await $tenant.get('holiday_weekoff_skip_assign_task', { params })
    return
  }
  const rows = first({ ...assignment, people: without })
  await sendEach(rows, (assigned__tasks) => $tenant.post('assigned_tasks', { assigned__tasks }))
}

/** Answers whether the mails come next: they don't where task escalation does not exist. */
async function escalate(
  assignments: readonly Assignment[],
  { escalates, triggerEntity, mails }: Kind,
  { line, daysOff }: Pick<Background, 'line' | 'daysOff'>,
): Promise<boolean> {
  const setUp = await readSetUp('ES001')
  if (!setUp) return setUp === null && mails === 'all but those left out'
  if (!isOn(setUp.esclation_config)) return true

  const startOf = async ({ work, plan }: Assignment) => {
    const occurrence = escalates === 'from the occurrence' && (await firstOccurrence(work))
    return occurrence ? { occurrence } : { day: firstDueDay(plan, daysOff, today()) ?? today() }
  }
  const starting = await Promise.all(
    assignments.map(async (assignment) => ({ assignment, start: await startOf(assignment) })),
  )
  const rule = { levels: setUp.esclation_details ?? [], exempt: setUp.users }
  const entity_id = triggerEntity ? session.text('ENTITY_ID') : undefined
  const everybody = [...new Set(assignments.flatMap(({ people }) => people))]
  const escalating = everybody.flatMap((person) =>
    starting
      .filter(({ assignment }) => assignment.people.includes(person))
      .map(({ assignment, start }) => ({
        work: assignment.work,
        person,
        rows: triggerRows({ ...assignment, people: [person] }, rule, line, start),
      }))
      .filter(({ rows }) => rows.length > 0),
  )
  if (escalating.length === 0) return true
  // What was set by an earlier assignment, or by a try without an answer, would alert everybody twice.
  await sendEach(escalating, ({ work, person }) => clearTriggers(work, person))
  const trigger = escalating.flatMap(({ rows }) => rows.map((row) => ({ ...row, entity_id })))
  await $tenant.post('esclationtriggerbulk', { trigger })
  return true
}

const clearTriggers = ({ task, subtask }: Work, person: Id) =>
  $tenant.get(
    subtask === undefined
      ? path`esclationtriggerupdate/${task}/${person}/onlytsk`
      : path`esclationtriggerupdate/${task}/${subtask}/${person}/onlysubtsk`,
  )

/** Nothing when the work has not begun, or does not say when. */
async function firstOccurrence({ subtask }: Work) {
  const { data } = await $tenant.get<{ data: Occurrence[] }>(
    path`assigned_tasks_get/${subtask}/subtask_level_assign`,
  )
  return data.data.find(({ start_date, start_time }) => start_date && start_time)
}

/** Tells everybody once, however often somebody is missing. */
async function mailPeople({ work, people }: Assignment, { of, mails }: Kind, told: Id[]) {
  const setUp = await readSetUp('ES004')
  if (!setUp || !isOn(setUp.mail_config)) return
  const leftOut = [...told, ...(mails === 'all but those left out' ? toIds(setUp.users) : [])]
  const due = people.filter((person) => !leftOut.some((id) => sameId(id, person)))
  await sendEach(due, async (person) => {
    await $tenant.get('send_mail_assign_tasks/mail', {
      params: {
        chckid: work.checklist,
        user_id: person,
        last_id: work.subtask ?? work.task,
        flags: of,
        loggedid: session.text('USER_ID'),
      },
    })
    told.push(person)
  })
}
