import { $tenant } from '@/frame/requests/http'
import type { NamedRecord } from '@/frame/requests/record-list'
import type { Origin } from '@/frame/session/origin'
import { global_push_toast } from '@/kit/messages/toast'
import { listOf, noneIfMissing } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { ifFound } from '@/kit/requests/rejections'
import { fewNames } from '@/kit/requests/partly-saved'
import { path } from '@/kit/requests/path'
import { readOnce } from '@/kit/requests/read-once'
import { sendAll } from '@/kit/requests/send-all'
import { today } from '@/kit/values/dates'
import { groupByFirst } from '@/kit/values/groups'
import { toIds, type Id } from '@/kit/values/ids'
import type { DaysOff } from './days-off'
import { addedDates, type Had } from './missing-times'
import { isHandedOverOnce, type Occurrence } from './occurrence'
import { firstAfter, hasOtherKind } from './succession/changed-plan'
import type { Assignment, Work } from './work'
import { isOf, workOf } from './work-of'

/** Assigned work as the list of a task returns it: with the person's name, but not their id. */
export interface ListedWork {
  user_name: string
  start_date?: string
  end_time?: string | null
  /** Empty while the work is open. */
  completion_date: string | null
}

export const isOpen = ({ completion_date }: ListedWork) => !completion_date

/** Loads everyone's work of a task or subtask, open and closed. */
export const readListed = async ({ task, subtask }: Work) =>
  listOf<ListedWork>(
    await $tenant.get(
      subtask === undefined
        ? path`assigned_tasks_get/${task}/task_level_assign`
        : path`assigned_tasks_get/${subtask}/subtask_level_assign`,
    ),
  )

/** Whether the work is due today or later, or may be. */
const isAhead = ({ start_date }: ListedWork) => !start_date || start_date >= today()

/** A user with the rows of a task's list that have their name. */
interface Holder {
  id: string
  name: string
  rows: readonly ListedWork[]
  /** Whether the rows may belong to someone else with the same name. */
  isShared: boolean
}

/** Returns the users who have had some of the listed work. */
function holdersOf(listed: readonly ListedWork[], users: readonly NamedRecord[]): Holder[] {
  const groups = groupByFirst(listed, ({ user_name }) => user_name)
  const rowsOf = new Map(groups.map((rows) => [rows[0]!.user_name, rows]))
  return groupByFirst(users, ({ name }) => name).flatMap((namesakes) => {
    const rows = rowsOf.get(namesakes[0]!.name) ?? []
    const isShared = namesakes.length > 1
    return rows.length ? namesakes.map(({ id, name }) => ({ id: String(id), name, rows, isShared })) : []
  })
}

/** Timeout in milliseconds. It is short because the save can continue without a person's list. */
const PATIENCE = 20_000

/** The number of lists that can be loaded without slowing down the save. */
const FEW = 20

/** A person who may lack some of the work. */
export interface Candidate {
  person: Id
  /** What they have had since today, and all their open work. */
  had: readonly Had[]
  /** Dates of the plan that are new to them. */
  added: readonly string[]
  /** Whether they have never had any of it. */
  isNew: boolean
}

/**
 * Returns a function that finds out who may lack some of the work. The list of the task does not say whether
 * work was handed over for one time only, so people's own lists are loaded as well. Several tasks share them.
 */
