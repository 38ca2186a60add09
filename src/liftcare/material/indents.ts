import type { Scope } from '@/frame/people/user-scope'
import { $tenant } from '@/frame/requests/http'
import type { Question } from '@/kit/lists/filtered-list'
import type { ListAnswer } from '@/kit/lists/listed-rows'
import { wasRejected } from '@/kit/requests/rejections'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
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

export const askIndents = (team: Team) => (question: Question & { scope: Scope }) =>
  askByAddress('get_indent_landing_data')<Indent>(question).catch((error: unknown) => {
    if (!wasRejected(error)) throw error
    return askRequests(team, question)
  })
