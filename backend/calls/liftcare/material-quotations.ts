/*
 * Takes the material of a request through a quotation to a contract. A new quotation starts from
 * the request's passed lines at today's prices, while a contract starts from the quotation's
 * passed lines at the prices quoted there. Both kinds of record are listed through `pricedList`,
 * and their states come from the approval rows through the shared tests. Quotations and their
 * lines can be changed without the usual rights by users who decide on them, and a quotation also
 * by its creator until it is decided.
 */
import type { Call, Calls, Handler } from '../../engine/call'
import { toDay } from '../../engine/dates'
import { present } from '../../engine/present'
import type { Records } from '../../engine/records'
import { unguarded, visibleRow } from '../../engine/scope'
import type { Names, Row, Table } from '../../engine/table'
import { same, toBoolean, words } from '../../engine/values'
import { decidesOn } from '../../mechanisms/approvals/decisions'
import { list } from '../../mechanisms/list'
import { inForce } from '../../mechanisms/performance/in-force'
import { addRow, changeRow } from '../../mechanisms/write'
import { findTable } from '../../tables'
import {
  changeMany,
  deciders,
  forReader,
  heading,
  inState,
  linesOf,
  requests,
  stateBy,
} from './material-decisions'

const quotations = findTable('mr_quotation')
const contracts = findTable('mr_contract')

/** Selects records that wait for the user's decision, and the user's own that can still be changed. */
const forReaderOrMaker =
  (type: string, { decided }: Table) =>
  (call: Call) => {
    const { records, user } = call
    // The test for approvers is built once for the call and then applied to each row. A table
    // without a `decided` function treats no row as decided, so the creator's pending rows all
    // pass.
    const isToDecide = forReader(type)(call)
    const isOpen = (row: Row) => stateBy(records, type, row) === 'pending' && !decided?.(row, records)
    return (row: Row) => isToDecide(row) || (same(row.created_by, user.id) && isOpen(row))
  }

/** Returns the call for a list of quotations or contracts for material, by the status asked for. */
function pricedList(type: string, table: string, names: Names, answers: string): Handler {
  // The keys are the values that `status` can have in the query. Rejected records share the tab of
  // the cancelled ones.
  const tabs: Record<string, (call: Call) => (row: Row) => boolean> = {
    Approved: inState(type, 'approved'),
    Pending: inState(type, 'pending'),
    To_Be_Approved: forReaderOrMaker(type, findTable(table)),
    Cancelled: inState(type, 'cancelled', 'rejected'),
  }
  // The lists are built once, when the handler is made, and not for each request.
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
    // The parameter is accepted but not used, since the tests take the user from the call. A
    // missing or unknown `status` falls back to the approved records.
    call.query.passOver('logged_user_id')
    return (lists[call.query.one('status') ?? ''] ?? lists.Approved!)(call)
  }
}

/** Returns today's price of an item in the branch of a lift. */
function priceOf(records: Records, item: unknown, lift: unknown) {
  const branch = records.get('lift', lift)?.branch_id
  // A price without a branch applies to every branch, so it stays a candidate beside the prices of
  // the lift's own branch.
  const prices = records
    .holding('price_mstr', 'item_mstr_id', item)
    .filter(({ branch_id }) => !branch_id || same(branch_id, branch))
  // Without a price in force, all three values are 0. The defaults replace only undefined, so a
  // null in a stored price stays null.
  const {
    selling_price = 0,
    discount_rate = 0,
    discount_per = 0,
  } = inForce(prices, toDay(records.now)) ?? ({} as Row)
  return { selling_price, discount_rate, discount_per }
}

/**
 * Looks up the names that belong to the ids in a line. The spare group is found through the line
 * of the request, which is `mr_item_id` or, if that is missing, the line's own id.
 */
