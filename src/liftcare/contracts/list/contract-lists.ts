/*
 * Describes the lists of contracts, one for each stage such as pending, rejected or cancelled, as
 * data: an address to ask, columns, filters and row buttons. The list functions go through
 * `inState`, which adds a list's own columns after the common ones. They are functions because the
 * user id and the rights are read from the session at the moment of the call, so a list built
 * earlier keeps the old values. What a row offers is then decided by the `when` conditions, which
 * read the row alone.
 */
import {
  mdiCallSplit,
  mdiCancel,
  mdiCashPlus,
  mdiCheckDecagramOutline,
  mdiFilePdfBox,
  mdiReceiptTextPlusOutline,
  mdiTextBoxSearchOutline,
} from '@mdi/js'
import { fixtwo_Values_amt } from '@/kit/values/amounts'
import { screen_auth } from '@/frame/session/rights'
import { session, type RightName } from '@/frame/session/session'
import type { ChoiceKey } from '@/kit/lists/choice-key'
import type { Column } from '@/kit/lists/record-rows'
import { EDIT, VIEW } from '@/kit/lists/row-buttons'
import { shownMoment } from '@/kit/values/dates'
import { isBlank } from '@/kit/values/ids'
import { canDecide } from '../../approvals/open-users'
import {
  askByAddress,
  lookup,
  type PageButton,
  type ScopedFilter,
  type ScopedList,
} from '../../lists/scoped-list'
import { decisionPlace } from '../purpose'

/**
 * Declares what the buttons and the status text read. Columns such as `customer_code` or
 * `total_amount` show values that are not declared here. Optional fields can be missing, so
 * conditions on them must cope with null and undefined.
 */
export interface ListedContract {
  id: number
  status: string
  contract_no: string
  customer_type?: string | null
  lift_count?: number | null
  /** The contract that has replaced this one. */
  new_contract_no?: string | null
  /**
   * While this is blank, a deposit can be added, and an approved contract of a government customer
   * is marked as lacking one.
   */
  deposit_cnt_id?: number | null
  /** What is still owed, in the lists of approved and cancelled contracts. */
  outstanding?: number | string | null
  /** The number of lifts whose demerge has been requested but not completed. */
  pending_demerge_count?: number | string | null
  /** How far the approval has progressed, if the approvers have been asked. */
  approval_process?: string | null
  /** Who rejected the contract, or sent it back. */
  rejected_name?: string | null
  resubmitted_name?: string | null
  /** The ids of the users who can decide now. */
  open_approved_users?: number[] | null
}

type Button = PageButton<ListedContract>

/** Filters used in the lists of contracts and of deposits. */
export const sharedFilters = {
  contract: {
    column: 'contract_no',
    label: 'Contract No',
    key: 'contract_no_id',
    offers: lookup('contract_no_dataset', 'contract_details', 'contract_no'),
  },
  customer: {
    column: 'customer_name',
    label: 'Customer Name',
    key: 'customername_id',
    offers: lookup('customername_dataset', 'customer_dtl', 'customername'),
  },
  code: {
    column: 'customer_code',
    label: 'Customer Code',
    key: 'customer_code_id',
    offers: lookup('cust_code_dataset', 'customer_dtl', 'cust_code'),
  },
} satisfies Record<string, ScopedFilter>

/**
 * `inState` copies these into a new array for each list and puts extra columns at the end. The
 * value 'actions' is also looked up by `contractCancelled`, so renaming it here would leave the
 * workbook without its id column.
 */
const columns: Column<ListedContract>[] = [
  { text: 'S.No', value: 'sno', align: 'center' },
  { text: 'Action', value: 'actions' },
  { text: 'Status', value: 'status', chip: true },
  { text: 'Contract No', value: 'contract_no', lead: true },
  { text: 'Customer Code', value: 'customer_code' },
  { text: 'Customer Name', value: 'customer_name' },
  { text: 'Customer Type', value: 'customer_type' },
  { text: 'Branch', value: 'branch' },
  { text: 'City', value: 'city' },
  { text: 'No of lifts', value: 'lift_count', align: 'end' },
  { text: 'Total Amount', value: 'total_amount', align: 'end', format: fixtwo_Values_amt, stays: true },
  { text: 'Scheduled Amount', value: 'scheduled_amount', align: 'end', format: fixtwo_Values_amt },
]
/**
 * Kept apart from the common columns because just the approved and the cancelled contracts show
 * it.
 */
