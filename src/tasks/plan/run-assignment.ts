import { $tenant } from '@/frame/requests/http'
import { currentOrigin } from '@/frame/session/origin'
import type { Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { readOnce } from '@/kit/requests/read-once'
import { sendEach } from '@/kit/requests/send-all'
import type { Id } from '@/kit/values/ids'
import { newDates } from './added-dates'
import { addressOf, type Background } from './assigned-record'
import type { AssignmentKind } from './assignment-kinds'
import { noDaysOff } from './days-off'
import { escalate, mailPeople } from './escalate-work'
import { addedWork, beginWork, giveWork, signedBy } from './give-work'
import { readNames, withoutOpenWork } from './open-work'
import { scheduleRows, type Assignment, type Work } from './work'
import { workLists, type WorkLists } from './work-by-person'

interface Run {
  kind: AssignmentKind
  /** Returns the task, or the subtasks of one, with their current plan and assignees. */
  assignments: () => readonly Assignment[]
  /** What has already been saved, such as "Saved". Failure messages begin with it. */
  after: string
  /** Returns the reporting line and the days off. Required if the kind escalates. */
  known?: () => Pick<Background, 'line' | 'daysOff'>
  /** Whether the task had no times before, so that there are none to delete. */
  isNew?: boolean
  /** Returns the work people already have, if several runs of one save share it. */
  lists?: () => WorkLists
}

/**
 * Returns the steps that assign work and save its schedule, escalations and emails. After a failure they
 * resume, and no one gets the same work twice.
 */
export function assignmentSteps({ kind, assignments, after, known, isNew, lists }: Run): Step[] {
  const origin = currentOrigin()
  const names = readOnce(readNames)
  const lacking = withoutOpenWork(origin, names)
  const daysOff = () => known?.().daysOff ?? noDaysOff
  const assigned = () => assignments().filter(({ people }) => people.length > 0)
  /** The work that is newly assigned here, by person. Only this work gets escalations and emails. */
  const begun = new Set<string>()
  /** The assignments with only those people who already had open work. */
  let atWork: Assignment[] = []
  const keyOf = (work: Work, person: Id) => `${addressOf(work)} ${person}`
  const newly = () =>
    assigned()
      .map((one) => ({ ...one, people: one.people.filter((person) => begun.has(keyOf(one.work, person))) }))
      .filter(({ people }) => people.length > 0)
  let hasSlots = !isNew
  let mailsFollow = false
  const notified: Id[] = []

  const occurrences: Step = {
    failure: `${after}, but not everyone has the work yet.`,
    sends: assigned,
    run(given: readonly Assignment[]) {
      atWork = []
      return sendEach(given, async (assignment) => {
        const { work, people } = assignment
        const without = await lacking(work, people)
        // Note them before sending: the work may be assigned although the response is lost.
        for (const person of without) begun.add(keyOf(work, person))
        if (without.length) await beginWork(assignment, without, kind, daysOff(), origin)
        atWork.push({ ...assignment, people: people.filter((person) => !without.includes(person)) })
      })
    },
  }
  const added: Step = {
    failure: `${after}, but not everyone has the new dates yet.`,
    sends: assigned,
    async run() {
      const grown = atWork.filter(({ plan, former }) => former && newDates(plan, former).length > 0)
      const holders = grown.flatMap(({ people }) => people)
      const had = lists?.() ?? workLists(origin)
      await had.read(holders, names)
      for (const assignment of grown) {
        const rows = addedWork(assignment, had, daysOff())
        for (const { users_id } of rows) begun.add(keyOf(assignment.work, users_id))
        await giveWork(rows, origin)
      }
    },
  }
  const slots: Step = {
    failure: `${after}, but its times are not saved yet.`,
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
    failure: `${after}, but no one will be alerted about late work yet.`,
    sends: newly,
    async run(given: readonly Assignment[]) {
      mailsFollow = given.length > 0 && (await escalate(given, kind, known!(), origin))
    },
  }
  const mails: Step = {
    failure: `${after}, but not everyone has been notified by email.`,
    sends: () => newly()[0],
    async run(given?: Assignment) {
      if (given && mailsFollow) await mailPeople(given, kind, notified, origin)
    },
  }

  const isPosted = kind.first !== 'asked'
  return [
    ...(isPosted ? [occurrences] : []),
    ...(kind.slots ? [slots] : []),
    ...(isPosted ? [] : [occurrences]),
    added,
    ...(kind.escalates ? [escalations] : []),
    ...(kind.mails ? [mails] : []),
  ]
}
