/*
 * Answers the calls around approvals: it lists levels and rows, fills a user's inbox, starts
 * rounds, stores decisions and refreshes the status of records. `levels`, `rows` and `status`
 * build handlers for a given filter, key or kind of record, and `approvalCalls` binds them to
 * their routes. The decision handlers look up the kind of record, fetch the record through
 * `visibleRow`, pass the decision to the approvals mechanism and then call `updateStatus` where
 * the kind asks for it. Sending a record runs `checkSender` before its round is stored. Nothing is
 * kept here between calls, as all state lives in `records`.
 */
import type { Call, Calls, Handler } from '../../engine/call'
import { follow, member, presenter } from '../../engine/present'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import { checkRight, visibleRow, visibleRows } from '../../engine/scope'
import type { Row, Table } from '../../engine/table'
import { isRecord, same, toId, toIds, words } from '../../engine/values'
import { decide, reopen, storeDecision } from '../../mechanisms/approvals/decisions'
import { kindOf } from '../../mechanisms/approvals/kinds'
import { outcomeOf, updateStatus } from '../../mechanisms/approvals/outcome'
import { approvedBy, findLevels, isOpen, latestRows, storeRound } from '../../mechanisms/approvals/rounds'
import { storeItemRound } from '../../mechanisms/item-work'
import { findTable } from '../../tables'
import { stateOf } from '../../tables/states'

/**
 * The default fields of a level. The list that covers both stages of material requests appends
 * `mr_approval_type`, because its levels could not be told apart otherwise.
 */
const LEVEL = 'level transaction_type users_id condition_apply'

/** Lists the approval levels that match the query, such as those for a kind of record. */
const levels =
  (fields = LEVEL, fixed: Record<string, string> = {}): Handler =>
  ({ records, query }) => {
    // A parameter that is absent adds no key at all. With only `active` in the query, the
    // conditions hold `active` and say nothing about `setting_type`.
    const asked = words('active setting_type').flatMap((name) => {
      const value = query.one(name)
      return value === undefined ? [] : [[name, value]]
    })
    const transaction_type = query.one('transaction_type')
    // Later spreads win, so a route that fixes `transaction_type` to "MR" keeps that value
    // whatever the query names.
    const found = findLevels(records, { transaction_type, ...fixed, ...Object.fromEntries(asked) })
    return { data: found.map(presenter(records, findTable('approval_list'), words(fields))) }
  }

const ROW = `user_id approval_setting_id approval_condition level approved_status approved_seq open_seq
  transaction_type transaction_type_id mr_transaction_type active`
/**
 * Extra fields that are only returned if the call has `withProposals` set.
 */
const PROPOSED = 'approved_by approved_on created_by purpose'

/** Lists a record's latest round of approval rows, optionally for one stage of a material request. */
const rows =
  (key: string, typeOf: string | ((query: Call['query']) => unknown), stage?: string): Handler =>
  ({ records, query, withProposals }) => {
    // A string ties the route to one type. A function reads the type from the query, which the
    // quotation route does because its parameter is called `module`.
    const type = typeof typeOf === 'string' ? typeOf : typeOf(query)
    const fields = words(withProposals ? `${ROW} ${PROPOSED}` : ROW)
    // The stage is filtered after `latestRows` has chosen the round. It narrows that round and
    // never brings back rows that `latestRows` left out.
    return {
      data: latestRows(records, type, query.one(key))
        .filter(({ mr_transaction_type }) => !stage || mr_transaction_type === stage)
        .map(presenter(records, findTable('approval_process'), fields)),
    }
  }

/**
 * Builds a GET handler that writes: it finds the record by the query parameter `key` and has its
 * status updated. The id passed on is that of the row found, not the raw query value. `DONE` is
 * declared further down, which works because it is only read once a call arrives.
 */
const status =
  (type: string, key = 'id'): Handler =>
  (call) => {
    const { id } = visibleRow(call, findTable(kindOf(type).table), call.query.one(key))
    updateStatus(call.records, type, id)
    return DONE
  }

