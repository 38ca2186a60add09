/*
 * Defines the lists of quotations, one for each state from approved to cancelled. `inState` joins
 * the shared columns and filters with the address, buttons and extra columns of a state. The
 * buttons name a page and pass the quotation's id to it, and their `when` conditions decide from
 * the loaded row whether they are offered. The lists are functions because the user's id and
 * rights are read from the session when a list is built.
 */
import {
  mdiCallMerge,
  mdiCancel,
  mdiCheckDecagramOutline,
  mdiElevatorPassengerOffOutline,
  mdiFilePdfBox,
  mdiFileSign,
} from '@mdi/js'
import { fixtwo_Values_amt } from '@/kit/values/amounts'
import type { StoredApprovalRow } from '@/approvals/rows'
import { screen_auth } from '@/frame/session/rights'
import { session } from '@/frame/session/session'
import type { ChoiceKey } from '@/kit/lists/choice-key'
import type { Column } from '@/kit/lists/record-rows'
import { EDIT, VIEW } from '@/kit/lists/row-buttons'
import { shownMoment } from '@/kit/values/dates'
import { canDecide } from '../../approvals/open-users'
import { approvalStatus } from '../../lists/approval-status'
import {
  askByAddress,
  lookupFilter,
  type PageButton,
  type ScopedFilter,
  type ScopedList,
} from '../../lists/scoped-list'

/**
 * The fields that not every list needs are optional, and counts may arrive as numbers or as text.
 * The conditions below therefore convert a count before they compare it.
 */
export interface ListedQuotation {
  id: number
  status: string
  quotation_no: string
  /** The number of contracts created from the quotation. */
  contract_count?: number | string | null
  /** The contracts that the quotation renews. */
  renewal_contract_ids?: number[] | null
  /** The number of merged contracts that are still in force. */
  pending_count?: number | string | null
  approval_process?: Partial<StoredApprovalRow>[] | null
  approved_count?: number | null
  /** Who rejected the quotation, or sent it back. */
  rejected_name?: string | null
  /**
   * `decidedBy` derives the column name from its word, so "Resubmitted" must lead to exactly this
   * field.
   */
  resubmitted_name?: string | null
  /** The ids of the users who can decide now. */
  open_approved_users?: number[] | null
}

type Button = PageButton<ListedQuotation>

const columns: Column<ListedQuotation>[] = [
  { text: 'S.No', value: 'sno', align: 'center' },
  { text: 'Action', value: 'actions' },
  { text: 'Status', value: 'status', chip: true },
  { text: 'Quotation No', value: 'quotation_no', lead: true },
  { text: 'Customer Code', value: 'customer_code' },
  { text: 'Customer Name', value: 'customer_name' },
  { text: 'Customer Type', value: 'customer_type' },
  { text: 'Branch', value: 'branch' },
  { text: 'City', value: 'city' },
  { text: 'No of lifts', value: 'lift_count', align: 'end' },
  { text: 'Total Amount', value: 'total_amount', align: 'end', format: fixtwo_Values_amt, stays: true },
]

/**
 * These filters apply to all the lists; a state can append its own. The status filter offers fixed
 * texts, while the others look up their choices.
 */
const filters: ScopedFilter[] = [
  lookupFilter(['branch', 'Branch', 'branch_id'], 'branch_dataset', 'branch', 'name'),
  lookupFilter(
    ['quotation_no', 'Quotation No', 'quotation_no_id'],
    'quotation_dataset',
    'quotation_details',
    'quotation_no',
  ),
  lookupFilter(
    ['customer_name', 'Customer Name', 'customername_id'],
    'customername_dataset',
    'customer_dtl',
    'customername',
  ),
  lookupFilter(
    ['customer_code', 'Customer Code', 'cust_code_id'],
    'cust_code_dataset',
    'customer_dtl',
    'cust_code',
  ),
  lookupFilter(
    ['customer_type', 'Customer Type', 'customer_type_id'],
    'clitype_dataset',
    'client_type_mstr',
    'clitype',
  ),
  {
    column: 'status',
    label: 'Status',
    key: 'quotation_status',
    single: true,
    offers: [
      'Contract Created',
      'Quotation Incomplete',
      'Quotation Cancelled',
      'Quotation Approved',
      'Quotation Generated',
    ],
  },
]

const toQuotation = ({ id }: ListedQuotation) => ({ params: { id } })
/**
 * Compares as text, so 0 and "0" both pass. A missing count becomes an empty text and fails, which
 * hides the actions that depend on it.
 */
const isWithoutContract = ({ contract_count }: ListedQuotation) => String(contract_count ?? '') === '0'

/**
 * Has no condition, so it is offered for all rows of the lists that include it.
 */
const view: Button = { ...VIEW, page: 'quotation_view', pageParams: toQuotation }
/**
 * A function, because the condition differs: incomplete quotations can be edited without one,
 * approved and resubmitted ones only while they have no contract. The right to edit is looked up
 * at each call.
 */
