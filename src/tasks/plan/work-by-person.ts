import type { Origin } from '@/frame/session/origin'
import { global_push_toast } from '@/kit/messages/toast'
import { fewNames } from '@/kit/requests/partly-saved'
import { logFailure } from '@/kit/requests/log'
import { sendAll } from '@/kit/requests/send-all'
import { today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import type { Occurrence } from './occurrence'
import type { readNames } from './open-work'
import { workOf } from './work-of'

/** Timeout in milliseconds. It is short because the save can continue without this data. */
const PATIENCE = 20_000

/** Loads people's work from today on. Each list is loaded only once, even if several tasks need it. */
export function workLists(origin: Origin) {
  const lists = new Map<string, Occurrence[]>()

  /** Loads the lists of these people. One that cannot be loaded counts as empty, and the user is warned. */
  async function read(people: readonly Id[], names: typeof readNames) {
    const unread = [...new Set(people.map(String))].filter((person) => !lists.has(person))
    const { done, failed } = await sendAll(unread, (person) => workOf(person, origin, today(), PATIENCE))
    for (const { item, answer } of done) lists.set(item, answer)
    for (const { item } of failed) lists.set(item, [])
    if (!failed[0]) return
    logFailure('Work of people', failed[0].error)
    const nameOf = await names()
    const owners = fewNames(failed.map(({ item }) => nameOf.get(item) ?? item))
    global_push_toast(
      'error',
      `The work of ${owners} could not be loaded. If new dates are missing there, remove them from the plan, save, and add them again.`,
    )
  }

  return { read, of: (person: Id) => lists.get(String(person)) ?? [] }
}

export type WorkLists = ReturnType<typeof workLists>