/** Saves the signed-in user's decision on one record, with the approval rows that the client has sent. */
const decideOne: Handler = (call) => {
  const {
    approval_process_bulk: sent,
    approved_setting_id,
    transaction_type,
    transaction_type_id,
  } = call.body
  // A missing or malformed list becomes an empty one, and entries that are not objects are dropped
  // before the mechanism sees them.
  const rows = Array.isArray(sent) ? sent.filter(isRecord) : []
  // A stage of a material request can have no approvers.
  if (!rows.length && transaction_type === 'MR') return DONE
  // For kinds marked `onDemand`, even an approval leaves the status of the record alone in this
  // handler.
  const { table, onDemand } = kindOf(transaction_type)
  const { id } = visibleRow(call, findTable(table), transaction_type_id)
  const type = String(transaction_type)
  // The status step depends on the decision returned here, so storing has to come first.
  const decision = storeDecision(call.records, type, id, call.user.id, approved_setting_id, rows)
  // Clients update the record themselves after a rejection.
  if (decision === 'Approved' && !onDemand) updateStatus(call.records, type, id)
  return DONE
}

/** Saves the signed-in user's decision on several records, of which the client only sends the user's own rows. */
const decideMany: Handler = (call) => {
  const { item_mstrs_id, proc_approval_id, proc_approval_setting_id, approved_status } = call.body
  // Within this handler, `words` is a property of the kind and hides the imported helper of the
  // same name.
  const { table, words } = kindOf(call.body.transaction_type)
  const type = String(call.body.transaction_type)
  // The id lists run in parallel with `item_mstrs_id`, so they must keep their order and length.
  // With records 7 and 9, rows 31 and 32 and settings 4 and 5, the second pass decides on record 9
  // with row 32 and setting 5. A list that is too short leaves the id for that place undefined.
  const [rows, levels] = [toIds(proc_approval_id), toIds(proc_approval_setting_id)]
  for (const [place, asked] of toIds(item_mstrs_id).entries()) {
    const { id } = visibleRow(call, findTable(table), asked)
    const own = { id: rows[place], approval_setting_id: levels[place] }
    decide(call.records, type, id, call.user.id, approved_status, own)
    // Clients update all other records themselves.
    if (words) updateStatus(call.records, type, id)
  }
  return DONE
}

/** Submits items again that were put on hold. */
const reopenMany: Handler = (call) => {
  const { item_mstrs_id, transaction_type, approved_status } = call.body
  const { table } = kindOf(transaction_type)
  // This route carries no approval rows, so it accepts no decision but "Reopen". The check comes
  // before the loop, so any other decision changes nothing.
  if (approved_status !== 'Reopen') throw new Refusal(422, 'This decision needs your own approval row.')
  for (const asked of toIds(item_mstrs_id)) {
    const { id } = visibleRow(call, findTable(table), asked)
    reopen(call.records, String(transaction_type), id, call.user.id)
    updateStatus(call.records, String(transaction_type), id)
  }
  return DONE
}

/** The response to decisions, which clients do not read. */
const DONE = { data: null }

/**
 * Throws if the user may not send a record for approval. This matters because the levels up to the sender's
 * own count as approved.
 */
function checkSender(call: Call, type: string, table: Table, record: Row) {
  const { records, user } = call
  // `field` names the column that holds the status. Kinds marked `undecided` get their state from
  // the outcome of their approval rows instead of that column.
  const { field = 'status', sentAgain, isRevised, undecided, purpose } = kindOf(type)
  const state = undecided ? outcomeOf(records, type, record.id) : stateOf(record[field])
  // An approved contract can only be sent for approval again to cancel it or to demerge lifts.
  const isForNothing = purpose?.(record) === 'contract'
  // A state without an entry, such as "pending", yields undefined and passes. An approved record
  // passes if its kind is revised and its purpose is not "contract", a rejected one if its kind
  // can be sent again, and a cancelled one never does.
  const isOver = { approved: !isRevised || isForNothing, rejected: !sentAgain, cancelled: true }[
    String(state)
  ]
  if (isOver) throw new Refusal(403, 'This record has already been decided on.')
  const isOwn = same(record.created_by, user.id)
  // Having made the last change counts like having created the record, but only for kinds that can
  // be revised.
  const isWrittenByUser = same(record.updated_by, user.id) && Boolean(isRevised)
  // New means that no approval rows exist yet. An approved record without rows does not count as
  // new, so the creator rule below does not apply to it.
  const isNew = state !== 'approved' && latestRows(records, type, record.id).length === 0
  if (isNew && !isOwn && !isWrittenByUser)
    throw new Refusal(403, 'You cannot send this record for approval, but its creator can.')
  // Creators and revisers are checked for the "landing" right, everyone else for "edit_screen".
  // Others get this far only if the record is not new.
  checkRight(call, table, isOwn || isWrittenByUser ? 'landing' : 'edit_screen', record)
}

