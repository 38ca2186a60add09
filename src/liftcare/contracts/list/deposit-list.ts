/*
 * Describes the list of deposits and reads single deposits from the same address. Stored deposits
 * carry separate fields for earnest money and security; `depositRow` picks the set that applies,
 * and the columns and buttons work on the result. The functions that read one deposit skip that
 * step and return the stored form. `asked` supplies the filters and the address to both paths, so
 * the keys of the filters also serve as search words.
 */
import { mdiCashPlus, mdiCheckDecagramOutline, mdiReceiptTextPlusOutline } from '@mdi/js'
import { amountIfAny } from '@/kit/values/amounts'
import type { useOwnRoles } from '@/frame/session/own-roles'
import { session } from '@/frame/session/session'
import type { Column } from '@/kit/lists/record-rows'
import { EDIT, VIEW } from '@/kit/lists/row-buttons'
import { shownDate } from '@/kit/values/dates'
import { isBlank, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import { askByAddress, lookup, readListed, type ScopedFilter, type ScopedList } from '../../lists/scoped-list'
import { sharedFilters } from './contract-lists'

type Amount = number | string | null

/** The fields of one kind of deposit: "emd" for earnest money, "sd" for a security deposit. */
type Parts<Part extends string> = Record<
  `${Part}_instrument_date` | `${Part}_due_date` | `${Part}_instrument_type`,
  string | null
> &
  Record<`${Part}_amount`, Amount>

/**
 * Has the fields of both kinds side by side. `deposit_type` says which set applies, and it should
 * be read through `isOn`, because its form varies.
 */
export interface StoredDeposit extends Parts<'emd'>, Parts<'sd'> {
  deposit_id: number
  /** Not sent by every server. */
  contract_id?: number
  contract_no: string | null
  status: string
  /** True, 1, "1" or "true" for a security deposit. */
  deposit_type: unknown
  total_value: Amount
  /**
   * Judged together with `receipt_status`. If both are blank, a receipt is due for the whole
   * deposit. With a status, it is due while this is above zero: '10' qualifies, '0.00' does not.
   * An amount without a status means none is due.
   */
  pending_amount: Amount
  receipt_id: number | null
  receipt_status: string | null
}

/**
 * Replaces the raw flag by a readable type and adds the fields of the kind that applies. The
 * separate fields remain, because the columns show both amounts.
 */
export interface ListedDeposit extends Omit<StoredDeposit, 'deposit_type'> {
  deposit_type: 'SD' | 'EMD'
  instrument_date: string | null
  due_date: string | null
  amount: Amount
  instrument_type: string | null
}

/**
 * Turns a stored deposit into a row. With the flag '1', `sd_amount` '50', `emd_amount` '20' and no
 * total, the row has type 'SD', amount '50' and total '20', since a blank total is taken from
 * `emd_amount` for either kind.
 */
export function depositRow(stored: StoredDeposit): ListedDeposit {
  // Choosing the prefix once keeps dates, amount and type from the same set. Its two literal
  // values also let the compiler check the field names built from it below.
  const part = isOn(stored.deposit_type) ? 'sd' : 'emd'
  return {
    ...stored,
    deposit_type: part === 'sd' ? 'SD' : 'EMD',
    instrument_date: stored[`${part}_instrument_date`],
    due_date: stored[`${part}_due_date`],
    amount: stored[`${part}_amount`],
    instrument_type: stored[`${part}_instrument_type`],
    total_value: isBlank(stored.total_value) ? stored.emd_amount : stored.total_value,
  }
}

const amount = (text: string, value: keyof ListedDeposit): Column<ListedDeposit> => ({
  text,
  value,
  align: 'end',
  format: amountIfAny,
})
const columns: Column<ListedDeposit>[] = [
  { text: 'S.no', value: 'sno' },
  { text: 'Action', value: 'actions' },
  { text: 'Customer No', value: 'customer_no' },
  { text: 'Customer Name', value: 'customer_name' },
  { text: 'Contract No', value: 'contract_no' },
  { text: 'Reference No', value: 'reference_no', lead: true },
  { text: 'Deposit No', value: 'deposit_id' },
  { text: 'Deposit Type', value: 'deposit_type' },
  { text: 'Work Order No', value: 'work_order_no' },
  { text: 'Receipt No', value: 'receipt_id' },
  { text: 'Receipt Status', value: 'receipt_status', chip: true },
  { text: 'Instrument Date', value: 'instrument_date', format: shownDate },
  { text: 'Instrument Type', value: 'instrument_type' },
  { text: 'Due Date', value: 'due_date', format: shownDate },
  amount('EMD Amount', 'emd_amount'),
  amount('SD Amount', 'sd_amount'),
  { ...amount('Total Amount', 'total_value'), stays: true },
  amount('Pending Amount', 'pending_amount'),
  { text: 'Approval Status', value: 'status', chip: true },
]

/**
 * The keys matter beyond this list: `readListedDeposit` and `readOnlyDeposit` search by
 * `deposit_no_id`, `receipt_id` and `contract_no_id`, so renaming one here means renaming it
 * there. The filter for the customer code changes just its column, as deposits show that code
 * under `customer_no`.
 */
const filters: ScopedFilter[] = [
  sharedFilters.contract,
  sharedFilters.customer,
  { ...sharedFilters.code, column: 'customer_no' },
  {
    column: 'reference_no',
    label: 'Reference No',
    key: 'reference_no_id',
    offers: lookup('reference_no_dataset', 'deposits', 'reference_no'),
  },
  {
    column: 'deposit_id',
    label: 'Deposit No',
    key: 'deposit_no_id',
    offers: lookup('deposit_no_dataset', 'deposits', 'id'),
  },
  {
    // A contract can have several work orders. They are chosen together.
    column: 'work_order_no',
    label: 'Work Order No',
    key: 'work_order_no_id',
    shared: true,
    offers: lookup(
      'work_order_no_dataset',
      'contract_payment_schedule',
      'work_order_no',
      'contract_detail_id',
    ),
  },
  {
    column: 'receipt_id',
    label: 'Receipt No',
    key: 'receipt_id',
    offers: lookup('receipt_no_dataset', 'receipt', 'id'),
  },
  {
    column: 'receipt_status',
    label: 'Receipt Status',
    key: 'receipt_status',
    single: true,
    offers: ['Just Created', 'Approved', 'Rejected', 'Realization Accepted', 'Realization Rejected'],
  },
  {
    column: 'status',
    label: 'Approval Status',
    key: 'app_status',
    single: true,
    offers: ['Deposit Created', 'Deposit Approved', 'Deposit Rejected'],
  },
  {
    column: 'deposit_type',
    label: 'Deposit Type',
    key: 'type_of_deposit',
    single: true,
    offers: [
      { id: 'false', name: 'EMD' },
      { id: 'true', name: 'SD' },
    ],
  },
]

/** Whether a receipt is due, either for the whole deposit or for what an earlier receipt has left unpaid. */
export const isReceiptDue = ({
  status,
  pending_amount,
  receipt_status,
}: Pick<StoredDeposit, 'status' | 'pending_amount' | 'receipt_status'>) =>
  status === 'Deposit Approved' &&
  (isBlank(receipt_status) ? isBlank(pending_amount) : Number(pending_amount) > 0)

/**
 * A function, so that the user id is read from the session for each request or list, and not once
 * when the module loads. Without a user id, 0 is sent.
 */
const asked = () => ({
  filters,
  ask: askByAddress('/get_deposits_landing_data', { user_id: session.number('USER_ID') ?? 0 }),
})

/**
 * Each search word maps a filter key to a list with one id. The result has not been through
 * `depositRow`, so `deposit_type` is still the raw flag.
 */
const readDeposits = (words: Record<string, [Id]>) => readListed<StoredDeposit>(asked(), words)

/** Loads a deposit by its own id, or by the id of its latest receipt. */
export const readListedDeposit = async (
  words: { deposit_no_id: [Id] } | { receipt_id: [Id] },
): Promise<StoredDeposit | undefined> => (await readDeposits(words))[0]

/** Returns the approved deposit of a contract, or undefined if it has several. */
export async function readOnlyDeposit(contract: Id) {
  // The status is checked here because the search covers the contract's deposits in any state; new
  // and rejected ones must not count as a second deposit.
  const [deposit, ...others] = (await readDeposits({ contract_no_id: [contract] })).filter(
    ({ status }) => status === 'Deposit Approved',
  )
  // With no approved deposit, `deposit` is already undefined. Callers therefore cannot tell "none"
  // from "several", and get a deposit only when there is exactly one.
  return others.length ? undefined : deposit
}

/** Returns the list of deposits for all contracts. Only administrators can change or decide on new ones. */
export function contractDeposits(
  roles: ReturnType<typeof useOwnRoles>,
  decide: (deposit: ListedDeposit) => void,
): ScopedList<StoredDeposit, ListedDeposit> {
  // Shared by 'Edit' and 'Approve', so that a deposit stops being editable at the same point at
  // which it can no longer be decided on.
  const isOpen = ({ status }: ListedDeposit) => roles.isAdmin && status === 'Deposit Created'
  // `cont_id` is undefined where the server does not send `contract_id`; the contract number goes
  // along in either case.
  const toContract = ({ contract_id, contract_no, deposit_id }: ListedDeposit) => ({
    cont_id: contract_id,
    contract_no,
    deposit_id,
  })
  return {
    name: 'Deposits',
    keeps: 'contractDepositsHeader',
    columns,
    toRow: depositRow,
    ...asked(),
    buttons: [
      {
        ...EDIT,
        page: 'deposit_form',
        when: isOpen,
        pageParams: (deposit) => ({ query: toContract(deposit) }),
      },
      { ...VIEW, page: 'deposit_view', pageParams: ({ deposit_id: id }) => ({ params: { id } }) },
      { name: 'Approve', icon: mdiCheckDecagramOutline, color: 'success', when: isOpen, press: decide },
      {
        name: 'Receipt Entry',
        icon: mdiReceiptTextPlusOutline,
        page: 'receipt_entry',
        when: isReceiptDue,
        // `deposit.amount` is the amount of the deposit's own kind, as picked by `depositRow`, and
        // not the total. The pending amount is sent beside it, because an earlier receipt may have
        // covered a part.
        pageParams: (deposit) => ({
          query: {
            ...toContract(deposit),
            deposit_flag: 1,
            deposit_amount: deposit.amount,
            deposit_pending_amount: deposit.pending_amount,
          },
        }),
      },
      {
        name: 'Add Deposits',
        icon: mdiCashPlus,
        page: 'deposit_form',
        when: ({ status }) => status === 'Deposit Rejected',
        // Starts a new deposit for the same contract. The old id goes under `rejected_id` and not
        // `deposit_id`, which the edit button uses for the deposit to change.
        pageParams: ({ contract_id, contract_no, deposit_id }) => ({
          query: { cont_id: contract_id, contract_no, rejected_id: deposit_id },
        }),
      },
    ],
  }
}
