import { mdiCheckDecagramOutline } from '@mdi/js'
import { $tenant } from '@/frame/requests/http'
import type { Question } from '@/kit/lists/filtered-list'
import { askInPages, NOTHING, type ScopedList, type ShownList } from '../lists/scoped-list'
import {
  actions,
  facts,
  filters,
  scopeOf,
  sno,
  status,
  userId,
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

/**
 * The requests that wait for a technical decision, and those that wait for a commercial one. Each table has filters and
 * pages of its own, but one question with all of them goes to both addresses at every read. The text searched for is that
 * of the technical table.
 */
export function requestsToApprove(team: Team, listOf: (stage: Stage) => ShownList<ListedRequest>) {
  const asked: Partial<Record<Stage, Question>> = {}
  /** The list that was read first waits for the question of the other. */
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
      // When the tab opens, both are read anyway.
      setTimeout(() => first?.stage === stage && void listOf(otherOf[stage]).list.read())
    }
    return first.met
  }

  function members() {
    const pages = (['technical', 'commercial'] as const).flatMap((stage) => {
      const { page, size } = asked[stage]!
      return [
        [`${stages[stage].page}_page`, page],
        [`${stages[stage].page}_pageSize`, size],
      ]
    })
    const { search_Text_value } = asked.technical!.words
    return {
      ...Object.fromEntries(pages),
      ...asked.technical!.words,
      ...asked.commercial!.words,
      search_Text_value,
    }
  }

  return (stage: Stage): ScopedList<ListedRequest> => {
    const { name, address, suffix } = stages[stage]
    return {
      name,
      scope: scopeOf(team),
      columns: [sno, actions, ...facts, status],
      filters: filters(suffix),
      narrowsByTyping: stage === 'technical',
      async ask({ scope, ...question }) {
        asked[stage] = question
        await meetOther(stage)
        const text = asked.technical!.words.search_Text_value
        listOf('commercial').list.type(text === NOTHING ? '' : String(text))
        return askInPages<ListedRequest>(question, async (page, size) => {
          const own = { [`${stages[stage].page}_page`]: page, [`${stages[stage].page}_pageSize`]: size }
          const params = { ...scope, count_flag: 'true', is_off_set: 'true', ...members(), ...own }
          return (await $tenant.get(address, { params })).data
        })
      },
      buttons: [
        {
          icon: mdiCheckDecagramOutline,
          color: 'success',
          name: 'Approve',
          page: 'material_request_approval',
          when: ({ open_approved_users }) => open_approved_users?.includes(userId()),
          tells: ({ id }) => ({ params: { id } }),
        },
      ],
    }
  }
}