/**
 * Selects the approval rows for an inbox. Pending rows must be open for a decision now. Those on hold are
 * only included for items, which can be reopened.
 */
const inInbox = (status?: string) => (row: Row) => {
  // Without a status there is no filter, so decided and closed rows are included too.
  if (status === undefined) return true
  // Statuses other than pending ones are compared by state, so different wordings of the same
  // state match each other.
  if (stateOf(status) !== 'pending') return stateOf(row.approved_status) === stateOf(status)
  // "Just Created" stands for pending rows in general: an item on hold is listed under it, while a
  // quotation on hold is not. Other pending statuses must match word for word.
  const isAskedFor =
    status === 'Just Created'
      ? row.approved_status !== 'Hold' || row.transaction_type === 'ItemMaster'
      : row.approved_status === status
  return row.active === true && isOpen(row) && isAskedFor
}

/**
 * Picks the rows of one record from a batch, so that each record gets a round of its own.
 */
const rowsOf = (rows: readonly Record<string, unknown>[], id: unknown) =>
  rows.filter(({ transaction_type_id }) => same(transaction_type_id, id))

/** Whether a material request has already been rejected. Its open rows stay, but need no decision. */
const isOver = (row: Row, { status }: Row) =>
  row.transaction_type === 'MR' && isOpen(row) && stateOf(status) === 'rejected'

/** Returns the levels of a delegation by number: "verifier_1", "verifier_2" and so on. */
function numbered(records: Records, name: string, levels: unknown) {
  // Each level keeps its other properties, but its employee ids are replaced by one text of names
  // joined with commas. Anything that is not an array gives an empty object.
  const entries = (Array.isArray(levels) ? levels : []).map(({ employees, ...level }: Row, place) => [
    `${name}_${place + 1}`,
    { ...level, name: employeeNames(records, employees).join(', ') },
  ])
  return Object.fromEntries(entries)
}

const employeeNames = (records: Records, ids: unknown) =>
  toIds(ids).map((id) =>
    member(records, findTable('employee'), records.need('employee', id), 'emp_full_name'),
  )