const outstanding: Column<ListedContract> = {
  text: 'OutStanding',
  value: 'outstanding',
  align: 'end',
  width: 110,
  stays: true,
  format: fixtwo_Values_amt,
}

/**
 * The lists built by `inState` hold this same array, so changing it in place would change them
 * together. A filter added to `sharedFilters` appears here by itself, between branch and customer
 * type, whereas the list of deposits picks its shared filters by name.
 */
const filters: ScopedFilter[] = [
  { column: 'branch', label: 'Branch', key: 'branch_id', offers: lookup('branch_dataset', 'branch', 'name') },
  ...Object.values(sharedFilters),
  {
    column: 'customer_type',
    label: 'Customer Type',
    key: 'customer_type_id',
    offers: lookup('clitype_dataset', 'client_type_mstr', 'clitype'),
  },
  {
    column: 'status',
    label: 'Status',
    key: 'contract_status',
    single: true,
    offers: [
      'Contract Approved',
      'Merged with O/S',
      'Contract Incomplete',
      'Contract Cancelled',
      'Contract Renewed',
      'Closed',
      'Contract Generated',
    ],
  },
]

const toContract = ({ id }: ListedContract) => ({ params: { id } })
/**
 * Asks for the right on each call. A constant would fix the answer when the module loads, possibly
 * before anyone has signed in.
 */
const mayOnContracts = (right: RightName) => screen_auth('SCN_FMS_CONTRACT', right)

const view: Button = { ...VIEW, page: 'contract_view', pageParams: toContract }
/**
 * A function, unlike `view`, because it carries a right that has to be looked up when the list is
 * built.
 */
const edit = (): Button => ({
  ...EDIT,
  page: 'contract_edit',
  pageParams: toContract,
  right: mayOnContracts('edit_screen'),
})

/** Returns the list of contracts in one state. */
const inState = (
  name: string,
  address: string,
  keeps: ChoiceKey,
  buttons: Button[],
  more: Column<ListedContract>[] = [],
): ScopedList<ListedContract> => ({
  name,
  keeps,
  filters,
  buttons,
  keepsActionsAs: 'id',
  ask: askByAddress(`${address}?active=true`, { user_id: session.number('USER_ID') ?? 0 }),
  columns: [...columns, ...more],
})

/** Returns the columns that show who made a decision, and when. */
const decidedBy = (word: string): Column<ListedContract>[] => [
  { text: `${word} By`, value: `${word.toLowerCase()}_name` },
  { text: `${word} On`, value: `${word.toLowerCase()}_on`, format: shownMoment },
]

/**
 * Such a contract can still be viewed and receive deposits and receipts, but it can no longer be
 * cancelled, demerged or converted to pdf.
 */
const isSuperseded = ({ status }: ListedContract) =>
  status === 'Merged with O/S' || status === 'Contract Renewed'
/**
 * Returns NaN for a blank count, because `Number(null)` would be 0 and pass for "none pending".
 * Comparisons with NaN are false, so an unknown count satisfies neither `=== 0` nor `> 0`, and
 * both demerge buttons stay hidden. The text '1' becomes 1.
 */
const pendingDemerges = ({ pending_demerge_count: count }: ListedContract) =>
  isBlank(count) ? Number.NaN : Number(count)

/**
 * The pages for deposits and receipts take the contract from the query, under `cont_id`, while the
 * contract pages take `id` from the route parameters.
 */
const toMoney = ({ id, contract_no }: ListedContract) => ({ query: { cont_id: id, contract_no } })

/**
 * Rights are settled once for the whole list, while the `when` conditions are evaluated for a
 * given row. Both have to allow for 'Cancel Contract', which is the one button here that has a
 * right as well as a condition.
 */
