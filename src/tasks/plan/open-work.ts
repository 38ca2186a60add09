import { $tenant } from '@/frame/requests/http'
import type { NamedRecord } from '@/frame/requests/record-list'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { readOnce } from '@/kit/requests/read-once'
import type { Id } from '@/kit/values/ids'
import type { Work } from './work'

/** Work that somebody has got, as its list gives it: without his id. */
interface GivenWork {
  user_name: string
  /** Empty as long as the work is open. */
  completion_date: string | null
}

/** Those who have left can hold work as well. */
async function readNames() {
  const answer = await $tenant.get('users')
  return new Map(listOf<NamedRecord>(answer).map(({ id, name }) => [String(id), name]))
}

/** Answers who of some people has no open work of a task or subtask. */
export function workSeeker() {
  const names = readOnce(readNames)

  return async ({ task, subtask }: Work, people: readonly Id[]): Promise<Id[]> => {
    const answer = await $tenant.get(
      subtask === undefined
        ? path`assigned_tasks_get/${task}/task_level_assign`
        : path`assigned_tasks_get/${subtask}/subtask_level_assign`,
    )
    const open = listOf<GivenWork>(answer).filter(({ completion_date }) => !completion_date)
    if (open.length === 0) return [...people]
    const holders = open.map(({ user_name }) => user_name)
    const nameOf = await names()
    return people.filter((person) => {
      const place = holders.indexOf(nameOf.get(String(person)) ?? '')
      // Of two people with one name, each needs work of his own.
      if (place >= 0) holders.splice(place, 1)
      return place < 0
    })
  }
}