export const approvalCalls: Calls = {
  'GET get_delegation': (call) => {
    const { records, query } = call
    const [type, entity] = [query.one('delegation_type'), query.one('entity_id')]
    // A row without an `active` value counts as active. A delegation without an entity applies to
    // all of them, and a query without `entity_id` does not filter by entity.
    return {
      data: visibleRows(call, findTable('delegation'))
        .filter((row) => row.active !== false && same(row.delegation_type, type))
        .filter(({ entity_id }) => entity === undefined || !entity_id || same(entity_id, entity))
        .map(({ id, department, transaction, prepared_by, verifier, approver }) => ({
          id,
          transaction,
          department: records.get('department', department)?.name,
          prepared_by: employeeNames(records, prepared_by),
          verifier: numbered(records, 'verifier', verifier),
          approver: numbered(records, 'approver', approver),
        })),
    }
  },

  'GET get_approval_list_asclevel': levels(),
  'GET get_approval_setting_level': levels(
    'name type setting_type condition_apply transaction_type user_ids effective_to',
  ),
  'GET get_MR_approval_list_asclevel': levels(LEVEL, {
    transaction_type: 'MR',
    mr_approval_type: 'Technical',
  }),
  'GET get_MR_approval_list_asclevel_comm': levels(LEVEL, {
    transaction_type: 'MR',
    mr_approval_type: 'Commercial',
  }),
  'GET get_MR_approval_list_asclevel_all': levels(`${LEVEL} mr_approval_type`, { transaction_type: 'MR' }),

  'GET approval_process': rows('transaction_type_id', (query) => query.one('transaction_type')),
  'GET get_approval_by_MR': rows('mr_id', 'MR', 'Technical'),
  'GET get_approval_by_MR_comm': rows('mr_id', 'MR', 'Commercial'),
  'GET get_approval_by_quotation': rows('quotation_detail_id', (query) => query.one('module')),
  'GET approval_process_all': ({ records, user, query }) => ({
    data: records
      .where('approval_process', { user_id: user.id })
      .filter(inInbox(query.one('approval_status')))
      .flatMap((row) => {
        // An inbox mixes kinds of records, so the table is looked up for each row.
        const table = findTable(kindOf(row.transaction_type).table)
        const record = records.get(table.name, row.transaction_type_id)
        // A row whose record no longer exists is left out instead of failing the whole inbox.
        if (!record || isOver(row, record)) return []
        return {
          proc_transaction_type: row.transaction_type,
          transaction_mstr_id: record.id,
          transaction_mstr_name: follow(records, table, record, table.title),
          proc_approved_status: row.approved_status,
          proc_approval_id: row.id,
          proc_approval_setting_id: row.approval_setting_id,
        }
      }),
  }),

  'POST approval_process__multiple_insert': (call) => {
    const { approval_process } = call.body
    const sent = Array.isArray(approval_process) ? approval_process.filter(isRecord) : []
    // The first row sets the type for the whole batch. If no rows were sent, the loop below has
    // nothing to visit and the call still succeeds.
    const type = String(sent[0]?.transaction_type)
    // The set yields each record once: rows for records 5, 5 and 8 lead to two rounds, the first
    // with two rows.
    for (const id of new Set(sent.map((row) => toId(row.transaction_type_id)))) {
      const table = findTable(kindOf(type).table)
      const record = visibleRow(call, table, id)
      // This must run before the round is stored, because it tells new records by their lack of
      // approval rows.
      checkSender(call, type, table, record)
      if (type === 'ItemMaster') storeItemRound(call, record.id, rowsOf(sent, id))
      else storeRound(call.records, type, record.id, rowsOf(sent, id), approvedBy(call.user.id))
    }
    return { status: 'success' }
  },
  'PUT approval_process_multiple_update': decideOne,
  'PUT approval_process_multiple_update_mr': decideOne,
  'PUT approval_process_multiple_update_mr_comm': decideOne,
  'POST approval_process_bulk_all': decideMany,
  'POST approval_process_bulk_only_status': reopenMany,

  'GET update_customer_status': status('Customer'),
  'GET update_lift_status': status('Lift'),
  'GET update_quotation_status': status('Quotation', 'quotation_id'),
  'GET update_contract_status': status('Contract', 'contract_id'),
  // Ends the technical stage. The commercial one follows, even if it has no approvers.
  'GET update_mr_id_status': (call) => {
    const { id, status: before } = visibleRow(call, findTable('material_request'), call.query.one('id'))
    // The stage has passed if the request is still pending while its approval rows amount to an
    // approval. The interim status is then written directly. In all other cases, such as a
    // rejection, `updateStatus` takes over.
    const isTechnical = stateOf(before) === 'pending' && outcomeOf(call.records, 'MR', id) === 'approved'
    const passed = { status: 'Technical Approved' }
    if (isTechnical) call.records.update('material_request', id, passed)
    else updateStatus(call.records, 'MR', id)
    return DONE
  },
  'GET update_mr_id_status_comm': status('MR'),
  'GET update_mr_quot_status': status('MRQuotation'),
  'GET update_mr_cont_status': status('MRContract'),
  'GET update_billing_status': status('Billing'),
  'GET update_receipt_status': status('Receipt'),
}
