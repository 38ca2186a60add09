/*
 * Serves requests for material, from their creation through two stages of approval to the lists of
 * approved ones. Most lists are built by `requestsThat`, which joins three conditions: whose
 * requests to show, which parameters to accept and which state to select. The two lists of open
 * approvals receive one shared query, so `inStage` picks out the page parameters of its own stage
 * before it reads. Changes to a request depend on whether it already has approvers.
 */
import type { Call, Calls, Handler } from '../../engine/call'
import { usersBelow } from '../../engine/people'
import { present } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import { unguarded, visibleRow } from '../../engine/scope'
import type { Names, Row } from '../../engine/table'
import { same, toIds } from '../../engine/values'
import { latestRows } from '../../mechanisms/approvals/rounds'
import { list } from '../../mechanisms/list'
import { addRow, changeRow, readFields } from '../../mechanisms/write'
import { stateOf, unapproved } from '../../tables/states'
import {
  changeMany,
  deciders,
  forReader,
  heading,
  inState,
  isWaiting,
  linesOf,
  requests,
} from './material-decisions'

const requestNames: Names = {
  mr_no: 'id',
  customer_name: 'lift_id.customer_id.customername',
  // Counts lines and not quantities: five pieces of one item and two of another give 2.
  item_requested: ({ id }, records) => linesOf(records, id).length,
  ticket_ref: 'ticket_id.ticket_code',
  raised_by: 'created_by.name',
  ...deciders('MR'),
}
const REQUEST = 'mr_no customer_name lift_code item_requested ticket_ref status'

/** Selects the requests raised by the people in "reporting_to", if they are in the user's team. */
const inScope = (call: Call) => {
  const team = usersBelow(call)
  // Asked ids outside the team are dropped. With 4 and 9 asked for and a team of 4 and 7, only
  // requests created by 4 are shown. If no id is left, no request passes.
  const asked = toIds(call.query.list('reporting_to')).filter((id) => team.has(id))
  return ({ created_by }: Row) => asked.includes(Number(created_by))
}

/**
 * The suffix keeps the filters of the two approval lists apart: `_comm` turns `customer_id` into
 * `customer_comm_id`, and the filter by creator exists only without a suffix. `passOver` is
 * declared further down, so this function must not be called above that declaration.
 */
const requestsThat = (
  when: (call: Call) => (row: Row) => boolean,
  { suffix = '', answers = `${REQUEST} raised_by`, scope = inScope } = {},
) =>
  list('material_request', {
    by: `customer${suffix}_id=lift_id.customer_id lift_code${suffix}_id=lift_id ticket_code${suffix}_id=ticket_id
      ${suffix ? '' : 'raised_by_id=created_by'}`,
    where: { active: true },
    when: [scope, passOver, when],
    names: requestNames,
    answers,
    search: 'mr_no customer_name lift_code ticket_ref raised_by status',
  })

/** Accepts parameters that these lists do not use, and lets all rows through. */
const passOver = ({ query }: Call) => {
  // Both approval lists get the same query, so each also receives the page sizes and filters meant
  // for the other.
  query.passOver(
    'to_be_approved_page',
    'to_be_approved_pageSize',
    'to_be_approved_comm_page',
    'to_be_approved_comm_pageSize',
    'customer_id',
    'lift_code_id',
    'ticket_code_id',
    'customer_comm_id',
    'lift_code_comm_id',
    'ticket_code_comm_id',
  )
  // The function stands among the conditions of a list and therefore has to return a test, even
  // though it selects nothing.
  return () => true
}

/** Returns the call for one of two lists that get the same query, which has page parameters for each. */
function inStage(status: string, prefix: string, suffix = ''): Handler {
  // The status tells which stage a request is in, and its latest round must also have a step that
  // still waits. A request with the right status but no waiting step is left out.
  const read = requestsThat(
    ({ records }) =>
      (row) =>
        row.status === status && latestRows(records, 'MR', row.id).some(isWaiting),
    {
      suffix,
      answers: `${REQUEST} open_approved_users`,
      // Approvers see the requests that wait for them, whatever the branch.
      scope: (call) => {
        // Either test is enough, so a request by someone outside the asked team still appears if
        // it waits for this user.
        const [isInScope, isMine] = [inScope(call), forReader('MR')(call)]
        return (row) => isInScope(row) || isMine(row)
      },
    },
  )
  return (call) => {
    // Copies the parameters of this stage to the plain names `page` and `pageSize`. For the second
    // stage, `to_be_approved_comm_page` becomes `page`. Without them, the first page with 10 rows
    // is read.
    const page = call.query.one(`${prefix}_page`) ?? '1'
    const pageSize = call.query.one(`${prefix}_pageSize`) ?? '10'
    return read({ ...call, query: call.query.with({ page, pageSize }) })
  }
}

