/*
 * Carries material for lifts from a request through a quotation to a contract. Each stage has its
 * own table and its own approval type, 'MR', 'MRQuotation' or 'MRContract', and a later stage is
 * stored only after the earlier row counts as approved. Lists by state and the check between
 * stages share one reading of that state, which combines the stored status with the approval rows.
 * Changes go through the guarded table unless the user's part in the approval, or in raising an
 * unapproved request, opens the unguarded one.
 */
import type { Call, Calls, Handler } from '../../engine/call'
import { toDay } from '../../engine/dates'
import { follow, present } from '../../engine/present'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import { unguarded, visibleRow } from '../../engine/scope'
import type { Names, Row, Rows } from '../../engine/table'
import { isRecord, same, toBoolean, toIds } from '../../engine/values'
import { decidesOn, latestRows, outcomeOf } from '../../mechanisms/approvals'
import { list } from '../../mechanisms/list'
import { inForce } from '../../mechanisms/performance/in-force'
import { inUserScope } from '../../mechanisms/user-scope'
import { addRow, changeRow, readFields } from '../../mechanisms/write'
import { findTable } from '../../tables'
import { stateOf } from '../../tables/states'
import { employeeOf } from './lift-attendance'

const requests = findTable('material_request')
const quotations = findTable('mr_quotation')
const contracts = findTable('mr_contract')

/**
 * Lines without a value in active are kept. The item count, the views and the lines offered for
 * quotation all read through here, so they agree on which lines belong to a request.
 */
const linesOf = (records: Rows, request: unknown) =>
  records.holding('mr_items', 'mr_id', request).filter(({ active }) => active !== false)

/**
 * Both parts are needed: a later approver's row can be undecided without being open, and then
 * nobody is asked yet. A missing open_seq counts as not open.
 */
const isWaiting = ({ approved_status, open_seq }: Row) =>
  open_seq === true && approved_status === 'Just Created'

/** Who has to decide on a record now. */
const deciders = (type: string): Names => ({
  // Works as a computed column, so it can be spread into the names of any list whose records have
  // approval rows of this type. It gives an empty list when no step is open.
  open_approved_users: ({ id }, records) =>
    records
      .where('approval_process', { transaction_type: type, transaction_type_id: id, active: true })
      .filter(isWaiting)
      .map(({ user_id }) => user_id),
})

type State = 'approved' | 'pending' | 'rejected' | 'cancelled'

/** What a record's approval rows say, or what follows the approval: its own words can run ahead of them. */
function stateBy(records: Records, type: string, { id, status }: Row): State {
  // Cancellation is tested first and wins over every approval row. The pattern finds the word
  // anywhere and in any case, so 'Cancelled' and 'Order cancelled' both match.
  if (/cancel/i.test(String(status))) return 'cancelled'
  // A rejected status settles the matter before the approval rows are read.
  if (stateOf(status) === 'rejected') return 'rejected'
  // From here on only the approval rows count. A row whose status already sounds approved stays
  // pending until they say so, and any outcome besides the two named ones is pending too.
  const outcome = outcomeOf(records, type, id)
  return outcome === 'approved' || outcome === 'rejected' ? outcome : 'pending'
}
/**
 * Takes its arguments in three steps: the type and state when the list is built, the call once per
 * request, and then each row. Requests, quotations and contracts can share it because the type is
 * passed in.
 */
const inState =
  (type: string, state: State) =>
  ({ records }: Call) =>
  (row: Row) =>
    stateBy(records, type, row) === state

/**
 * Matches only while the reader's own step is open. Once the reader has decided, or while an
 * earlier step is still being decided, the record is not in this list.
 */
const forReader =
  (type: string) =>
  ({ records, user }: Call) =>
  ({ id }: Row) =>
    latestRows(records, type, id).some((row) => isWaiting(row) && same(row.user_id, user.id))

