import { $tenant } from '@/frame/requests/http'
import { currentOrigin } from '@/frame/session/origin'
import { global_push_toast } from '@/kit/messages/toast'
import type { Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { sendEach } from '@/kit/requests/send-all'
import type { Id } from '@/kit/values/ids'
import { addressOf, type Background } from './assigned-record'
import type { AssignmentKind } from './assignment-kinds'
import { noDaysOff } from './days-off'
import { escalate, mailPeople } from './escalate-work'
import { giveWork, signedBy } from './give-work'
import { allLeft, leaverCheck, type LeaverCheck } from './leavers'
import type { Due } from './succession/steps'
import { scheduleRows, type Assignment, type BegunWork, type Work } from './work'
import { workSoFar } from './work-so-far'

/** Daily plans may be saved without a choice. They are due several times a day. */
const withDailyChoice = (plan: Assignment['plan']): Assignment['plan'] =>
  plan.frequency === 'Daily' ? { ...plan, occurance: plan.occurance || 'Multiple' } : plan

interface Run {
  kind: AssignmentKind
  /** Returns the task, or the subtasks of one, with their current plan and assignees. */
  assignments: () => readonly Assignment[]
  /** What has already been saved, such as "Saved". Failure messages begin with it. */
  after: string
  /** Returns the days off and, if the kind escalates, the reporting line. */
  known?: () => Pick<Background, 'daysOff'> & Partial<Pick<Background, 'line' | 'daysOffFor'>>
  /** Whether the task had no times before, so that there are none to delete. */
  isNew?: boolean
  /** Returns the `workSoFar` that all tasks of one save share. By default, these steps have their own. */
  soFar?: () => ReturnType<typeof workSoFar>
  /**
   * Finds out who has left. Forms share it among the tasks of one save, and tell the user if no one remains.
   * By default, these steps do both.
   */
  leavers?: LeaverCheck
  /** Users who have not left, so that the server is not asked about them. By default, the reporting line. */
  active?: readonly Id[]
  /**
   * Collects when the work given here is first due, by work and person. Only this work gets escalations and
   * emails.
   */
  begun?: Map<string, Due>
}

/**
 * Returns the steps that assign work and save its schedule, escalations and emails. After a failure they
 * resume, and no one gets the same work twice.
 */
export function assignmentSteps({
  kind,
  assignments,
  after,
  known,
  isNew,
  soFar,
  leavers,
  active,
  begun = new Map(),
}: Run): Step[] {
  const origin = currentOrigin()
  const findLeavers = leavers ?? leaverCheck(() => active ?? known?.().line?.keys() ?? [])
  let gone: ReadonlySet<string> = new Set()
  const hasLeft = (person: Id) => gone.has(String(person))
  /** The assignments that have people. Saved assignees can contain the same person twice. */
  const assigned = () =>
    assignments()
      .map((one) => {
        const people = [...new Set(one.people)].filter((person) => !hasLeft(person))
        return { ...one, plan: withDailyChoice(one.plan), people, left: one.people.filter(hasLeft) }
      })
      .filter(({ people }) => people.length > 0)
  const keyOf = (work: Work, person: Id) => `${addressOf(work)} ${person}`
  const newly = (): BegunWork[] =>
    assigned().flatMap(({ work, plan, people }) =>
      people.flatMap((person) => {
        const due = begun.get(keyOf(work, person))
        return due ? { work, plan, person, due } : []
      }),
    )
  let hasSlots = !isNew
  /** Times that have been saved. Those of subtasks cannot be deleted, so a retry leaves them out. */
  const savedSlots = new Set<string>()
  let mailsFollow = false
  const notified: Id[] = []

  const leaving: Step = {
    failure: `${after}, but not everyone has the work yet.`,
    sends: () => [...new Set(assignments().flatMap(({ people }) => people))],
    async run(people: readonly Id[]) {
      gone = await findLeavers(people)
      if (!leavers && people.length && people.every(hasLeft)) global_push_toast('warning', allLeft(after))
    },
  }
  const occurrences: Step = {
    failure: `${after}, but not everyone has the work yet.`,
    sends: assigned,
    run(given: readonly Assignment[]) {
      const candidatesOf = soFar?.() ?? workSoFar(origin)
      const { daysOff = noDaysOff, daysOffFor = () => daysOff } = known?.() ?? {}
      const calendar = { daysOff, daysOffFor }
      return sendEach(given, async (assignment) => {
        const note = (person: Id, due: Due) => begun.set(keyOf(assignment.work, person), due)
        await giveWork(assignment, await candidatesOf(assignment, daysOffFor), {
          kind,
          ...calendar,
          origin,
          note,
        })
      })
    },
  }
  const slots: Step = {
    failure: `${after}, but its times are not saved yet.`,
    sends: () => assigned().flatMap(scheduleRows).map(signedBy(origin)),
    async run(rows: ReturnType<typeof scheduleRows>) {
      const [first] = assignments()
      if (first && kind.slots === 'replaced' && hasSlots) {
        await $tenant.delete(path`delete_existing/${first.work.task}/delete`)
        savedSlots.clear()
      }
      hasSlots = true
      const entity = kind.slotEntity ? origin.entity : undefined
      const missing = rows.filter((row) => !savedSlots.has(JSON.stringify(row)))
      await sendEach(missing, async (row) => {
        await $tenant.post('checklist_frequency', { frequency: { ...row, entity } })
        savedSlots.add(JSON.stringify(row))
      })
    },
  }
  const escalations: Step = {
    failure: `${after}, but no one will be alerted about late work yet.`,
    sends: newly,
    async run(given: readonly BegunWork[]) {
      mailsFollow = given.length > 0 && (await escalate(given, kind, known!().line!, origin))
    },
  }
  const mails: Step = {
    failure: `${after}, but not everyone has been notified by email.`,
    sends: newly,
    async run(given: readonly BegunWork[]) {
      if (mailsFollow) await mailPeople(given, kind, notified, origin)
    },
  }

  return [
    leaving,
    ...(kind.first ? [occurrences] : []),
    ...(kind.slots ? [slots] : []),
    ...(kind.first ? [] : [occurrences]),
    ...(kind.escalates ? [escalations] : []),
    ...(kind.mails ? [mails] : []),
  ]
}
