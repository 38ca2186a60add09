/*
 * Takes a contract's payment dates through billing: it lists the dates still open, shows what a
 * bill for chosen dates would hold, stores the bill, and lets it be changed, rejected or printed.
 * A bill keeps two lists of payment ids, those it bills and those left out, and the lines of every
 * view are built from such payments by lineOf. Approval is decided elsewhere; the calls here only
 * read its outcome, and refuse a status that does not agree with it. Whether a date is on offer
 * again depends on its flag, which has a call of its own.
 */
import type { Call, Calls } from '../../engine/call'
import { present } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import { checkRight, unguarded, visibleRow } from '../../engine/scope'
import type { Row, Rows } from '../../engine/table'
import { same, toBoolean, toId, words } from '../../engine/values'
import { CONTRACT, paymentsIn } from '../../mechanisms/liftcare/agreements'
import { forMeToApprove } from '../../mechanisms/approvals/state'
import { decidesOn } from '../../mechanisms/approvals/decisions'
import { outcomeOf } from '../../mechanisms/approvals/outcome'
import { billed, flagDays, freeDays, leftOut, takePayments } from '../../mechanisms/liftcare/bills'
import { canBill, contractOf, duesOf, liftDues, periodOf } from '../../mechanisms/liftcare/dues'
import { collectedIn } from '../../mechanisms/liftcare/receipt-bills'
import { list } from '../../mechanisms/list'
import { inUserScope } from '../../mechanisms/user-scope'
import { openTo } from '../../mechanisms/versions'
import { addRow, changeRow, readFields, sentRows } from '../../mechanisms/write'
import { findTable } from '../../tables'
import { unapproved } from '../../tables/states'

const bills = findTable('billing_details')
const contracts = findTable(CONTRACT.head)
/**
 * These rows stand for a whole contract on one date, while CONTRACT.payments has a row for each
 * lift on that date.
 */
const dues = findTable(CONTRACT.together)

/** Selects the payment dates of contracts that can still be billed. */
function toBill({ records }: Call) {
  // Worked out once for a call, so that testing each listed row is a mere lookup. All contracts
  // are gone through here; the list narrows them to the user's scope by a separate condition. A
  // date without a flag counts as open.
  const open = new Set(
    records
      .all(CONTRACT.head)
      .flatMap((contract) => duesOf(records, contract.id).filter(canBill(records, contract)))
      .filter(({ bill_flag }) => bill_flag !== true)
      .map(({ id }) => id),
  )
  return ({ id }: Row) => open.has(id)
}

/** Returns what was received for a payment date of a contract. Rejected receipts do not count. */
function receivedFor({ contract_detail_id, payment_date }: Row, records: Rows) {
  const own = collectedIn(records, contract_detail_id, 'receipt_bill_allocation').filter((row) =>
    same(row.payment_date, payment_date),
  )
  // Rounding takes away the noise of adding fractions: 0.1 and 0.2 give 0.30000000000000004, which
  // becomes 0.3. Without receipts the result is 0.
  return Number(own.reduce((sum, row) => sum + Number(row.allocated_amount ?? 0), 0).toFixed(2))
}

/**
 * The branch is read from the bill itself, the route through the lifts of its contract.
 */
const ofUser = inUserScope('billing_details', 'branch_id', 'contract_id.lift_ids.route_no')

/** Selects bills in the user's branches and routes, and all that wait for the user's approval. */
function ofUserOrToDecide(call: Call) {
  // Both tests are prepared once for the call and then run on each bill. Either is enough, so an
  // approver also sees bills from outside their own branches and routes.
  const [isOfUser, isToDecide] = [ofUser(call), forMeToApprove('Billing')(call)]
  return (row: Row) => isOfUser(row) || isToDecide(row)
}

/** Returns the call for a list of bills. */
const billsBy = (filters = '') =>
  list('billing_details', {
    by: `${filters} contract_no=contract_id customername=customer_id billing_no=id`,
    when: [ofUserOrToDecide],
    answers: `billing_no contract_no customername customer_id payment_frequency period_from period_to payment_term_id
      tax_flag hsn narration vendor_no base_value tax_value total status bill_date`,
    proposed: 'bill_date',
    search: 'billing_no contract_no customername',
  })
/** The real service may return bills with any status, whatever the client asks for. */
const [allBills, billsByStatus] = [billsBy(), billsBy('status')]

const OF_CUSTOMER = words('customername gstno plotno streetsector landmark city_name pincode')
const OF_BUILDING = words('buildingname plotno streetsector landmark city_name pincode')

