/*
 * Builds the outstanding report, with one row per contract that is running or still has money open
 * on either side. The list mechanism is given the filters, the rule for which contracts appear and
 * a function or path for each derived field. The figures come from the shared contract and receipt
 * functions. Fields about places, contacts and policy are reached through the contract's lifts,
 * because the contract row holds only their ids.
 */
import type { Calls } from '../../engine/call'
import type { Row, Rows } from '../../engine/table'
import { toIds } from '../../engine/values'
import { CONTRACT, paymentsIn, policyOf } from '../../mechanisms/liftcare/agreements'
import { balanceOf, scheduledAmount } from '../../mechanisms/liftcare/contract-figures'
import { isReplaced, liftsUnder, runs } from '../../mechanisms/liftcare/contract-state'
import { list } from '../../mechanisms/list'
import { approvedExcessOf, collected } from '../../mechanisms/liftcare/receipt-bills'
import { stateOf } from '../../tables/states'

/**
 * Rounds to two decimals and turns the text of toFixed back into a number, so that 12.5 is sent as
 * 12.5 and not as "12.50".
 */
const amount = (value: number) => Number(value.toFixed(2))

/** Returns the names of all places of a contract's lifts. */
const placesOf =
  (table: string, place: string, name: string) =>
  ({ lift_ids }: Row, records: Rows) => {
    // Each lift leads to a row of the place table through its own field, and a missing lift or
    // place gives undefined here instead of an error.
    const names = toIds(lift_ids).map(
      (lift) => records.get(table, records.get('lift', lift)?.[place])?.[name],
    )
    // The set drops repeated names before missing ones are filtered out. Three lifts with the
    // places Delhi, Delhi and none give "Delhi", and a contract without any named place gives null
    // instead of an empty text.
    return [...new Set(names)].filter(Boolean).join(', ') || null
  }

const termsOf = ({ id }: Row, records: Rows) => paymentsIn(records, CONTRACT, id).terms
/**
 * The contact comes from the building of the first lift only, even if the contract covers several
 * buildings, whereas the place names above are gathered from all lifts.
 */
const firstLift = ({ lift_ids }: Row, records: Rows) => records.get('lift', toIds(lift_ids)[0])
const contactOf = (row: Row, records: Rows) =>
  records.holding('customercontact', 'building_id', firstLift(row, records)?.building_id)[0]

const FIELDS = `branch routeno location customername buildingname client_type contract_no cust_code contact_person
  contact_no no_of_lifts policytype payment_start_date payment_end_date pay_term current_basic_value tax_amount
  total_amount total_collected balance_amt negative_outstanding excess_amt status personal_no`

/**
 * The report on what is owed under contracts, including replaced and cancelled ones that have a balance or an
 * excess.
 */
export const outstandingReportCalls: Calls = {
  'POST outstanding_reports': list('contract_details', {
    by: `branch_id=customer_id.branch building_id=lift_ids.building_id location_id=lift_ids.location customer_id
      client_type_id=customer_id.clienttype contract_no_id=id route_id=lift_ids.route_no`,
    // A running contract is listed whatever it owes. A replaced or cancelled one needs a balance
    // or an approved excess above zero, so a negative balance alone does not bring it in.
    only: (row, { records }) =>
      runs(row) ||
      ((isReplaced(row) || stateOf(row.status) === 'cancelled') &&
        (balanceOf(records, row.id) > 0 || approvedExcessOf(records, row.id) > 0)),
    answers: FIELDS,
    search: 'branch customername buildingname contract_no cust_code status',
    names: {
      branch: 'customer_id.branch',
      customername: 'customer_id',
      cust_code: 'customer_id.cust_code',
      client_type: 'customer_id.clienttype',
      routeno: placesOf('route_mstr', 'route_no', 'routeno'),
      location: placesOf('location_mstr', 'location', 'location'),
      buildingname: placesOf('building', 'building_id', 'buildingname'),
      // The fallback to null keeps the field in the JSON answer, which would leave out an
      // undefined value.
      contact_person: (row, records) => contactOf(row, records)?.name ?? null,
      contact_no: (row, records) => contactOf(row, records)?.contact ?? null,
      personal_no: () => null,
      no_of_lifts: (row) => liftsUnder(row).length,
      // Taken from the first lift, so lifts with other policies further down the list do not show
      // here.
      policytype: (row, records) =>
        records.get('policy_type_mstr', policyOf(records, toIds(row.lift_ids)[0]))?.ptype ?? null,
      payment_start_date: (row, records) => termsOf(row, records)?.payment_start_date ?? null,
      payment_end_date: (row, records) => termsOf(row, records)?.payment_end_date ?? null,
      pay_term: (row, records) =>
        records.get('payment_term_mstr', termsOf(row, records)?.payment_term_id)?.term ?? null,
      current_basic_value: ({ id }, records) => scheduledAmount(records, id, 'basic_value'),
      tax_amount: ({ id }, records) => scheduledAmount(records, id, 'tax_amount'),
      total_amount: ({ id }, records) => scheduledAmount(records, id),
      // Rounded here because adding up receipts as floating-point numbers can leave tiny
      // remainders.
      total_collected: ({ id }, records) => amount(collected(records, id)),
      // The balance is split by its sign over this field and the next. A balance of 2360 gives
      // 2360 and 0, and one of -300 gives 0 and -300, so the two fields add up to the balance and
      // at most one of them differs from zero.
      balance_amt: (row, records) => Math.max(balanceOf(records, row.id), 0),
      negative_outstanding: (row, records) => Math.min(balanceOf(records, row.id), 0),
      excess_amt: ({ id }, records) => approvedExcessOf(records, id),
    },
  }),
}
