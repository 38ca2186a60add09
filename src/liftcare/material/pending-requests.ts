import { ref } from 'vue'
import { emptyIfMissing } from '@/kit/lists/listed-rows'
import { notListed } from '@/kit/lists/not-listed'
import { pageOf } from '@/kit/lists/record-rows'
import { listOf } from '@/kit/requests/list-of'
import { joinedById } from '@/kit/requests/read-in-batches'
import { isNotFound } from '@/kit/requests/rejections'
import { NOTHING, type ScopedList, type ScopedQuestion } from '../lists/scoped-list'
import { filters, raisedBy, requests, view, type ListedRequest, type Team } from './request-lists'
import { stageAsker, stagePage } from './requests-to-approve'

/**
 * Loads the requests that are waiting for approval in either stage. The filters apply to both
 * stages, except for "Raised By", which these lists do not have.
 */
async function readWaiting(question: ScopedQuestion): Promise<ListedRequest[]> {
  const { search_Text_value, ...words } = question.words
  const chosen = filters().map(({ key }) => words[key])
  const filtersOf = (suffix = '') =>
    Object.fromEntries(filters(suffix).map(({ key }, place) => [key, chosen[place]]))
  const first = { page: 1, size: question.size }
  const members = () => ({
    ...stagePage('technical', first),
    ...stagePage('commercial', first),
    ...filtersOf(),
    ...filtersOf('_comm'),
    search_Text_value,
  })
  const answers = await Promise.all(
    (['technical', 'commercial'] as const).map((stage) =>
      emptyIfMissing(stageAsker(stage, members)({ ...question, whole: true })),
    ),
  )
  return joinedById(answers.map((answer) => listOf<ListedRequest>(answer)))
}

/** Lists the pending requests. If the server has no such list, this joins those that wait for approval. */
export function pendingRequests(team: Team): ScopedList<ListedRequest> {
  const list = requests('Pending requests', 'get_mr_landing_data_pending', team, [view])
  const isJoined = ref(false)

  async function askStages(question: ScopedQuestion, refusal: unknown) {
    if (!isNotFound(refusal)) throw refusal
    const rows = await readWaiting(question)
    // Requests without approvers are in neither stage, so there may be others.
    const isWhole = Object.values(question.words).every((word) => word === NOTHING)
    if (!rows.length && isWhole) notListed(refusal)
    if (rows.length) isJoined.value = true
    return { data: { data: question.whole ? rows : pageOf(rows, question), count: rows.length } }
  }
  return {
    ...list,
    get columns() {
      return list.columns.filter((column) => column !== raisedBy || !isJoined.value)
    },
    ask: (question) => list.ask(question).catch((refusal: unknown) => askStages(question, refusal)),
  }
}
