import { mdiCheckDecagramOutline } from '@mdi/js'
import { $tenant } from '@/frame/requests/http'
import type { Question } from '@/kit/lists/filtered-list'
import { canDecide } from '../approvals/open-users'
import { askInPages, NOTHING, type ScopedList, type ShownList } from '../lists/scoped-list'
import {
  actions,
  facts,
  filters,
  ofTeam,
  scopeOf,
  sno,
  status,
  type ListedRequest,
  type Team,
} from './request-lists'

export type Stage = 'technical' | 'commercial'

const stages = {
  technical: {
    name: 'Technical',
    address: 'get_mr_landing_data_tobe_approved',
    suffix: '',
    page: 'to_be_approved',
  },
  commercial: {
    name: 'Commercial',
    address: 'get_mr_landing_data_tobe_approved_comm',
    suffix: '_comm',
    page: 'to_be_approved_comm',
  },
}
const otherOf = { technical: 'commercial', commercial: 'technical' } as const

/** Returns the page parameters of a stage. */
export const stagePage = (stage: Stage, { page, size }: Pick<Question, 'page' | 'size'>) => ({
  [`${stages[stage].page}_page`]: page,
  [`${stages[stage].page}_pageSize`]: size,
})

/** Returns `ask` for the requests of a stage. `members` returns the pages and the filters of both stages. */
export const stageAsker = (stage: Stage, members: () => object) =>
  ofTeam(({ scope, ...part }) =>
    askInPages<ListedRequest>(part, async (page, size) => {
      const own = stagePage(stage, { page, size })
      const params = { ...scope, count_flag: 'true', is_off_set: 'true', ...members(), ...own }
      return (await $tenant.get(stages[stage].address, { params })).data
    }),
  )

/**
 * Returns a function that defines the list for a stage: the requests waiting for technical or for commercial
 * approval. Each list has its own filters and pages, but the server needs those of both in every request. The
 * search text of the technical list counts for both.
 */
export function requestsToApprove(team: Team, listOf: (stage: Stage) => ShownList<ListedRequest>) {
  const asked: Partial<Record<Stage, Question>> = {}
  /** The list that loads first. It waits for the filters of the other one. */
  let first: { stage: Stage; met: Promise<void>; meet: () => void } | undefined

  function meetOther(stage: Stage): Promise<void> | undefined {
    if (first && first.stage !== stage) {
      first.meet()
      first = undefined
      return
    }
    if (!first) {
      let meet = () => {}
      const met = new Promise<void>((resolve) => (meet = resolve))
      first = { stage, met, meet }
      // Waits a moment first: when the tab opens, the other list loads anyway.
      setTimeout(() => first?.stage === stage && void listOf(otherOf[stage]).list.read())
    }
    return first.met
  }

  function members() {
    const { search_Text_value } = asked.technical!.words
    return {
      ...stagePage('technical', asked.technical!),
      ...stagePage('commercial', asked.commercial!),
      ...asked.technical!.words,
      ...asked.commercial!.words,
      search_Text_value,
    }
  }

  return (stage: Stage): ScopedList<ListedRequest> => {
    const { name, suffix } = stages[stage]
    const ask = stageAsker(stage, members)
    return {
      name,
      scope: scopeOf(team),
      columns: [sno, actions, ...facts, status],
      filters: filters(suffix),
      narrowsByTyping: stage === 'technical',
      async ask(question) {
        asked[stage] = question
        await meetOther(stage)
        const text = asked.technical!.words.search_Text_value
        listOf('commercial').list.type(text === NOTHING ? '' : String(text))
        return ask(question)
      },
      buttons: [
        {
          icon: mdiCheckDecagramOutline,
          color: 'success',
          name: 'Approve',
          page: 'material_request_approval',
          when: canDecide,
          pageParams: ({ id }) => ({ params: { id } }),
        },
      ],
    }
  }
}
