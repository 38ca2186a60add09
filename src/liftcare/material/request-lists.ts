/*
 * Describes the lists of material requests and loads their rows for the user's whole team.
 * `requests` puts a list together from an address, the shared columns and filters, and the team as
 * its scope. Its questions go through `ofTeam`, which sends them unchanged or, for a team too
 * large for one address, in several parts. The lists of approved and rejected requests are built
 * on `requests`, and the other exports are pieces from which similar lists can be made.
 */
import { mdiCurrencyInr, mdiImport } from '@mdi/js'
import { session } from '@/frame/session/session'
import type { useTeam } from '@/frame/people/use-team'
import type { ListAnswer } from '@/kit/lists/listed-rows'
import { notListed } from '@/kit/lists/not-listed'
import type { Column } from '@/kit/lists/record-rows'
import { VIEW } from '@/kit/lists/row-buttons'
import { fitsOneAddress } from '@/kit/requests/batches'
import { listOf } from '@/kit/requests/list-of'
import { joinedById, pagesOfWhole, readInBatches } from '@/kit/requests/read-in-batches'
import type { Id } from '@/kit/values/ids'
import {
  askByAddress,
  lookup,
  type PageButton,
  type ScopedFilter,
  type ScopedList,
  type ScopedQuestion,
} from '../lists/scoped-list'

export interface ListedRequest {
  id: Id
  mr_no: string
  customer_name: string | null
  lift_code: string
  open_approved_users?: number[] | null
}

/** The people whose requests the lists include. */
export type Team = Pick<ReturnType<typeof useTeam>, 'read'>

/**
 * Without a user id in the session this is 0, so the scope still contains a number.
 */
export const userId = () => session.number('USER_ID') ?? 0

/** Returns a function that loads the user's team, whose requests the lists include. */
export const scopeOf = (team: Team) => async () => ({
  reporting_to: await team.read(),
  logged_user_id: userId(),
})

type Ask = (question: ScopedQuestion) => Promise<ListAnswer<ListedRequest>>

/**
 * Returns `ask` for a list of the team's requests. If the team is too large for one address, it loads the
 * requests of everyone in several parts, and returns the page from them, newest first.
 */
export function ofTeam(ask: Ask): Ask {
  // This is created once for each list and not for each question, so that all pages of a list go
  // through the same reader.
  const readPage = pagesOfWhole<ListedRequest>()
  return async (question) => {
    const people = question.scope.reporting_to as readonly number[]
    if (fitsOneAddress(people)) return ask(question)
    async function readAll() {
      const answers = await readInBatches(people, async (reporting_to) =>
        listOf<ListedRequest>(
          await ask({ ...question, whole: true, scope: { ...question.scope, reporting_to } }),
        ),
      )
      // The reversal is what puts the newest requests first. `toReversed` returns a new array and
      // leaves the joined one as it is.
      return joinedById(answers).toReversed()
    }
    // A question for the whole list gets all rows at once, with their number as the count. Any
    // other question gets only its page.
    if (!question.whole) return readPage(question, question.words, readAll)
    const rows = await readAll()
    return { data: { data: rows, count: rows.length } }
  }
}

export const sno = { text: 'S.No', value: 'sno' }
export const actions = { text: 'Action', value: 'actions' }
export const facts: Column<ListedRequest>[] = [
  { text: 'MR No', value: 'mr_no', lead: true },
  { text: 'Customer Name', value: 'customer_name' },
  { text: 'Lift Code', value: 'lift_code' },
  { text: ' No of Items', value: 'item_requested', align: 'end' },
  { text: 'Ticket Ref/ TIS Ref', value: 'ticket_ref' },
]
export const raisedBy = { text: 'Raised By', value: 'raised_by' }
export const status = { text: 'Status', value: 'status', chip: true }

/**
 * The suffix goes before `_id` in the keys: by default the first key is `customer_id`, and with
 * `2` it would be `customer2_id`.
 */
export const filters = (suffix = ''): ScopedFilter[] => [
  {
    column: 'customer_name',
    label: 'Customer Name',
    key: `customer${suffix}_id`,
    offers: lookup('customer_name_dataset', 'customer_dtl', 'customername'),
  },
  {
    column: 'lift_code',
    label: 'Lift Code',
    key: `lift_code${suffix}_id`,
    offers: lookup('lift_code_dataset', 'lift', 'lift_code'),
  },
  {
    column: 'ticket_ref',
    label: 'Ticket Code',
    key: `ticket_code${suffix}_id`,
    offers: lookup('ticket_code_dataset', 'ticket_detail', 'ticket_code'),
  },
]
/**
 * This is separate from `filters`, so lists that use only those do not offer it.
 */
const raisedByFilter: ScopedFilter = {
  column: 'raised_by',
  label: 'Raised By',
  key: 'raised_by_id',
  offers: lookup('raised_by_dataset', 'users', 'name'),
}

/**
 * The action column appears only if buttons are passed, even if the array is empty.
 */
export const requests = (
  name: string,
  address: string,
  team: Team,
  buttons?: PageButton<ListedRequest>[],
): ScopedList<ListedRequest> => ({
  name,
  ask: ofTeam(askByAddress(address)),
  columns: [sno, ...(buttons ? [actions] : []), ...facts, raisedBy, status],
  filters: [...filters(), raisedByFilter],
  scope: scopeOf(team),
  narrowsByTyping: true,
  buttons,
})

export const view: PageButton<ListedRequest> = {
  ...VIEW,
  page: 'material_request_view',
  pageParams: ({ id }) => ({ params: { id } }),
}

/**
 * The quotation button calls `quote` with the request, while the other two lead to pages.
 */
export const approvedRequests = (team: Team, quote: (request: ListedRequest) => void) =>
  requests('Approved requests', 'get_mr_landing_data', team, [
    { name: 'quotation', icon: mdiCurrencyInr, color: 'primary', press: quote },
    view,
    { name: 'Indent', icon: mdiImport, page: 'indent_landing' },
  ])

/**
 * If the question fails, the error goes to `notListed`, whose result becomes the answer. The list
 * of approved requests passes such an error on. `ofTeam` returns an async function, so `catch`
 * also receives errors thrown while the question is prepared.
 */
export function rejectedRequests(team: Team): ScopedList<ListedRequest> {
  const list = requests('Rejected requests', 'get_mr_landing_data_rejected', team)
  return { ...list, ask: (question) => list.ask(question).catch(notListed) }
}
