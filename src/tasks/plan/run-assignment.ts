import { $tenant } from '@/frame/requests/http'
import { currentOrigin, type Origin } from '@/frame/session/origin'
import type { Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { sendEach } from '@/kit/requests/requests'
import type { Id } from '@/kit/values/ids'
import { addressOf, type Background } from './assigned-record'
import type { AssignmentKind } from './assignment-kinds'
import { escalate, mailPeople } from './escalate-work'
import { workSeeker } from './open-work'
import { comingOccurrences, scheduleRows, type Assignment, type Work } from './work'

interface Run {
  kind: AssignmentKind
  /** A task or the subtasks of one, as they stand at each try. */
  assignments: () => readonly Assignment[]
  /** What has been stored before: "Saved". Messages go on from there. */
  after: string
  /** From where escalations go up and when they begin; kinds without them need none. */
  known?: () => Pick<Background, 'line' | 'daysOff'>
  /** The task had no times before. */
  isNew?: boolean
}

/**
 * Puts work into people's lists. Each step goes on where it has failed: nobody gets the same work twice, be it that an
 * answer was lost or that only a time was corrected.
 */
export function assignmentSteps({ kind, assignments, after, known, isNew }: Run): Step[] {
  const lacking = workSeeker()
  const origin = currentOrigin()
  const assigned = () => assignments().filter(({ people }) => people.length > 0)
  /** Who has got which work here: escalations and mails are about that alone. */
  const begun = new Set<string>()
  const keyOf = (work: Work, person: Id) => `${addressOf(work)} ${person}`
  const newly = () =>
    assigned()
      .map((one) => ({ ...one, people: one.people.filter((person) => begun.has(keyOf(one.work, person))) }))
      .filter(({ people }) => people.length > 0)
  let hasSlots = !isNew
  let mailsFollow = false
  const told: Id[] = []

  const occurrences: Step = {
    failure: `${after}, but not everybody has got the work yet.`,
    sends: assigned,
    run: (given: readonly Assignment[]) =>
      sendEach(given, async (assignment) => {
        const { work, people } = assignment
        const without = await lacking(work, people)
        // An answer can be lost although they have it.
        for (const person of without) begun.add(keyOf(work, person))
        if (without.length) await begin(assignment, without, kind, known, origin)
      }),
  }
  const slots: Step = {
    failure: `${after}, but its times are not stored yet.`,
    sends: () => assignments().flatMap(scheduleRows).map(signedBy(origin)),
    async run(rows: ReturnType<typeof scheduleRows>) {
      const [first] = assignments()
      if (first && kind.slots === 'replaced' && hasSlots)
        await $tenant.delete(path`delete_existing/${first.work.task}/delete`)
      hasSlots = true
      const entity = kind.slotEntity ? origin.entity : undefined
      await sendEach(rows, (row) => $tenant.post('checklist_frequency', { frequency: { ...row, entity } }))
    },
  }
  const escalations: Step = {
    failure: `${after}, but nobody would hear of late work yet.`,
    sends: newly,
    async run(given: readonly Assignment[]) {
      mailsFollow = given.length > 0 && (await escalate(given, kind, known!(), origin))
    },
  }
  const mails: Step = {
    failure: `${after}, but not everybody has been told by mail.`,
    sends: () => newly()[0],
    async run(given?: Assignment) {
      if (given && mailsFollow) await mailPeople(given, kind, told, origin)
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

/** Rows are made at each try, but stay those of whoever has begun. */
const signedBy =
  ({ entity, user }: Origin) =>
  <Row extends object>(row: Row): Row => ({ ...row, created_by: user, ...('entity' in row && { entity }) })

/** Gives the work to those who have none of it. The back end begins it for everybody, or not at all. */
async function begin(
  assignment: Assignment,
  without: readonly Id[],
  { of, first }: AssignmentKind,
  known: Run['known'],
  origin: Origin,
) {
  const { work, people } = assignment
  if (first === 'asked' && without.length === people.length) {
    const params = { task_id: work.subtask ?? work.task, flags: of }
    await $tenant.get('holiday_weekoff_skip_assign_task', { params })
    return
  }
  const lacking = { ...assignment, people: without }
  const rows = first === 'asked' ? comingOccurrences(lacking, known!().daysOff) : first(lacking)
  await sendEach(rows.map(signedBy(origin)), (assigned__tasks) =>
    $tenant.post('assigned_tasks', { assigned__tasks }),
  )
}
