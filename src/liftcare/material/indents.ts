import type { Scope } from '@/frame/people/user-scope'
import { $tenant } from '@/frame/requests/http'
import type { Question } from '@/kit/lists/filtered-list'
import type { ListAnswer } from '@/kit/lists/listed-rows'
import { listOf } from '@/kit/requests/list-of'
import { readOnce } from '@/kit/requests/read-once'
import { foundOrNone, wasRejected } from '@/kit/requests/rejections'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import type { Id } from '@/kit/values/ids'
import { askByAddress, NOTHING } from '../lists/scoped-list'
import { approvedRequests, type ListedRequest, type Team } from './request-lists'

/** An approved material request that goes to the store. */
export interface Indent extends ListedRequest {
  branch?: string | null
}

/** Loads the indents from the list of approved requests, and the branch of each with a separate request. */
async function askRequests(team: Team, question: Question): Promise<ListAnswer<Indent>> {
  const { ask, scope, filters = [] } = approvedRequests(team, () => {})
  const nothing = Object.fromEntries(filters.map(({ key }) => [key, NOTHING]))
  const words = { ...nothing, ...question.words }
  const { data } = await ask({ ...question, words, scope: await scope!() })
  const { done } = await sendAll(data.data ?? [], ({ id }) => $tenant.get(path`get_mr_Forquotation/${id}`))
  const branches = new Map(done.map(({ item, answer }) => [item, answer.data.data?.branch]))
  return { data: { ...data, data: data.data?.map((row) => ({ ...row, branch: branches.get(row) })) } }
}

/** Loads the ids of all users, because the store serves more than its own team. */
async function readEveryone() {
  const read = async (active: boolean) =>
    listOf<{ id: Id }>(await $tenant.get('users', { params: { active } }))
  const people = await Promise.all([read(true), foundOrNone(read(false))])
  return people.flat().map(({ id }) => Number(id))
}

export function askIndents() {
  const everyone = { read: readOnce(readEveryone) }
  return (question: Question & { scope: Scope }) =>
    askByAddress('get_indent_landing_data')<Indent>(question).catch((error: unknown) => {
      if (!wasRejected(error)) throw error
      return askRequests(everyone, question)
    })
}