const names = (records: Records, line: Row) => ({
  item_name: records.get('item', line.item_mstr_id)?.name ?? null,
  group_name:
    records.get('spare_group_master', records.get('mr_items', line.mr_item_id ?? line.id)?.spare_group_id)
      ?.group_name ?? null,
  reason: records.get('reason_for_requirement', line.reason_for_requirement_id)?.reason ?? null,
})

/** Whether all approvers have ticked a line. Flags are missing if no one had to approve it. */
const wasPassed = (line: Row) =>
  ['technical_approval_flag', 'commercial_approval_flag', 'approval_flag'].every(
    (flag) => line[flag] == null || toBoolean(line[flag]),
  )

/**
 * The quotation is read with `visibleRow` first, and its lines are then found by the stored id.
 */
const quotedLines = (call: Call) =>
  call.records.holding('mr_quotation_item', 'mr_quotation_id', visibleRow(call, quotations, call.path.id).id)

const LINE =
  'item_mstr_id item_type reason_for_requirement_id quantity discount_rate discount_per total_price warranty'
/**
 * Quoted lines add the id of the line separately as `mqi_id`, whereas lines for a contract carry
 * it as `id`.
 */
const QUOTED = words(`mr_quotation_id mr_id mr_item_id price_peritem active version ${LINE}`)
const CONTRACTED = words(`id ${LINE}`)

/** Returns fields of a quoted line with the price that was quoted, whatever the item costs today. */
const priced = (records: Records, line: Row, fields: readonly string[]) => ({
  ...Object.fromEntries(fields.map((name) => [name, line[name] ?? null])),
  ...names(records, line),
  price_after_discount: line.price_peritem,
  selling_price: Number(line.price_peritem) + Number(line.discount_rate ?? 0),
})

/**
 * Pads the id to four digits: `MRQ` and 7 give `MRQ-0007`. Longer ids are kept whole.
 */
const number = (prefix: string, id: number) => `${prefix}-${String(id).padStart(4, '0')}`

/** Quotations for the material of a request, and the contracts based on them. */
export const materialQuotationCalls: Calls = {
  'GET get_mr_Forquotation/:id': (call) => ({
    data: heading(call, visibleRow(call, requests, call.path.id)),
  }),
  'GET get_mr_itemsForquotation/:id': (call) => {
    const { records } = call
    const { id, lift_id } = visibleRow(call, requests, call.path.id)
    // Only lines that `wasPassed` accepts are offered. The prices depend on the branch of the
    // request's lift and on the current day, so the same request can give other prices later.
    return {
      data: linesOf(records, id)
        .filter(wasPassed)
        .map((line) => ({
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
    // `mr_id` leads back to the request, which supplies the lift, customer and branch for the
    // heading.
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
    data: quotedLines(call).map((line) => ({
      ...priced(call.records, line, QUOTED),
      mqi_id: line.id,
      approval_flag: line.approval_flag ?? false,
    })),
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
    // The number contains the id, so the quotation has to be added first and numbered in a second
    // step.
    const { id } = addRow(call, quotations, call.body)
    call.records.update('mr_quotation', id, { quotation_no: number('MRQ', id) })
    return { data: { id } }
  },
  'PUT mr_quotation/:id': (call) => {
    const { records, path, body, user } = call
    const stored = visibleRow(call, quotations, path.id)
    // Approvers can change the quotation while `decidesOn` holds for them, and its creator until
    // it is decided. Everyone else goes through the table's own access rules.
    const isOpen =
      decidesOn(records, 'MRQuotation', stored.id, user.id) ||
      (same(stored.created_by, user.id) && !quotations.decided?.(stored, records))
    const table = isOpen ? unguarded(quotations) : quotations
    return { data: present(records, quotations, changeRow(call, table, stored.id, body, 'edit_screen')) }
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
    data: quotedLines(call)
      .filter(wasPassed)
      .map((line) => priced(call.records, line, CONTRACTED)),
  }),
  'POST mr_contract': (call) => ({ data: { id: addRow(call, contracts, call.body).id } }),
}
