/*
 * Saves a material request in three ordered steps: the record, its lines, then the request for
 * approval. The steps share `requestId`, which the first one sets and the other two read when they
 * run, so they depend on that order. The form is passed as a function and read again at each run,
 * so a repeated step sends what the form holds by then. A search for begun requests without lines
 * supports the creation step.
 */
import { approvalOpener } from '@/approvals/ask-approvers'
import type { ApprovalLevel } from '@/approvals/rows'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { Step } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { foundOrNone, ifListed } from '@/kit/requests/rejections'
import { listOf, noneIfMissing } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { matchingRows, type Id } from '@/kit/values/ids'
import { NOTHING } from '../lists/scoped-list'
import { readLines, requestLine, type RequestRow, type RequestType } from './request'
import { lineStore } from './store-lines'

export interface RequestForm {
  mr_type: RequestType | null
  policy_type: Id | null
  lift_id: Id | null
  lift_code: string
  rows: RequestRow[]
}

interface ListedRequest {
  id: Id
  lift_code: string
  /** The number of lines. */
  item_requested: number
}

/**
 * Returns the user's requests for this lift that have no lines yet, newest last. One of them may be a request
 * whose response was lost. Returns undefined if there may be others, but the server does not list them.
 */
async function begunRequests(
  { lift_id, lift_code }: Pick<RequestForm, 'lift_id' | 'lift_code'>,
  waits: boolean,
): Promise<ListedRequest[] | undefined> {
  const userId = session.number('USER_ID')
  const params = {
    reporting_to: [userId],
    logged_user_id: userId,
    count_flag: 'true',
    page: 1,
    pageSize: 50,
    is_off_set: 'true',
    search_Text_value: NOTHING,
    customer_id: NOTHING,
    lift_code_id: [lift_id],
    ticket_code_id: NOTHING,
    raised_by_id: [userId],
  }
  const read = async (address: string) => listOf<ListedRequest>(await $tenant.get(address, { params }))
  const [waiting, approved] = await Promise.all([
    foundOrNone(ifListed(read('get_mr_landing_data_pending'))),
    foundOrNone(read('get_mr_landing_data')),
  ])
  // The count is compared as text, so 0 and "0" both match, while a missing count does not. Ids
  // are compared as numbers, which puts 9 before 10.
  const begun = matchingRows([...(waiting ?? []), ...approved], { lift_code })
    .filter(({ item_requested }) => String(item_requested) === '0')
    .sort((one, other) => Number(one.id) - Number(other.id))
  // An empty `waiting` list is truthy and proves that the pending requests were read. Undefined
  // results if nothing was found, `waiting` is missing and the request needs approval; without
  // approval levels the same case gives an empty list.
  return begun.length || waiting || !waits ? begun : undefined
}

/** Returns the steps that save a request with its lines and send it for approval. */
export function requestSteps(
  form: () => RequestForm,
  ticket_id: Id | null,
  levels: ApprovalLevel[],
  itemName: (id: Id) => string,
): Step[] {
  const record = () => {
    const { mr_type, policy_type, lift_id, lift_code } = form()
    return {
      active: true,
      mr_type,
      policy_type,
      lift_id,
      lift_code,
      ticket_id: ticket_id ?? '',
      raise_flag: ticket_id !== null,
      status: 'Just Created',
      created_by: session.number('USER_ID'),
    }
  }
  const create = createOnce({
    find: (sent: ReturnType<typeof record>) => begunRequests(sent, levels.length > 0),
    // No requests need to be excluded: older ones have lines.
    known: () => [],
    create: async (material_request) =>
      (await $tenant.post('material_request', { material_request })).data.data as { id: Id },
    change: ({ id }, material_request) => $tenant.put(path`material_request/${id}`, { material_request }),
  })
  // Stays 0 until the first step has run. The callbacks below read the variable when they are
  // called, not when they are built.
  let requestId: Id = 0
  const storeLines = lineStore<ReturnType<typeof requestLine>>({
    async read() {
      const lines = await noneIfMissing(readLines(requestId))
      // This key must list the same three values in the same order as `keyOf` below, although the
      // field names differ: item 7, quantity 2 and reason 3 give "7,2,3" on both sides.
      return lines.map(({ mr_items_id: id, ...line }) => ({
        id,
        key: [line.item_requested, line.quantity, line.reason_for_requirement].join(),
        name: `${line.quantity} × ${itemName(line.item_requested)}`,
      }))
    },
    keyOf: (line) => [line.item_mstr_id, line.quantity, line.reason_for_requirement_id].join(),
    create: (mr_items) => $tenant.post('mr_items', { mr_items }),
  })
  const open = approvalOpener('MR', levels)

  return [
    {
      failure: 'The request was not raised.',
      sends: record,
      async run() {
        requestId = (await create(record())).id
      },
    },
    {
      failure: 'The request is raised, but some of its lines are missing.',
      sends: () => form().rows,
      run: () => storeLines(form().rows.map((row) => requestLine(row, requestId))),
    },
    { failure: 'The request is raised, but was not sent for approval.', run: () => open(Number(requestId)) },
  ]
}
