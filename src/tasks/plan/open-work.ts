import { $tenant } from '@/frame/requests/http'
import type { Origin } from '@/frame/session/origin'
import type { NamedRecord } from '@/frame/requests/record-list'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { filterAsync } from '@/kit/requests/send-all'
import { answerOr } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'
import type { Work } from './work'
import { openWorkOf } from './work-of'

/** Assigned work as the list of a task returns it: with the person's name, but not their id. */
interface GivenWork {
  user_name: string
  /** Empty while the work is open. */
  completion_date: string | null
}

/** Loads the names of all users by id. Former employees are included because they may still have work. */
export async function readNames() {
  const answer = await $tenant.get('users')
  return new Map(listOf<NamedRecord>(answer).map(({ id, name }) => [String(id), name]))
}

/** Returns a function that finds out which people have no open work of a task or subtask. */
export function withoutOpenWork(origin: Origin, names: typeof readNames) {
  return async (work: Work, people: readonly Id[]): Promise<Id[]> => {
    const { task, subtask } = work
    const answer = await $tenant.get(
      subtask === undefined
        ? path`assigned_tasks_get/${task}/task_level_assign`
        : path`assigned_tasks_get/${subtask}/subtask_level_assign`,
    )
    const open = listOf<GivenWork>(answer).filter(({ completion_date }) => !completion_date)
    if (open.length === 0) return [...people]
    const holders = open.map(({ user_name }) => user_name)
    const unclaimed = [...holders]
    const nameOf = await names()
    const all = [...nameOf.values()]
    return filterAsync(people, async (person) => {
      const name = nameOf.get(String(person)) ?? ''
      if (!holders.includes(name)) return true
      if (all.indexOf(name) === all.lastIndexOf(name)) return false
      // If several people share a name, their own lists show who has the work. If such a list fails to load,
      // the number of open rows with that name decides.
      const isHeld = unclaimed.includes(name)
      if (isHeld) unclaimed.splice(unclaimed.indexOf(name), 1)
      return !(await answerOr(isHeld, async () => (await openWorkOf(person, work, origin)).length > 0))
    })
  }
}