const edit = (when?: Button['when']): Button => ({
  ...EDIT,
  page: 'quotation_edit',
  pageParams: toQuotation,
  when,
  right: screen_auth('SCN_FMS_QUOTATION', 'edit_screen'),
})

/** Returns the list of quotations in one state. */
const inState = (
  name: string,
  address: string,
  keeps: ChoiceKey,
  buttons: Button[],
  more: Pick<ScopedList<ListedQuotation>, 'columns' | 'filters'> = { columns: [] },
): ScopedList<ListedQuotation> => ({
  name,
  ask: askByAddress(`${address}?active=true&user_id=${session.number('USER_ID') ?? 0}`),
  columns: [...columns, ...more.columns],
  keeps,
  keepsActionsAs: 'id',
  filters: [...filters, ...(more.filters ?? [])],
  buttons,
})

/** Returns the columns and the filter for who made a decision, and when. */
const decidedBy = (word: string) => {
  // "Rejected" gives `rejected_name` and `rejected_on`. The word thus has to match the field names
  // in the response, not just the heading.
  const [by, on] = [`${word.toLowerCase()}_name`, `${word.toLowerCase()}_on`]
  return {
    columns: [
      { text: `${word} By`, value: by },
      { text: `${word} On`, value: on, format: shownMoment },
    ],
    filters: [lookupFilter([by, `${word} Name`, 'users_id'], 'users_dataset', 'users', 'name')],
  }
}

/**
 * `print` is called by the pdf button. The actions that change a quotation or create a contract
 * need a contract count of zero, while viewing and printing do not.
 */
export const approvedQuotations = (print: (quotation: ListedQuotation) => void) =>
  inState('Quotations', 'quotation_landing_approved', 'quotationApprovedHeader', [
    edit(isWithoutContract),
    view,
    {
      name: 'Cancel',
      icon: mdiCancel,
      color: 'error',
      page: 'quotation_cancel_view',
      pageParams: toQuotation,
      when: isWithoutContract,
    },
    {
      name: 'Amc Cancellation',
      icon: mdiElevatorPassengerOffOutline,
      color: 'error',
      page: 'quotation_lift_cancel_view',
      pageParams: toQuotation,
      right: screen_auth('SCN_FMS_QUOTATION', 'delete_screen'),
      // Yields the number of renewed contracts, so an empty or missing list hides the button just
      // as a contract does.
      when: (quotation) => isWithoutContract(quotation) && quotation.renewal_contract_ids?.length,
    },
    {
      name: 'Review Merge',
      icon: mdiCallMerge,
      page: 'quotation_merge_review',
      pageParams: toQuotation,
      // Missing counts turn into NaN, which is not greater than 0, so the button stays hidden. The
      // text "3" is read as 3 and shows it.
      when: ({ pending_count }) => Number.parseInt(String(pending_count)) > 0,
    },
    {
      name: 'Create Contract',
      icon: mdiFileSign,
      color: 'success',
      page: 'contract_from_quotation',
      pageParams: toQuotation,
      when: isWithoutContract,
    },
    { name: 'Convert to pdf', icon: mdiFilePdfBox, page: 'quotation_pdf', press: print },
  ])

/**
 * Adds the progress of the approval as the last column. Viewing is the sole action while the
 * approvers decide.
 */
export const pendingQuotations = () =>
  inState('Pending quotations', 'quotation_landing_pending', 'quotationPendingHeader', [view], {
    columns: [approvalStatus],
  })

export const incompleteQuotations = () =>
  inState('Incomplete quotations', 'quotation_landing_incomplete', 'quotationIncompleteHeader', [
    edit(),
    view,
  ])

export const rejectedQuotations = () =>
  inState(
    'Rejected quotations',
    'quotation_landing_reject',
    'quotationRejectHeader',
    [view],
    decidedBy('Rejected'),
  )

/**
 * Unlike a rejected quotation, one that was sent back can be edited again, as long as it has no
 * contract.
 */
export const resubmittedQuotations = () =>
  inState(
    'Resubmitted quotations',
    'quotation_landing_resubmit',
    'quotationResubmitHeader',
    [edit(isWithoutContract), view],
    decidedBy('Resubmitted'),
  )

export const quotationsToApprove = () =>
  inState('Quotations to approve', 'quotation_landing_tobe_approved', 'quotationToBeApprovedHeader', [
    view,
    {
      name: 'Approve',
      icon: mdiCheckDecagramOutline,
      color: 'success',
      page: 'quotation_edit',
      // Both must hold: no contract exists yet, and `canDecide` accepts the row for approval.
      when: (quotation) => isWithoutContract(quotation) && canDecide(quotation),
      // Approval uses the same page as editing. The id stays a route parameter, and the added
      // `approve_flag` in the query tells the two uses apart.
      pageParams: (quotation) => ({ ...toQuotation(quotation), query: { approve_flag: 'true' } }),
    },
  ])

export const cancelledQuotations = () =>
  inState(
    'Cancelled quotations',
    'quotation_landing_cancelled',
    'quotationCancelledHeader',
    [view],
    decidedBy('Cancelled'),
  )
