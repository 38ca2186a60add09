/*
 * Answers requests about customers: tabbed lists, a filter, creation, a detail view and lookups on
 * names, codes and document numbers. The tabbed lists and the filter share one builder that fixes
 * the table, the computed columns and the searched fields, so they differ only in row tests and
 * answered columns. Each test takes the call first and returns a check on a row, which lets it
 * read the query once per request. Creating a customer is a fixed sequence: insert the row, settle
 * its code, then admit it to approval.
 */
import type { Call, Calls } from '../../engine/call'
import { present } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import { visibleRow } from '../../engine/scope'
import type { Names, Row, Rows } from '../../engine/table'
import { folded } from '../../engine/values'
import { admit } from '../../mechanisms/approvals/outcome'
import { forMeToApprove, inState } from '../../mechanisms/approvals/state'
import { holding, list } from '../../mechanisms/list'
import { inUserScope, namingUser } from '../../mechanisms/user-scope'
import { addRow } from '../../mechanisms/write'
import { findTable } from '../../tables'
import { stateOf } from '../../tables/states'
import { blocksOf, codeOf, contactsOf } from './buildings'

const customers = findTable('customer_dtl')

/**
 * A row with no value in active still counts, because only an explicit false leaves it out. Three
 * buildings with true, false and undefined give 2.
 */
const countOf = (table: string) => (row: Row, records: Rows) =>
  records.holding(table, 'customer_id', row.id).filter(({ active }) => active !== false).length

const NAMES: Names = {
  custgrp: 'customergroup',
  branch_id: 'branch.id',
  branch: 'branch.name',
  clitype: 'clienttype',
  grade: 'grade.name',
  cityname: 'city_name',
  no_of_building: countOf('building'),
  no_of_lifts: countOf('lift'),
  no_of_lifts_present: countOf('lift'),
  // Returns the approval rows whole and without a test on their status, so decided and undecided
  // steps both reach the client.
  approval_process: (row, records) =>
    records.where('approval_process', { transaction_type: 'Customer', transaction_type_id: row.id }),
  approved_count: (row, records) =>
    records
      .where('approval_process', { transaction_type: 'Customer', transaction_type_id: row.id })
      .filter(({ approved_status }) => approved_status === 'Approved').length,
  // Both conditions have to hold: a step that is open but already decided is dropped, and so is an
  // undecided step that is not open yet.
  open_approved_users: (row, records) =>
    records
      .where('approval_process', {
        transaction_type: 'Customer',
        transaction_type_id: row.id,
        open_seq: true,
      })
      .filter(({ approved_status }) => approved_status === 'Just Created')
      .map(({ user_id }) => user_id),
}

const LISTED = `cust_code customername custgrp branch branch_id area clitype grade cityname inserted_at no_of_building
  no_of_lifts no_of_lifts_present status`

const ofUser = inUserScope('customer_dtl', 'branch')

/** Selects nothing unless the request names the people whose customers it asks for. */
const ofTeam = ({ query }: Call) => {
  // The test ignores the row it is given. Which customers belong to the named people is left to
  // the scope test that stands beside it in the approved tab.
  const team = query.list('reporting')
  return () => team.length > 0
}

/**
 * Passing undefined for the second argument keeps the default filters, which is how a tab can set
 * its own answers alone.
 */
const inTab = (when: ((call: Call) => (row: Row) => boolean)[], by = 'active entity_id', answers = LISTED) =>
  list('customer_dtl', { by, when, answers, names: NAMES, search: 'cust_code customername cityname' })

/** The lists of customers, by the status that the client asks for. */
const TABS: Record<string, ReturnType<typeof list>> = {
  approved: inTab([ofUser, ofTeam, inState('approved')]),
  pending: inTab([ofUser, inState('pending')], undefined, `${LISTED} approval_process approved_count`),
  to_be_approved: inTab(
    [forMeToApprove('Customer')],
    undefined,
    `${LISTED} approval_process open_approved_users`,
  ),
  rejected: inTab([ofUser, inState('rejected')]),
}
/**
 * Applies no test on the approval state, but the user's scope still limits the rows.
 */
const everybody = inTab([ofUser])

/** Customers of the lift company. */
export const liftCustomerCalls: Calls = {
  'GET customer_dtl': (call) => {
    // Only the approved tab reads this parameter, while the client may send it with another status
    // too.
    call.query.passOver('reporting')
    // The returned value is dropped here; the call is made only for what it does with the request
    // itself.
    namingUser('user_id')(call)
    const asked = folded(call.query.one('status'))
    // An own-property test is needed because every object inherits names such as 'constructor',
    // which a plain lookup would take for a tab. A missing or unknown status falls through to the
    // list without a state.
    return (Object.hasOwn(TABS, asked) ? TABS[asked]! : everybody)(call)
  },
  'POST customers_dtl_filter': inTab(
    [namingUser('logged_user_id'), ofUser, inState('approved')],
    `active customername cust_code custgrp=customergroup.custgrp branch=branch.name clitype=clienttype.clitype
      grade=grade.name cityname=city_name`,
  ),
  'POST customer_dtl': (call) => {
    // The generated code is built from the row's id, which exists only after the insert, hence the
    // second write. A code that came with the request is kept unless it is empty.
    const added = addRow(call, customers, call.body)
    call.records.update('customer_dtl', added.id, { cust_code: added.cust_code || codeOf('C', added.id) })
    const row = admit(call.records, 'Customer', added)
    return { status: 1, message: '', data: present(call.records, customers, row) }
  },
  'GET customer_dtl/:id': (call) => {
    const { records } = call
    const row = visibleRow(call, customers, call.path.id)
    // One read of the buildings feeds both the nested blocks and the contacts, which are flattened
    // into a single list across buildings.
    const own = records.holding('building', 'customer_id', row.id)
    return {
      data: {
        ...present(records, customers, row),
        clitype: records.get('client_type_mstr', row.clienttype)?.clitype ?? null,
        building: own.map((building) => ({ ...building, building_blocks: blocksOf(records, building) })),
        custcontact: own.flatMap((building) => contactsOf(call, building)),
      },
    }
  },
  'GET check_cust_document': ({ records, query }) => {
    const [number, type] = ['doc_id', 'doc_type'].map((key) => query.one(key))
    const field = { GST: 'gstno', PAN: 'panno', TAN: 'tanno', AADHAAR: 'aadhaarno' }[
      String(type).toUpperCase()
    ]
    if (!field) throw new Refusal(422, 'This type of document is not known.')
    // The numbers of rejected customers can be used again.
    const taken = records
      .all('customer_dtl')
      .find(
        (row) =>
          folded(number) && folded(row[field]) === folded(number) && stateOf(row.status) !== 'rejected',
      )
    // Status 0 means that the number is in use, not that the call failed. An empty number matches
    // no customer and therefore gets status 1.
    return taken
      ? { status: 0, message: `This number belongs to ${String(taken.customername)}` }
      : { status: 1, message: '' }
  },
  'GET get_customer_name': list('customer_dtl', {
    by: 'active',
    answers: 'customername',
    when: [holding('customername', 'customername')],
  }),
  'GET get_customer_code': list('customer_dtl', {
    by: 'active',
    answers: 'cust_code',
    when: [holding('cust_code', 'cust_code')],
  }),
}
