/*
 * Describes the receipt lists as data: one set of columns and filters, a base definition that adds
 * the address, status and buttons of a tab, and a function for each tab. A list is built on each
 * call, so the user's id is read from the session then and not when the module loads. The last two
 * functions load the approved list without showing it, to find a contract's receipts or the
 * current state of a single one.
 */
import { mdiBookCheckOutline, mdiCheckDecagramOutline } from '@mdi/js'
import { amountIfAny } from '@/kit/values/amounts'
import { screen_auth } from '@/frame/session/rights'
import { session } from '@/frame/session/session'
import type { ChoiceKey } from '@/kit/lists/choice-key'
import type { Column } from '@/kit/lists/record-rows'
import { EDIT, VIEW } from '@/kit/lists/row-buttons'
import { shownDate } from '@/kit/values/dates'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { canDecide } from '../../approvals/open-users'
import type { Amount } from '../bills/bill'
import {
  askByAddress,
  lookupFilter,
  readListed,
  type PageButton,
  type ScopedList,
} from '../../lists/scoped-list'

/**
 * Declares what code reads from a row. The columns also show values such as `branch` that are
 * missing here, which compiles because a column names its value with a plain string. The id is a
 * number because `readExcessUsers` compares ids to find later receipts.
 */
export interface ListedReceipt {
  id: number
  status: string
  rc_no: string
  contract_no: string | null
  instrument_no: string | null
  amount_booked: Amount
  client_deduction?: Amount
  realized_date: string | null
  realized_amount: Amount
  /** The ids of the users who can decide now. */
  open_approved_users?: number[] | null
}

/**
 * Returns a plain object, so a column can be spread and given a width or `stays` of its own, as
 * the booked and realized amounts are.
 */
const money = (text: string, value: string): Column<ListedReceipt> => ({
  text,
  value,
  align: 'end',
  format: amountIfAny,
})
const columns: Column<ListedReceipt>[] = [
  { text: 'S No', value: 'sno' },
  { text: 'Action', value: 'actions' },
  { text: 'Status', value: 'status', chip: true },
  { text: 'Receipt No', value: 'rc_no', lead: true },
  { text: 'Receipt Type', value: 'receipt_type' },
  { text: 'Contract No', value: 'contract_no' },
  { text: 'Customer Code', value: 'customer_code' },
  { text: 'Customer Name', value: 'customer_name' },
  { text: 'Branch', value: 'branch' },
  { text: 'Instrument No', value: 'instrument_no' },
  { text: 'Receipt Date', value: 'receipt_date', format: shownDate },
  { ...money('Amount Booked', 'amount_booked'), stays: true },
  money('Client Deduction', 'client_deduction'),
  { text: 'Realized Date', value: 'realized_date', format: shownDate },
  { ...money('Realized Amount', 'realized_amount'), width: 110, stays: true },
]

const filters = [
  lookupFilter(['branch', 'Branch', 'branch_id'], 'branch_dataset', 'branch', 'name'),
  lookupFilter(
    ['receipt_type', 'Payment Received', 'payment_received_id'],
    'payment_received_dataset',
    'payment_received',
    'payment_received',
  ),
  lookupFilter(
    ['contract_no', 'Contract No', 'contract_no_id'],
    'contract_dataset',
    'contract_details',
    'contract_no',
  ),
  lookupFilter(
    ['customer_code', 'Customer Code', 'cust_code_id'],
    'cust_code_dataset',
    'customer_dtl',
    'cust_code',
  ),
  lookupFilter(
    ['customer_name', 'Customer Name', 'cust_name_id'],
    'cust_name_dataset',
    'customer_dtl',
    'customername',
  ),
]

/**
 * The id goes along twice, as a route parameter and as `receipt_id` in the query.
 */