export const contractApproved = () =>
  inState(
    'Contracts',
    '/get_approved_contract',
    'contractApprovedHeader',
    [
      view,
      {
        name: 'Add Deposits',
        icon: mdiCashPlus,
        page: 'deposit_form',
        pageParams: toMoney,
        when: ({ deposit_cnt_id }) => isBlank(deposit_cnt_id),
      },
      { name: 'Book Receipt', icon: mdiReceiptTextPlusOutline, page: 'receipt_entry', pageParams: toMoney },
      {
        name: 'Cancel Contract',
        icon: mdiCancel,
        color: 'error',
        page: 'contract_view',
        // Opens the same page as 'View'. The flag in the query is what tells the two apart.
        pageParams: (contract) => ({ ...toContract(contract), query: { router_cancel_flag: '1' } }),
        right: mayOnContracts('delete_screen'),
        when: (contract) => !isSuperseded(contract),
      },
      {
        name: 'Demerge Lift',
        icon: mdiCallSplit,
        page: 'contract_demerge',
        pageParams: toContract,
        // A missing `lift_count` becomes NaN or 0 and fails the comparison. Two lifts with a count
        // of '0' pass; one lift, or two with a count of '1', do not.
        when: (contract) =>
          !isSuperseded(contract) && Number(contract.lift_count) > 1 && pendingDemerges(contract) === 0,
      },
      {
        name: 'Review Demerge',
        icon: mdiTextBoxSearchOutline,
        color: 'warning',
        page: 'demerge_review',
        pageParams: toContract,
        // Does not ask whether the contract is superseded, so a request that is still pending on a
        // merged contract can be reviewed.
        when: (contract) => pendingDemerges(contract) > 0,
      },
      {
        name: 'Convert to pdf',
        icon: mdiFilePdfBox,
        page: 'contract_pdf',
        pageParams: toContract,
        when: (contract) => !isSuperseded(contract),
      },
    ],
    [outstanding, { text: 'Hike %', value: 'hike', align: 'end' }],
  )

/** Returns the text for the status of a contract, and whether to warn about a missing deposit. */
export const statusCell = (contract: ListedContract) => ({
  text: [contract.status, contract.new_contract_no].filter(Boolean).join('-'),
  lacksDeposit:
    contract.customer_type === 'Government' &&
    isBlank(contract.deposit_cnt_id) &&
    contract.status === 'Contract Approved',
})

export const contractPending = () =>
  inState(
    'Pending contracts',
    '/get_pending_contract',
    'contractPendingHeader',
    [view],
    [{ text: 'Authorization Status', value: 'approval_process' }],
  )

export const contractIncomplete = () =>
  inState('Incomplete contracts', '/get_incomplete_contract', 'contractIncompleteHeader', [edit(), view])

/**
 * The word given to `decidedBy` also forms the field names: 'Rejected' reads `rejected_name` and
 * `rejected_on`. Another word works only if the rows have fields with that prefix.
 */
export const contractReject = () =>
  inState(
    'Rejected contracts',
    '/get_rejected_contract',
    'contractRejectHeader',
    [view],
    decidedBy('Rejected'),
  )

/**
 * Sent back for changes, so these can be edited, whereas rejected contracts can just be viewed.
 */
export const contractResubmit = () =>
  inState(
    'Resubmitted contracts',
    '/get_resubmit_contract',
    'contractResubmitHeader',
    [edit(), view],
    decidedBy('Resubmitted'),
  )

export const contractToBeApproved = () =>
  inState('Contracts to approve', '/get_to_be_approved_contract', 'contractToBeApprovedHeader', [
    view,
    {
      name: 'Approve',
      icon: mdiCheckDecagramOutline,
      color: 'success',
      page: 'contract_view',
      when: canDecide,
      // Passes the whole row as well as the id, since the place to open is worked out by
      // `decisionPlace` and not by `toContract`.
      pageParams: (contract) => decisionPlace(contract.id, contract),
    },
  ])

export const contractCancelled = (): ScopedList<ListedContract> => {
  const list = inState(
    'Cancelled contracts',
    '/get_cancelled_contract',
    'contractCancelledHeader',
    [view],
    [outstanding],
  )
  // In the workbook, the id of the contract takes the place of the buttons.
  const sheet = list.columns.map((column) =>
    column.value === 'actions' ? { text: 'Action', value: 'id' } : column,
  )
  // The mapping made a new array, so the list on the screen keeps its buttons while the workbook
  // gets the id in the same position.
  return { ...list, sheet }
}