export function workSoFar(origin: Origin) {
  // Former employees are included, because they may still have work.
  const readUsers = readOnce(async () => listOf<NamedRecord>(await $tenant.get('users')))
  const lists = new Map<string, { since: string; list: Promise<Occurrence[]> }>()

  /** Loads a person's work since today, and all their open work that is listed. */
  function readList({ id, rows }: Holder) {
    const [since = ''] = [today(), ...rows.filter(isOpen).map(({ start_date }) => start_date ?? '')].sort()
    const known = lists.get(id)
    if (known && known.since <= since) return known.list
    const list = workOf(id, origin, since || 'noDate', PATIENCE)
    lists.set(id, { since, list })
    return list
  }

  /**
   * Returns an empty list if none of these people has had the work. The list of a task may be missing because
   * it is empty, but if that were wrong, everyone would get the work twice.
   */
  async function confirmNone(work: Work, people: readonly Id[]): Promise<ListedWork[]> {
    const ownWork = (person: Id) => noneIfMissing(workOf(person, origin, 'noDate', PATIENCE))
    const { done, failed } = await sendAll(people, ownWork)
    if (failed[0]) throw failed[0].error
    if (done.some(({ answer }) => answer.some(isOf(work)))) throw new Error('The work of a task is missing')
    return []
  }

  return async function candidatesOf(
    assignment: Assignment,
    daysOffFor: (person: Id) => DaysOff,
  ): Promise<Candidate[]> {
    const { work, plan, former = {}, people } = assignment
    // No one can have work from a task or subtask that had no frequency before.
    const mayHaveWork = former.frequency ? toIds(former.assignes) : []
    const listed = (await ifFound(readListed(work))) ?? (await confirmNone(work, mayHaveWork))
    if (listed.length === 0) return people.map((person) => ({ person, had: [], added: [], isNew: true }))

    const holders = holdersOf(listed, await readUsers())
    const assigned = new Set(people.map(String))
    const before = new Set(toIds(former.assignes).map(String))
    const added = addedDates(plan, former)
    /** The first day on which people with later open work may lack something. */
    const [firstAdded] = hasOtherKind(former, plan) ? [today()] : [...added].sort()
    /** Whether the person's open work is most likely their own, and leads to everything else. */
    const isSettled = ({ id, rows, isShared }: Holder) =>
      before.has(id) &&
      !isShared &&
      rows.some(isOpen) &&
      (!firstAdded || rows.every((row) => !isOpen(row) || (row.start_date && row.start_date <= firstAdded)))

    const current = holders.filter(({ rows }) => rows.some((row) => isOpen(row) || isAhead(row)))
    const unclear = current.filter((holder) => assigned.has(holder.id) && !isSettled(holder))
    const rowsOf = new Map(holders.map(({ id, rows }) => [id, rows]))
    /** Whether the person has open work by the plan's next day. Later work may come from an earlier plan. */
    function isSupplied(person: Id) {
      const next = firstAfter(today(), plan, daysOffFor(person))?.start_date
      return rowsOf
        .get(String(person))
        ?.some((row) => isOpen(row) && (!next || (row.start_date ?? '') <= next))
    }
    const mayLackWork = firstAdded || unclear.length > 0 || !people.every(isSupplied)
    const { done, failed } = await sendAll(mayLackWork && current.length <= FEW ? current : unclear, readList)
    tellUnread(failed.filter(({ item }) => unclear.includes(item) && item.rows.some(isOpen)))

    const own = new Map(done.map(({ item, answer }) => [item.id, answer.filter(isOf(work))]))
    /**
     * Work that was handed over for one time only. No list says by whom, so everyone who was already doing
     * the task counts as having had it.
     */
    const lent = [...own.values()].flat().filter(isHandedOverOnce)
    return people.flatMap((person) => {
      const id = String(person)
      const rows = rowsOf.get(id) ?? []
      // The person's own list was not loaded, so assume that their open work is all they need.
      if (!own.has(id) && rows.some(isOpen)) return []
      const mine = own.get(id) ?? []
      const wasDoing = before.has(id) || mine.some((row) => !isHandedOverOnce(row))
      const had = wasDoing ? [...mine, ...lent] : mine
      return {
        person,
        had,
        added: before.has(id) ? added : addedDates(plan, {}),
        isNew: rows.length + had.length === 0,
      }
    })
  }
}

/** Warns that these people get nothing, because their open work could not be loaded. */
function tellUnread(failed: readonly { item: Holder; error: unknown }[]) {
  if (!failed[0]) return
  logFailure('Work of people', failed[0].error)
  const owners = fewNames(failed.map(({ item }) => item.name))
  global_push_toast(
    'error',
    `The work of ${owners} could not be loaded. If something is missing there, undo your change, save, and repeat it.`,
  )
}