/** Returns what a lift pays on a date, with the whole tax and with two halves that add up to it. */
function lineOf({ records }: Call, payment: Row) {
  const { id, lift_id, payment_date, basic_value, tax_amount, total_value } = payment
  const lift = records.get('lift', lift_id)
  // The lift may have changed hands since, so the customer comes from the contract.
  const contract = records.get(CONTRACT.head, contractOf(records, payment))
  // The tax is split in whole hundredths, so no fraction is lost. A tax of 0.09 is 9, and rounding
  // its half up gives 5 for the state, leaving 4: the answer holds 0.05 and 0.04.
  const tax = Math.round(Number(tax_amount) * 100)
  const state = Math.ceil(tax / 2)
  return {
    customername: records.get('customer_dtl', contract?.customer_id)?.customername ?? null,
    buildingname: records.get('building', lift?.building_id)?.buildingname ?? null,
    lift_code: lift?.lift_code ?? null,
    payment_date,
    basic_value,
    tax_sgst: (state / 100).toFixed(2),
    tax_cgst: ((tax - state) / 100).toFixed(2),
    total_val_csgst: total_value,
    tax_amount,
    total_value,
    contract_pmt_detail_id: id,
  }
}

/**
 * Keeps the order of the ids and skips those whose payment no longer exists.
 */
const linesOf = (call: Call, payments: readonly number[]) =>
  payments.flatMap((id) => {
    const payment = call.records.get(CONTRACT.payments, id)
    return payment ? lineOf(call, payment) : []
  })

