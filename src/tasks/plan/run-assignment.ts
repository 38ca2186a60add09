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
import { everyDay } from './days-off'
import { escalate, mailPeople } from './escalate-work'
import { addedWork, beginWork, giveWork, signedBy } from './give-work'
import { readNames, workSeeker } from './open-work'
import { scheduleRows, type Assignment, type Work } from './work'
import { workLists, type WorkLists } from './work-by-person'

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
  /** What people have got, where several runs of a save ask for it; each press of "Save" has its own. */
  lists?: () => WorkLists
}

/**
 * Puts work into people's lists. Each step goes on where it has failed: nobody gets the same work twice, be it that an
 * answer was lost or that only a time was corrected.
 */
export function assignmentSteps({ kind, assignments, after, known, isNew, lists }: Run): Step[] {
  const origin = currentOrigin()
  const names = readOnce(readNames)
  const lacking = workSeeker(origin, names)
  const daysOff = () => known?.().daysOff ?? everyDay
  const assigned = () => assignments().filter(({ people }) => people.length > 0)
  /** Who has got which work here: escalations and mails are about that alone. */
  const begun = new Set<string>()
  /** The same for those alone who have been at work already. */
  let atWork: Assignment[] = []
  const keyOf = (work: Work, person: Id) => `${addressOf(work)} ${person}`
  const newly = () =>
    assigned()
      .map((one) => ({ ...one, people: one.people.filter((person) => begun.has(keyOf(one.work, person))) }))
      .filter(({ people }) => people.length > 0)
  let hasSlots = !isNew
  let mailsFollow = false
  const told: Id[] = []

  const occurrences: Step = {
    failure: `${after}, but not everyone has the work yet.`,
    sends: assigned,
    run(given: readonly Assignment[]) {
      atWork = []
      return sendEach(given, async (assignment) => {
        const { work, people } = assignment
        const without = await lacking(work, people)
        // An answer can be lost although they have it.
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
      if (given && mailsFollow) await mailPeople(given, kind, told, origin)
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