/** Requests for material: their lists, their lines and their two stages of approval. */
export const materialRequestCalls: Calls = {
  'GET get_mr_landing_data': requestsThat(inState('MR', 'approved')),
  'GET get_mr_landing_data_pending': requestsThat(inState('MR', 'pending')),
  'GET get_mr_landing_data_rejected': requestsThat(inState('MR', 'rejected')),
  'GET get_mr_landing_data_tobe_approved': inStage('Just Created', 'to_be_approved'),
  'GET get_mr_landing_data_tobe_approved_comm': inStage('Technical Approved', 'to_be_approved_comm', '_comm'),
  'GET get_indent_landing_data': list('material_request', {
    by: '',
    where: { active: true },
    when: [inState('MR', 'approved')],
    names: requestNames,
    answers: 'mr_no lift_code branch item_requested',
  }),

  'GET get_mr_details_status/:id': (call) => ({
    data: { status: visibleRow(call, requests, call.path.id).status },
  }),
  'GET get_mr_approval_data/:id': (call) => requestLines(call),
  'GET get_mr_approval_data_comm/:id': (call) =>
    requestLines(call, call.withProposals ? ['technical_approval_flag'] : []),
  'POST material_request': (call) => {
    const fields = readFields(requests, call.body)
    // The status is worked out by `unapproved` and spread last below, so it replaces the one in
    // the request.
    const status = unapproved(fields, 'Just Created')
    return { data: { id: addRow(call, requests, { ...fields, status }).id } }
  },
  'PUT material_request/:id': changeRequest,
  'PUT multi_update_mr_items': changeMany('mr_items', 'mr_items', 'mr_items_id', 'mr_id', 'MR'),
  'GET get_mr_view_data/:id': (call) => {
    const { records } = call
    const request = visibleRow(call, requests, call.path.id)
    const lines = linesOf(records, request.id)
    const { lift_code, customer_name, ticket_ref } = heading(call, request)
    // Several lines can carry the same number, and the set keeps each once: 12, 12 and 13 give
    // `12, 13`. If the lines give no number, the id of the request takes its place.
    return {
      data: {
        customer_name,
        lift_code,
        ticket_code: ticket_ref,
        status: request.status,
        mr_no: [...new Set(lines.map(({ mr_no }) => mr_no))].join(', ') || String(request.id),
        item_name: lines.map(({ item_mstr_id }) => records.get('item', item_mstr_id)?.name).join(', '),
        created_by: records.get('users', request.created_by)?.name ?? null,
      },
    }
  },
}

/** Changes a request. Only approvers can reject it. Its creator can correct it until it is sent to them. */
function changeRequest(call: Call) {
  const { records, path, body, user } = call
  const { id, created_by } = visibleRow(call, requests, path.id)
  // Only the latest round counts, so an approver from an earlier round alone cannot reject the
  // request.
  const approvers = latestRows(records, 'MR', id)
  const { status } = readFields(requests, body)
  const isRejected = stateOf(status) === 'rejected'
  if (isRejected && !approvers.some(({ user_id }) => same(user_id, user.id)))
    throw new Refusal(403, 'You are not an approver of this request.')
  // The creator's exception ends as soon as approval rows exist. After that, a correction goes
  // through the table's own access rules.
  const isOpen = isRejected || (approvers.length === 0 && same(created_by, user.id))
  // A rejection writes the status alone, so other fields sent with it are ignored.
  const changed = changeRow(call, isOpen ? unguarded(requests) : requests, id, isRejected ? { status } : body)
  return { data: present(records, requests, changed) }
}

/**
 * `more` names extra fields to copy from each line, with null for those that a line lacks. The
 * second stage uses it to show the flag of the technical approval.
 */
function requestLines(call: Call, more: readonly string[] = []) {
  const { mr_type, policy_type, id } = visibleRow(call, requests, call.path.id)
  return {
    data: linesOf(call.records, id).map((line) => ({
      mr_type,
      policy_type,
      item_type: line.item_type_id,
      item_requested: line.item_mstr_id,
      quantity: line.quantity,
      reason_for_requirement: line.reason_for_requirement_id,
      spare_group: line.spare_group_id,
      mr_items_id: line.id,
      ...Object.fromEntries(more.map((name) => [name, line[name] ?? null])),
    })),
  }
}