/** What can be billed, the bills themselves, and their printouts. */
export const billCalls: Calls = {
  'GET billing_detail': list(CONTRACT.together, {
    by: 'contract_no=contract_detail_id customername=contract_detail_id.customer_id',
    when: [
      toBill,
      inUserScope(
        CONTRACT.together,
        'contract_detail_id.customer_id.branch',
        'contract_detail_id.lift_ids.route_no',
      ),
    ],
    answers: `contract_id ccp_id contract_no customername schedule_bill_date lift_count basic_amount gst total_amount
      receipt_amount`,
    names: {
      // The function hands over the stored id itself, which billing_view then takes as its id.
      contract_id: ({ contract_detail_id }) => contract_detail_id,
      ccp_id: 'id',
      contract_no: 'contract_detail_id',
      customername: 'contract_detail_id.customer_id',
      schedule_bill_date: 'payment_date',
      // Counts the lift payments of this one date, which gives the number of lifts that a bill for
      // it could hold.
      lift_count: ({ contract_detail_id, payment_date }, records) =>
        liftDues(records, contract_detail_id, new Set([payment_date])).length,
      basic_amount: 'basic_value',
      gst: 'tax_amount',
      receipt_amount: receivedFor,
    },
    search: 'contract_no customername schedule_bill_date',
  }),
  'GET billing_view': (call) => {
    const { records, query } = call
    const contract = visibleRow(call, contracts, query.one('id'))
    // Dates are matched by their exact text.
    const days = new Set<unknown>(query.list('payment_date'))
    const { terms, payments } = paymentsIn(records, CONTRACT, contract.id)
    const customer = records.get('customer_dtl', contract.customer_id)
    // There is one entry for each asked date that the contract has, in the contract's order and
    // not that of the question; other dates are passed over. Without payment terms an entry has no
    // period.
    return {
      data: duesOf(records, contract.id)
        .filter(({ payment_date }) => days.has(payment_date))
        .map(({ payment_date }) => ({
          payment_term: records.get('payment_term_mstr', terms?.payment_term_id)?.term ?? null,
          payment_term_id: terms?.payment_term_id ?? null,
          payment_frequency: terms?.payment_frequency ?? null,
          contract_id: contract.id,
          customer_id: contract.customer_id,
          branch_id: customer?.branch ?? null,
          quotation_detail_id: contract.quotation_detail_id ?? null,
          ...(terms && periodOf(records, terms, payments, String(payment_date))),
        })),
      contract_lift_details: liftDues(records, contract.id, days).map((payment) => ({
        ...lineOf(call, payment),
        check: 1,
      })),
    }
  },

  'GET billing_detailsAll': (call) => (call.withProposals ? billsByStatus : allBills)(call),
  'POST billing_details': (call) => {
    const { records } = call
    const fields = readFields(bills, call.body)
    const contract = visibleRow(call, contracts, fields.contract_id)
    // The payments left out are checked as well, since the bill stores both lists. An id without a
    // payment gives undefined here and is refused below.
    const payments = [...billed(fields), ...leftOut(fields)].map((id) => records.get(CONTRACT.payments, id))
    // A bill with only left-out payments is refused too.
    if (billed(fields).length === 0) throw new Refusal(422, 'A bill needs at least one lift.')
    if (payments.some((row) => !row || !same(contractOf(records, row), contract.id)))
      throw new Refusal(422, 'A chosen payment does not belong to this contract.')
    // The status passes through unapproved, so a client that sends approved still gets a bill that
    // is created.
    const { id } = addRow(call, bills, { ...fields, status: unapproved(fields, 'created') })
    // The number is made from the id, which is known only once the row is stored: id 7 becomes
    // B-1007.
    const row = records.update('billing_details', id, { billing_no: `B-${1000 + id}` })
    // Comes last, when all checks have passed and the bill has its id and number.
    takePayments(records, row)
    return { data: present(records, bills, row) }
  },
  // A bill can only be changed until it is decided on. Once its approvers have rejected it, it can be marked
  // as rejected and inactivated.
  'PUT billing_details/:id': (call) => {
    const { records, user } = call
    const stored = visibleRow(call, bills, call.path.id)
    // A status that is not sent stays as stored. The status and active are taken out here because
    // they follow other rules than the remaining fields.
    const { status = stored.status, active, ...fields } = readFields(bills, call.body, stored)
    // Either the request leaves status and activity alone, or it marks as rejected a bill whose
    // approvers did reject it. Inactivating a created bill without a status is thus refused, while
    // a bill already stored as rejected can be inactivated without sending the status again.
    const isNoted = status === stored.status && active !== false
    const isRejected = status === 'rejected' && outcomeOf(records, 'Billing', stored.id) === 'rejected'
    if (!isNoted && !isRejected) throw new Refusal(422, 'Only its approvers can decide on this bill.')
    // Fields that are sent back with their stored values are no change, so a client may send the
    // whole form of a rejected bill along with its new status.
    const isChanged = Object.entries(fields).some(([name, value]) => !same(stored[name], value))
    if (isChanged && stored.status !== 'created')
      throw new Refusal(422, 'This bill has already been decided on, and can no longer be changed.')
    // Someone who decides on this bill may have no general right to edit bills, so for them the
    // table is used without its guard.
    const table = decidesOn(records, 'Billing', stored.id, user.id) ? unguarded(bills) : bills
    // Only false is passed on, so sending true does not make an inactive bill active again.
    const row = changeRow(call, table, stored.id, { ...fields, status, ...(active === false && { active }) })
    return { data: present(records, bills, row) }
  },
  'PUT contract_consolidate_payment_bill_flag': (call) => {
    const { records } = call
    for (const { id, bill_flag } of sentRows(dues, call.body)) {
      const { contract_detail_id: contract, payment_date } = visibleRow(call, dues, id)
      const days = new Set([payment_date])
      // One payment of the date is enough to find its bill. If there is none, no bill id is passed
      // to the check below.
      const [payment] = liftDues(records, contract, days)
      // The approver who has rejected the bill of a date can make it available again.
      checkRight(call, openTo(call, bills, 'Billing', payment?.bill_id), 'add_screen')
      // The flag is set or cleared for the whole date of the contract, not for single lifts.
      if (toBoolean(bill_flag)) flagDays(records, contract, days, true)
      else freeDays(records, contract, days)
    }
    return { status: 'success' }
  },

  'GET billing_raised/:id': (call) => {
    const bill = visibleRow(call, bills, call.path.id)
    // The mark tells the two lists apart once they are joined: 1 for billed lines and 0 for those
    // left out.
    const lines = (ids: number[], checkid: number) => linesOf(call, ids).map((line) => ({ ...line, checkid }))
    return { data: [...lines(billed(bill), 1), ...lines(leftOut(bill), 0)] }
  },
  'GET billing_detailsPDF': (call) => {
    const { records, query } = call
    const bill = visibleRow(call, bills, query.one('id'))
    if (bill.status !== 'approved') throw new Refusal(422, 'This bill has not been approved.')
    const customer = records.get('customer_dtl', bill.customer_id)
    const building = records.get('building', toId(query.one('buildingid')))
    // The building is chosen by the client, so its address is printed only if it belongs to the
    // customer of the bill; otherwise building is null.
    const isTheirs = same(building?.customer_id, bill.customer_id)
    const [basic, tax] = [Number(bill.base_value), Number(bill.tax_value)]
    // With a tax flag of 1 both halves are 0 and only the whole tax is shown. With any other flag
    // a tax of 180 gives 90 and 90.
    const inState = same(bill.tax_flag, 1) ? 0 : tax / 2
    return {
      data: [
        {
          bill_date: bill.bill_date,
          billing_no: bill.billing_no,
          tax_flag: bill.tax_flag,
          basic_value: basic,
          tax_value: tax,
          tax_sgst: inState,
          tax_cgst: inState,
          hsn: bill.hsn,
          vendor_no: bill.vendor_no,
          narration: bill.narration,
          customer_code: customer?.cust_code ?? null,
          ...Object.fromEntries(OF_CUSTOMER.map((name) => [name, customer?.[name] ?? null])),
          building: isTheirs
            ? Object.fromEntries(OF_BUILDING.map((name) => [name, building?.[name] ?? null]))
            : null,
        },
      ],
      lift_data: linesOf(call, billed(bill)),
      lift_data_less: linesOf(call, leftOut(bill)),
    }
  },

  'GET get_customer_details/:id': (call) => {
    // The customer must be visible to the user; the buildings are then read through it without a
    // check of their own. Each building repeats the customer's name and code, so a customer
    // without buildings gives an empty list. Here cus_id holds the customer's code, not the id of
    // the row.
    const customer = visibleRow(call, findTable('customer_dtl'), call.path.id)
    return {
      data: call.records
        .holding('building', 'customer_id', customer.id)
        .map(({ id, buildingname, plotno, streetsector, city_name }) => ({
          cust_name: customer.customername,
          cus_id: customer.cust_code,
          building_id: id,
          buildingname,
          plotno,
          streetsector,
          city_name,
        })),
    }
  },
}