const toReceipt = ({ id, contract_no }: ListedReceipt) => ({
  params: { id },
  query: { contract_no, receipt_id: id },
})
const view: PageButton<ListedReceipt> = {
  ...VIEW,
  name: 'View Receipt',
  page: 'receipt_view',
  // The page may not get the number from the server.
  pageParams: (receipt) => ({ ...toReceipt(receipt), state: { rc_no: receipt.rc_no } }),
}

/**
 * The tab name ends up in both the address and the key for the kept choices, while the status is
 * sent separately because its spelling can differ. For example, `to_be_approved` and
 * `To_Be_Approved` ask `get_receipt_landing_data_to_be_approved` for the status `To_Be_Approved`
 * and keep choices under `receipt_to_be_approvedHeader`. Renaming a tab therefore changes the
 * request as well.
 */
const receipts = (
  name: string,
  [tab, status]: [string, string],
  buttons: PageButton<ListedReceipt>[] = [],
): ScopedList<ListedReceipt> => ({
  name: `Receipts ${name}`,
  columns,
  filters,
  numbersGoOn: true,
  buttons: [view, ...buttons],
  keeps: `receipt_${tab}Header` as ChoiceKey,
  keepsActionsAs: 'id',
  ask: askByAddress(`get_receipt_landing_data_${tab}`, {
    active: 'true',
    status,
    user_id: session.number('USER_ID'),
  }),
})

/** Whether no payment by the bank has been noted yet. */
export const isRealizable = ({ realized_date, realized_amount }: ListedReceipt) =>
  isBlank(realized_date) && isBlank(realized_amount)

/** Whether the receipt can still be corrected, because the bank has not paid it. */
export const isCorrectable = ({ status }: ListedReceipt) => status !== 'Realization Accepted'

/**
 * The caller passes in what happens on "Book Realization"; `readExcessUsers` passes an empty
 * function because it only reads the rows. Receipts that the bank has accepted or refused are in
 * this list too, so each button checks its row. A refused receipt without a date and amount can
 * still be realized.
 */
export const receiptApproved = (realize: (receipt: ListedReceipt) => void) =>
  receipts(
    'Approved',
    ['approved', 'Approved'],
    [
      {
        ...EDIT,
        name: 'Edit Receipt',
        page: 'receipt_edit_approval',
        pageParams: toReceipt,
        right: screen_auth('SCN_FMS_RECEIPT', 'edit_screen'),
        when: isCorrectable,
      },
      { name: 'Book Realization', icon: mdiBookCheckOutline, when: isRealizable, press: realize },
    ],
  )

export const receiptPending = () => receipts('Pending', ['pending', 'Pending'])

/**
 * Approving opens the same page as "Edit Receipt" in the approved list, but `canDecide` selects
 * the rows instead of a screen right.
 */
export const receiptToBeApproved = () =>
  receipts(
    'To be Approved',
    ['to_be_approved', 'To_Be_Approved'],
    [
      {
        name: 'Approve',
        icon: mdiCheckDecagramOutline,
        color: 'success',
        title: ({ rc_no }) => `Approve Receipt No : ${rc_no}`,
        page: 'receipt_edit_approval',
        pageParams: toReceipt,
        when: canDecide,
      },
    ],
  )

/**
 * Unlike those of the other tabs, this status is sent in lower case.
 */
export const receiptRejected = () => receipts('Rejected', ['rejected', 'rejected'])

/** Loads the approved receipts of a contract, including those that the bank has refused. */
export const readApprovedOf = (contract: Id) =>
  readListed(receipts('Approved', ['approved', 'Approved']), { contract_no_id: [contract] })

/** Loads the current state of an approved receipt, or undefined if it is pending or was rejected. */
export async function readApproved(
  id: number,
  words: { search_Text_value: string } | { contract_no_id: [Id] },
) {
  // The words only narrow the list. A contract can have several receipts, and a searched text can
  // occur in others, so the id decides which row is meant.
  const found = await readListed(receipts('Approved', ['approved', 'Approved']), words)
  return found.find((receipt) => sameId(receipt.id, id))
}