const requestNames: Names = {
  mr_no: 'id',
  customer_name: 'lift_id.customer_id.customername',
  // Counts lines, not pieces: two lines with a quantity of 5 each give 2.
  item_requested: ({ id }, records) => linesOf(records, id).length,
  ticket_ref: 'ticket_id.ticket_code',
  raised_by: 'created_by.name',
  ...deciders('MR'),
}
const REQUEST = 'mr_no customer_name lift_code item_requested ticket_ref raised_by status'

/**
 * Scope is judged through the lift: its branch and its route decide whether a user sees the
 * request.
 */
const inScope = inUserScope('material_request', 'lift_id.branch_id', 'lift_id.route_no')

/**
 * The suffix renames the filters so that two lists can be driven by one query string: '_comm'
 * turns customer_id into customer_comm_id, and also drops the filter on who raised the request.
 * This function uses passOver, a const declared below it, so it can be called only after that
 * declaration has run, as the table of calls does.
 */
const requestsThat = (
  when: (call: Call) => (row: Row) => boolean,
  { suffix = '', answers = REQUEST, scope = inScope } = {},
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

/** The token says whose list it is. */
const passOver = ({ query }: Call) => {
  // Stands among the row tests only to reach the query. Each of the two lists receives the other's
  // paging and filter parameters, which it does not read itself, so they are named here for both.
  query.passOver(
    'reporting_to',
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
  // Accepts each row, so that this entry never narrows the list.
  return () => true
}

/** One question goes to two lists, each with its own page in it. */
function inStage(status: string, prefix: string, suffix = ''): Handler {
  // Built once when the calls are set up and then reused for each request. The stored status has
  // to equal the stage exactly and some approval step has to be waiting, so a request leaves the
  // list once no step is open.
  const read = requestsThat(
    ({ records }) =>
      (row) =>
        row.status === status && latestRows(records, 'MR', row.id).some(isWaiting),
    {
      suffix,
      answers: `${REQUEST} open_approved_users`,
      // Whoever has to decide does so wherever the lift is.
      scope: (call) => {
        // Both tests are prepared once per call and then applied to each row. Either one is
        // enough, which replaces the default scope rather than adding to it.
        const [isInScope, isMine] = [inScope(call), forReader('MR')(call)]
        return (row) => isInScope(row) || isMine(row)
      },
    },
  )
  return (call) => {
    // The list underneath knows only page and pageSize, so the prefixed names are translated. With
    // the prefix 'to_be_approved', to_be_approved_page=3 becomes page=3; without any values the
    // client gets page 1 with 10 rows.
    const page = call.query.one(`${prefix}_page`) ?? '1'
    const pageSize = call.query.one(`${prefix}_pageSize`) ?? '10'
    return read({ ...call, query: call.query.with({ page, pageSize }) })
  }
}

/** Lists of priced requests by what their address calls a status. */
function pricedList(type: string, table: string, names: Names, answers: string): Handler {
  // The keys are the exact words that the client sends as status, including capitals and
  // underscores.
  const tabs: Record<string, (call: Call) => (row: Row) => boolean> = {
    Approved: inState(type, 'approved'),
    Pending: inState(type, 'pending'),
    To_Be_Approved: forReader(type),
    Cancelled: inState(type, 'cancelled'),
  }
  // Builds one list per tab in advance, so that a request only has to pick one. The open approvers
  // are added to the columns of each tab.
  const lists = Object.fromEntries(
    Object.entries(tabs).map(([tab, test]) => [
      tab,
      list(table, {
        by: '',
        where: { active: true },
        when: [test],
        names: { ...names, ...deciders(type) },
        answers: `${answers} open_approved_users`,
      }),
    ]),
  )
  return (call) => {
    call.query.passOver('logged_user_id')
    // A request without a status gets the approved tab.
    return (lists[call.query.one('status') ?? ''] ?? lists.Approved!)(call)
  }
}

/** What is known of a lift when material is asked for it. */
function liftFacts(call: Call, id: unknown) {
  const { records } = call
  const table = findTable('lift')
  // Comes before the other lookups, so that facts are gathered only for a lift that the user may
  // see.
  const lift = visibleRow(call, table, id)
  // Turns a missing link into null, because a key with undefined would vanish from the JSON
  // answer.
  const at = (path: string) => follow(records, table, lift, path) ?? null
  // Takes the last scope of work found for the lift, so the order of the rows matters. The result
  // is the id of a policy, and a caller that wants its name has to look it up.
  const policy = records.holding('scope_of_work', 'lift_id', lift.id).at(-1)?.policy_id ?? null
  return {
    branch: at('branch_id.name'),
    customer_code: at('customer_id.cust_code'),
    customer_type: at('customer_id.clienttype.clitype'),
    buildingname: at('building_id.buildingname'),
    building_type: at('building_id.type_of_building.btype'),
    address: ['plotno', 'streetsector', 'city_name']
      .map((part) => at(`building_id.${part}`))
      .filter(Boolean)
      .join(', '),
    lift_code: lift.lift_code,
    lift_status: lift.status,
    route_no: at('route_no.routeno'),
    policy_type: policy,
    contract_no: at('contract_id.contract_no'),
    contract_status: at('contract_id.status'),
  }
}

function employeeFacts(records: Records, userId: unknown) {
  // The user and the employee are separate records and either may be missing, so each field falls
  // back on its own. With a name but no employee number the label is just the name, without a
  // trailing dash.
  const user = records.get('users', userId)
  const employee = employeeOf(records, userId)
  const name = (table: string, id: unknown) => records.get(table, id)?.name ?? null
  return {
    employee_name_code: [user?.name, employee?.empno].filter(Boolean).join(' - '),
    department: name('department', employee?.department_id),
    designation: name('designation', employee?.designation_id),
    contact_no: [employee?.mobile].flat().find(isRecord)?.number ?? null,
    e_mail: user?.email ?? null,
    emp_route_no: toIds(employee?.route_id)
      .map((id) => records.get('route_mstr', id)?.routeno)
      .join(', '),
  }
}

/** A line costs something when the lift's scope of work leaves it out, or its reason does. */
function spareMatch({ records, path }: Call) {
  // The item has to exist, since the answer is built from it, while a missing reason only means
  // that nothing is added to the charge.
  const item = records.need('item', path.item_id)
  const reason = records.get('reason_for_requirement', path.reason_id)
  // A part counts as included only if its row for this lift is not inactive, is flagged 'Exist'
  // and names the same master part as the item.
  const isIncluded = records
    .holding('lift_spare_parts', 'lift_id', path.lift_id)
    .some(
      ({ spare_parts_id, spare_flag, active }) =>
        active !== false && spare_flag === 'Exist' && same(spare_parts_id, item.spare_parts_master_id),
    )
  // The warranty field is 1 when the line is charged and 0 when it is not. An included part with
  // an ordinary reason gives 0, the same part with a reason whose scope_bill is set gives 1, and a
  // part that is not included gives 1 whatever the reason.
  return {
    data: {
      group_id: item.spare_group_master_id ?? null,
      package_flag: toBoolean(item.package_flag),
      warranty: Number(!isIncluded || toBoolean(reason?.scope_bill)),
    },
  }
}

/** Today's price of an item in the branch of a lift. */
function priceOf(records: Records, item: unknown, lift: unknown) {
  const branch = records.get('lift', lift)?.branch_id
  // A price without a branch applies everywhere, so it competes with the prices of the lift's own
  // branch for the one in force.
  const prices = records
    .holding('price_mstr', 'item_mstr_id', item)
    .filter(({ branch_id }) => !branch_id || same(branch_id, branch))
  // If no price is in force, all three values become 0 instead of failing. The defaults replace
  // only undefined, so a stored null stays null.
  const {
    selling_price = 0,
    discount_rate = 0,
    discount_per = 0,
  } = inForce(prices, toDay(records.now)) ?? ({} as Row)
  return { selling_price, discount_rate, discount_per }
}

const names = (records: Records, line: Row) => ({
  item_name: records.get('item', line.item_mstr_id)?.name ?? null,
  group_name:
    records.get('spare_group_master', records.get('mr_items', line.mr_item_id ?? line.id)?.spare_group_id)
      ?.group_name ?? null,
  reason: records.get('reason_for_requirement', line.reason_for_requirement_id)?.reason ?? null,
})

/** Who has to decide on a request, a quotation or a contract writes what belongs to the decision. */
const writable = (call: Call, name: string, owner: string, type: string, id: unknown) => {
  const table = findTable(name)
  // The parent is read from the stored row and not from the fields sent, so the right to decide is
  // judged on the record that the line really belongs to.
  const whole = call.records.get(name, id)?.[owner]
  return decidesOn(call.records, type, whole, call.user.id) ? unguarded(table) : table
}

const changeMany =
  (name: string, wrapper: string, key: string, owner: string, type: string): Handler =>
  (call) => {
    // The outer function fixes the table, the name of the list in the body and the name of the id
    // in each row. A body without such a list changes nothing and is answered with an empty array.
    const sent = call.body[wrapper]
    // The id is split off from each row below, so that it selects the row and is not written as a
    // field. Access is worked out per row, since the lines may belong to different parents.
    const rows = Array.isArray(sent) ? sent.filter(isRecord) : []
    return {
      data: rows.map(({ [key]: id, ...fields }) =>
        changeRow(call, writable(call, name, owner, type, id), Number(id), fields, 'edit_screen'),
      ),
    }
  }

/**
 * Starts from a request. Quotations and contracts therefore have to find their request first and
 * pass that in.
 */
const heading = (call: Call, request: Row) => {
  const at = (path: string) => follow(call.records, requests, request, path) ?? null
  return {
    lift_code: at('lift_id.lift_code'),
    mr_type: request.mr_type,
    policy_type: at('policy_type.ptype'),
    ticket_ref: at('ticket_id.ticket_code'),
    customer_name: at('lift_id.customer_id.customername'),
    branch: at('lift_id.branch_id.name'),
  }
}

/**
 * Checks that the quotation is visible before its lines are read, so both callers get this check
 * along with the lines.
 */
const quotedLines = (call: Call) =>
  call.records
    .holding('mr_quotation_item', 'mr_quotation_id', visibleRow(call, quotations, call.path.id).id)
    .filter(({ active }) => active !== false)

/** What has been quoted keeps its price, whatever the item costs today. */
const priced = (records: Records, line: Row) => ({
  ...line,
  ...names(records, line),
  price_after_discount: line.price_peritem,
  selling_price: Number(line.price_peritem) + Number(line.discount_rate ?? 0),
})

/**
 * Pads to four digits and never cuts: id 7 becomes 'MRQ-0007' and id 12345 becomes 'MRQ-12345'.
 */
const number = (prefix: string, id: number) => `${prefix}-${String(id).padStart(4, '0')}`

/** Material for lifts: asked for, approved twice, priced and contracted. */
export const liftMaterialCalls: Calls = {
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

  'GET get_lift_details_by_tickets/:lift_id': (call) => {
    // What the facts call policy_type is an id, so it is renamed for this answer.
    const { lift_code, policy_type } = liftFacts(call, call.path.lift_id)
    return { data: { lift_code, policy_type_id: policy_type } }
  },
  'GET get_basic_emp_details/:lift_id/:user_id': (call) => ({
    data: { ...liftFacts(call, call.path.lift_id), ...employeeFacts(call.records, call.path.user_id) },
  }),
  'GET get_basic_emp_details_from_tkts/:lift_id/:ticket_id': (call) => {
    const { records, path } = call
    const ticket = visibleRow(call, findTable('ticket_detail'), path.ticket_id)
    // The ticket and the lift come from separate parts of the path, and each has to be visible to
    // the user. The policy id from these facts is replaced by its name below, which works because
    // the later key overrides the spread one.
    const facts = liftFacts(call, path.lift_id)
    return {
      data: {
        ...facts,
        policy_type: records.get('policy_type_mstr', facts.policy_type)?.ptype ?? null,
        ticket_code: ticket.ticket_code,
        ticket_date: ticket.ticket_date,
        ticket_category: records.get('ticket_category_mstr', ticket.ticket_category)?.tcatg ?? null,
        assigned_to: records
          .holding('fms_ticket_detail_allocation', 'ticket_id', ticket.id)
          .filter(({ active }) => active !== false)
          .map(({ assigned_to }) => assigned_to),
      },
    }
  },
  'GET get_emp_details_from_tkts': ({ records, query }) => ({
    data: query.list('assigned_to').map((id) => employeeFacts(records, id)),
  }),
  'GET get_spare_parts_match_details/:lift_id/:item_id/:reason_id': spareMatch,

  'GET get_mr_details_status/:id': (call) => ({
    data: { status: visibleRow(call, requests, call.path.id).status },
  }),
  'GET get_mr_approval_data/:id': (call) => requestLines(call),
  'GET get_mr_approval_data_comm/:id': (call) => requestLines(call),
  'POST material_request': (call) => {
    // The status comes after the sent fields, so a new request starts as 'Just Created' whatever
    // the client sends.
    const fields = { ...readFields(requests, call.body), status: 'Just Created' }
    return { data: present(call.records, requests, addRow(call, requests, fields)) }
  },
  'PUT material_request/:id': changeRequest,
  'PUT multi_update_mr_items': changeMany('mr_items', 'mr_items', 'mr_items_id', 'mr_id', 'MR'),
  'GET get_mr_view_data/:id': (call) => {
    const { records } = call
    const request = visibleRow(call, requests, call.path.id)
    // The number shown is made from the distinct numbers on these lines, so 7, 7 and 8 give '7,
    // 8'. When that leaves an empty text, as with no lines, the request's id is used.
    const lines = linesOf(records, request.id)
    const { lift_code, customer_name, ticket_ref } = heading(call, request)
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

  'GET get_mr_Forquotation/:id': (call) => ({
    data: heading(call, visibleRow(call, requests, call.path.id)),
  }),
  'GET get_mr_itemsForquotation/:id': (call) => {
    const { records } = call
    // The lift is needed along with the id because prices depend on its branch. They are looked up
    // anew on each call and become fixed only in the quotation's own lines.
    const { id, lift_id } = visibleRow(call, requests, call.path.id)
    return {
      data: linesOf(records, id).map((line) => ({
        id: line.id,
        item_mstr_id: line.item_mstr_id,
        item_type: line.item_type_id,
        reason_for_requirement_id: line.reason_for_requirement_id,
        quantity: line.quantity,
        ...priceOf(records, line.item_mstr_id, lift_id),
        warranty: line.scope_bill_flag ?? 0,
      })),
    }
  },
  'GET get_mr_quotation_landing_data': pricedList(
    'MRQuotation',
    'mr_quotation',
    { mq_id: ({ id }) => id },
    'mq_id quotation_no lift_code mr_type customer_name branch version status total_amt',
  ),
  'GET get_mr_quotation/:id': (call) => {
    const quotation = visibleRow(call, quotations, call.path.id)
    // Visibility is judged on the quotation above. Its request is then fetched by id without a
    // second check, only to fill the heading.
    const { id, quotation_no, version, status, total_amt, mr_id } = quotation
    return {
      data: {
        id,
        quotation_no,
        version,
        status,
        total_amt,
        ...heading(call, call.records.need('material_request', mr_id)),
      },
    }
  },
  'GET get_mr_quotation_items/:id': (call) => ({
    data: quotedLines(call).map((line) => ({ ...priced(call.records, line), mqi_id: line.id })),
  }),
  'PUT update_mr_quotation_item_false': changeMany(
    'mr_quotation_item',
    'mrq_items',
    'id',
    'mr_quotation_id',
    'MRQuotation',
  ),
  'PUT multi_update_mr_quot_items': changeMany(
    'mr_quotation_item',
    'mr_quot_items',
    'id',
    'mr_quotation_id',
    'MRQuotation',
  ),
  'POST mr_quotation': (call) => {
    const fields = readFields(quotations, call.body)
    // Has to run before the insert, so that a refusal leaves no quotation behind.
    checkApproved(call, 'MR', call.records.need('material_request', fields.mr_id))
    // The number contains the id, so the row is stored first and completed by the update that
    // follows.
    const { id } = addRow(call, quotations, { ...fields, status: 'Quotation Created' })
    return { data: call.records.update('mr_quotation', id, { quotation_no: number('MRQ', id) }) }
  },
  'PUT mr_quotation/:id': (call) => {
    const { records, path, body, user } = call
    // Someone who decides on this quotation writes through the unguarded table. The answer is
    // still presented with the guarded one.
    const table = decidesOn(records, 'MRQuotation', path.id, user.id) ? unguarded(quotations) : quotations
    return {
      data: present(records, quotations, changeRow(call, table, Number(path.id), body, 'edit_screen')),
    }
  },

  'GET get_mr_contract_landing_data': pricedList(
    'MRContract',
    'mr_contract',
    { mc_id: ({ id }) => id, mq_id: ({ mrq_id }) => mrq_id, quotation_no: 'mrq_id.quotation_no' },
    'mc_id mq_id quotation_no lift_code mr_type customer_name branch status total_amt',
  ),
  'GET get_mr_Forcontract/:id': (call) => ({
    data: heading(
      call,
      call.records.need('material_request', visibleRow(call, quotations, call.path.id).mr_id),
    ),
  }),
  'GET get_mr_itemsForcontract/:id': (call) => ({
    data: quotedLines(call).map((line) => priced(call.records, line)),
  }),
  'POST mr_contract': (call) => {
    const fields = readFields(contracts, call.body)
    // A contract depends on the approval of its quotation. The request is not checked again, since
    // the quotation could be created only after its approval.
    checkApproved(call, 'MRQuotation', call.records.need('mr_quotation', fields.mrq_id))
    return { data: addRow(call, contracts, { ...fields, status: 'Contract Created' }) }
  },
}

function checkApproved({ records }: Call, type: string, row: Row) {
  // Pending, rejected and cancelled rows are all refused with the same message.
  if (stateBy(records, type, row) !== 'approved') throw new Refusal(422, 'This has not been approved yet')
}

/** Only those who approve a request reject it. Whoever has raised it can correct it until they are asked. */
function changeRequest(call: Call) {
  const { records, path, body, user } = call
  const { id, created_by } = visibleRow(call, requests, path.id)
  // An empty list means that nobody has been asked yet, which is what still lets the creator make
  // corrections below.
  const approvers = latestRows(records, 'MR', id)
  const { status } = readFields(requests, body)
  const isRejected = stateOf(status) === 'rejected'
  // Having a row among the latest approvers is enough, whether or not that step is the open one.
  // The test comes before any write.
  if (isRejected && !approvers.some(({ user_id }) => same(user_id, user.id)))
    throw new Refusal(403, 'You do not approve this request')
  // Three cases follow: a rejection by an approver is open, a correction by the creator is open
  // while there are no approval rows, and any other change meets the usual guards. With one
  // approval row present, the creator falls into the last case.
  const isOpen = isRejected || (approvers.length === 0 && same(created_by, user.id))
  // A rejection writes the status alone, so other fields sent with it are ignored.
  const changed = changeRow(call, isOpen ? unguarded(requests) : requests, id, isRejected ? { status } : body)
  return { data: present(records, requests, changed) }
}

function requestLines(call: Call) {
  // The type and policy belong to the request but are repeated on each line, because the client
  // receives a flat list. A request without lines gives an empty one.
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
    })),
  }
}
