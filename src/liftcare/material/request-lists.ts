import { mdiCheckDecagramOutline, mdiCurrencyInr, mdiImport } from '@mdi/js'
import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import type { useTeam } from '@/frame/use-team'
import type { Question } from '@/kit/lists/filtered-list'
import type { Column } from '@/kit/lists/record-rows'
import { VIEW } from '@/kit/lists/row-buttons'
import type { Id } from '@/kit/values/ids'
import {
  askByAddress,
  lookup,
  NOTHING,
  type PageButton,
  type ScopedFilter,
  type ScopedList,
  type ShownList,
} from '../lists/scoped-list'

export interface ListedRequest {
  id: Id
  mr_no: string
  customer_name: string | null
  lift_code: string
  open_approved_users?: number[] | null
}

const userId = () => session.number('USER_ID') ?? 0

/** The lists are told whose work their reader looks after. */
const scopeOf = (team: ReturnType<typeof useTeam>) => async () => ({
  ...{ reporting_to: await team.read(), logged_user_id: userId() },
})

const sno = { text: 'S.No', value: 'sno' }
const actions = { text: 'Action', value: 'actions' }
const facts: Column<ListedRequest>[] = [
  { text: 'MR No', value: 'mr_no', lead: true },
  { text: 'Customer Name', value: 'customer_name' },
  { text: 'Lift Code', value: 'lift_code' },
  { text: ' No of Items', value: 'item_requested', align: 'end' },
  { text: 'Ticket Ref/ TIS Ref', value: 'ticket_ref' },
]
const raisedBy = { text: 'Raised By', value: 'raised_by' }
const status = { text: 'Status', value: 'status' }

const filters = (suffix = ''): ScopedFilter[] => [
  {
    ...{ column: 'customer_name', label: 'Customer Name', key: `customer${suffix}_id` },
    offers: lookup('customer_name_dataset', 'customer_dtl', 'customername'),
  },
  {
    ...{ column: 'lift_code', label: 'Lift Code', key: `lift_code${suffix}_id` },
    offers: lookup('lift_code_dataset', 'lift', 'lift_code'),
  },
  {
    ...{ column: 'ticket_ref', label: 'Ticket Code', key: `ticket_code${suffix}_id` },
    offers: lookup('ticket_code_dataset', 'ticket_detail', 'ticket_code'),
  },
]
const raisedByFilter: ScopedFilter = {
  ...{ column: 'raised_by', label: 'Raised By', key: 'raised_by_id' },
  offers: lookup('raised_by_dataset', 'users', 'name'),
}

type Team = ReturnType<typeof useTeam>

const requests = (
  name: string,
  address: string,
  team: Team,
  buttons?: PageButton<ListedRequest>[],
): ScopedList<ListedRequest> => ({
  name,
  ask: askByAddress(address),
  columns: [sno, ...(buttons ? [actions] : []), ...facts, raisedBy, status],
  filters: [...filters(), raisedByFilter],
  scope: scopeOf(team),
  narrowsByTyping: true,
  buttons,
})

export const approvedRequests = (team: Team, quote: (request: ListedRequest) => void) =>
  requests('Approved requests', 'get_mr_landing_data', team, [
    { ...{ name: 'quotation', icon: mdiCurrencyInr, color: 'primary' }, press: quote },
    { ...VIEW, page: 'material_request_view', tells: ({ id }) => ({ params: { id } }) },
    { ...{ name: 'Indent', icon: mdiImport, page: 'indent_landing' } },
  ])
export const pendingRequests = (team: Team) =>
  requests('Pending requests', 'get_mr_landing_data_pending', team)
export const rejectedRequests = (team: Team) =>
  requests('Rejected requests', 'get_mr_landing_data_rejected', team)

export type Stage = 'technical' | 'commercial'

const stages = {
  technical: {
    ...{ name: 'Technical', address: 'get_mr_landing_data_tobe_approved', suffix: '' },
    page: 'to_be_approved',
  },
  commercial: {
    ...{ name: 'Commercial', address: 'get_mr_landing_data_tobe_approved_comm', suffix: '_comm' },
    page: 'to_be_approved_comm',
  },
}

/**
 * The requests that wait for a technical decision, and those that wait for a commercial one. Each table has filters and
 * pages of its own, but one question with all of them goes to both addresses at every read.
 */
export function requestsToApprove(team: Team, listOf: (stage: Stage) => ShownList<ListedRequest>) {
  const asked: Partial<Record<Stage, Question>> = {}
  /** The first of the two waits for the question of the other. */
  let release: (() => void) | undefined

  const members = () => {
    const pages = (['technical', 'commercial'] as const).flatMap((stage) => {
      const { page, size } = asked[stage]!
      return [
        [`${stages[stage].page}_page`, page],
        [`${stages[stage].page}_pageSize`, size],
      ]
    })
    return { ...Object.fromEntries(pages), ...asked.technical!.words, ...asked.commercial!.words }
  }

  return (stage: Stage): ScopedList<ListedRequest> => {
    const { name, address, suffix } = stages[stage]
    const other = stage === 'technical' ? 'commercial' : 'technical'
    return {
      name,
      scope: scopeOf(team),
      columns: [sno, actions, ...facts, status],
      filters: filters(suffix),
      narrowsByTyping: true,
      async ask({ scope, ...question }) {
        asked[stage] = question
        if (release) {
          release()
          release = undefined
        } else {
          const text = question.words.search_Text_value
          const { list } = listOf(other)
          const met = new Promise<void>((resolve) => (release = resolve))
          list.type(text === NOTHING ? '' : String(text))
          void list.read()
          await met
        }
        const params = { ...scope, count_flag: 'true', is_off_set: String(!question.whole), ...members() }
        const { data } = await $tenant.get(address, { params })
        return { data: { data: data.data, count: data.total_count } }
      },
      buttons: [
        {
          ...{ icon: mdiCheckDecagramOutline, color: 'success', name: 'Approve' },
          page: 'material_request_approval',
          when: ({ open_approved_users }) => open_approved_users?.includes(userId()),
          tells: ({ id }) => ({ params: { id } }),
        },
      ],
    }
  }
}
