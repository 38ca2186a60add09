/*
 * Describes the approved, pending, to-be-approved and rejected lists of lifts as data: what to ask
 * the server, which columns and filters to show, and which buttons a row gets. The approved list
 * names some fields differently, so columns and filters are built from a map of field names,
 * `fields` or `ownFields`. The other lists share one builder, `unapproved`, and differ in address,
 * choice key and buttons. Each list is exported as a function, so the user id and the rights are
 * read from the session when the list is requested, not when the module loads.
 */
import { mdiCheckDecagramOutline, mdiContentCopy, mdiSwapHorizontal } from '@mdi/js'
import { screen_auth } from '@/frame/session/rights'
import { session } from '@/frame/session/session'
import type { ChoiceKey } from '@/kit/lists/choice-key'
import type { Column } from '@/kit/lists/record-rows'
import { EDIT, INACTIVATE, VIEW } from '@/kit/lists/row-buttons'
import { amountIfAny } from '@/kit/values/amounts'
import { shownDate } from '@/kit/values/dates'
import { canDecide } from '../approvals/open-users'
import {
  askByAddress,
  lookup,
  type PageButton,
  type ScopedFilter,
  type ScopedList,
} from '../lists/scoped-list'
import { approvedLift, type ApprovedLift, type StoredApprovedLift } from './approved-lift'
import type { LiftRow } from './lift-row'

/** Fields with different names in the list of approved lifts. */
const fields = { branch: 'branch_name', route: 'route_no', building: 'building_name', policy: 'policy_name' }
/**
 * Has the same keys as `fields`, so either map can be passed to `placeColumns` and `filtersOf`. A
 * key added to one has to be added to the other.
 */
const ownFields = { branch: 'branch', route: 'route', building: 'building', policy: 'policy' }

/**
 * `as const` keeps `align` as the literal "center"; otherwise its type would widen to string.
 */
const first = { text: 'S.No', value: 'sno', align: 'center' } as const
const actions = { text: 'Action', value: 'actions' }

/**
 * The headings are the same for all lists, but the field behind three of them depends on the map:
 * "Branch" reads `branch_name` with `fields` and `branch` with `ownFields`.
 */
const placeColumns = ({ branch, route, building }: typeof fields): Column<object>[] => [
  { text: 'Lift Code', value: 'lift_code' },
  { text: 'Contract No', value: 'contract_no' },
  { text: 'Customer Name', value: 'customer_name' },
  { text: 'Branch', value: branch },
  { text: 'Route', value: route },
  { text: 'Building', value: building },
  { text: 'Lift Age', value: 'lift_age', align: 'end' },
]
const historyColumns: Column<object>[] = [
  { text: 'Created On', value: 'inserted_at' },
  { text: 'Created By', value: 'created_by' },
  { text: 'Updated on', value: 'updated_at' },
  { text: 'Updated By', value: 'updated_by' },
]
const handover = { text: 'Handover Status', value: 'hand_over_status' }

/**
 * Used for the contract dates, where a lift may have nothing to show. The handover dates use
 * `shownDate` directly and get no dash.
 */
const dayOrDash = (stored: unknown) => shownDate(stored) || '-'

/**
 * These values have to match the rows that `toRow` returns, which differ from `commonColumns`: the
 * handover date is `ch_date` instead of `cust_handover_date`, and the status is `lift_status`
 * instead of `status`.
 */
const approvedColumns: Column<object>[] = [
  first,
  actions,
  ...placeColumns(ownFields),
  { text: 'CH Date', value: 'ch_date', format: shownDate },
  { text: 'Policy', value: 'policy' },
  ...historyColumns,
  { text: 'Status', value: 'lift_status', stays: true, chip: true },
  handover,
  { text: 'Quotations', value: 'quotation_count', align: 'end' },
  { text: 'Contracts', value: 'contract_count', align: 'end' },
  { text: 'AMC Start Date', value: 'amc_start_date', format: dayOrDash },
  { text: 'AMC End Date', value: 'amc_end_date', format: dayOrDash },
  {
    text: 'Outstanding',
    value: 'outstanding_till_date',
    align: 'end',
    width: 110,
    stays: true,
    format: amountIfAny,
  },
]
/**
 * Used by every list built with `unapproved`, whose rows are shown without a `toRow` step. It has
 * no columns for AMC dates, outstanding amounts or counts of quotations and contracts.
 */
const commonColumns: Column<object>[] = [
  first,
  actions,
  ...placeColumns(fields),
  { text: 'CH Date', value: 'cust_handover_date', format: shownDate },
  { text: 'MH Date', value: 'mh_date', format: shownDate },
  { text: 'Policy', value: 'policy_name' },
  ...historyColumns,
  { text: 'Status', value: 'status', stays: true, chip: true },
  handover,
]

/**
 * Only `column` follows the map. `key` and the lookup stay the same, so the route filter belongs
 * to column `route` or `route_no`, but uses the key `route_id` in both cases.
 */
const filtersOf = ({ branch, route, building, policy }: typeof fields): ScopedFilter[] => [
  { column: branch, label: 'Branch', key: 'branch_id', offers: lookup('branch_dataset', 'branch', 'name') },
  {
    column: 'customer_name',
    label: 'Customer Name',
    key: 'customername_id',
    offers: lookup('cust_name_dataset', 'customer_dtl', 'customername'),
  },
  {
    column: 'contract_no',
    label: 'Contract No',
    key: 'contract_no_id',
    offers: lookup('contract_dataset', 'contract_details', 'contract_no'),
  },
  {
    column: 'lift_code',
    label: 'Lift Code',
    key: 'lift_code_id',
    offers: lookup('lift_code_dataset', 'lift', 'lift_code'),
  },
  {
    column: route,
    label: 'Route No',
    key: 'route_id',
    offers: lookup('routeno_dataset', 'route_mstr', 'routeno'),
  },
  {
    column: building,
    label: 'Building Name',
    key: 'buildingname_id',
    offers: lookup('buildingname_dataset', 'building', 'buildingname'),
  },
  {
    column: policy,
    label: 'Policy Type',
    key: 'policy_type_id',
    offers: lookup('policy_type_dataset', 'policy_type_mstr', 'ptype'),
  },
  {
    column: 'created_by',
    label: 'Created By',
    key: 'created_by_id',
    offers: lookup('users_dataset', 'users', 'name'),
  },
]

/**
 * Both rights belong to the same screen, so editing and inactivating are granted separately within
 * it.
 */
const rightTo = (right: 'edit_screen' | 'delete_screen') => screen_auth('SCN_FMS_LIFT', right)
/**
 * Falls back to 0 without a user id, so that the address never contains "undefined".
 */
const userId = () => session.number('USER_ID') ?? 0

const toLift = ({ id }: LiftRow) => ({ params: { id } })
/**
 * Needs no callback, right or condition, so one constant serves all lists.
 */
const view: PageButton<LiftRow> = { ...VIEW, page: 'lift_view', pageParams: toLift }
/**
 * Has no `pageParams`, unlike the buttons that open a lift: the row itself goes to the `copy`
 * callback of the caller.
 */
const copyButton = (copy: (lift: LiftRow) => void): PageButton<LiftRow> => ({
  name: 'Copy',
  icon: mdiContentCopy,
  page: 'lift_copy',
  press: copy,
})

/** Whether a lift is out of service, so that it can be transferred. */
const isDropped = ({ status }: LiftRow) =>
  ['LSD', 'MOD', 'Change Customer', 'Cancelled'].includes(status ?? '')

/**
 * The user id is sent twice, as `user_id` in the address and as `logged_user_id` in the second
 * argument of `askByAddress`.
 */
export const approvedLifts = (
  copy: (lift: LiftRow) => void,
): ScopedList<StoredApprovedLift, ApprovedLift> => ({
  name: 'Lifts',
  ask: askByAddress(`get_lift_approved_Dataset?active=true&status=Approved&user_id=${userId()}`, {
    logged_user_id: userId(),
  }),
  // The wrapper passes on the lift alone, so further arguments from a caller cannot reach
  // `approvedLift`.
  toRow: (lift) => approvedLift(lift),
  columns: approvedColumns,
  keeps: 'Lift_approved_header',
  filters: filtersOf(ownFields),
  buttons: [
    {
      ...EDIT,
      page: 'lift_edit',
      pageParams: toLift,
      right: rightTo('edit_screen'),
      // The exact opposite of the condition for "Transfer Lift", so a row never offers both. A
      // lift with status "LSD" can be transferred; one without a status counts as not dropped and
      // can be edited.
      when: (lift) => !isDropped(lift),
    },
    {
      name: 'Transfer Lift',
      icon: mdiSwapHorizontal,
      page: 'lift_transfer',
      pageParams: toLift,
      when: isDropped,
    },
    view,
    copyButton(copy),
  ],
})

/** Returns a list of lifts that are not approved. Only the address decides which ones it contains. */
const unapproved = (
  name: string,
  address: string,
  keeps: ChoiceKey,
  buttons: PageButton<LiftRow>[],
  members = {},
): ScopedList<LiftRow> => ({
  name,
  ask: askByAddress(`${address}?active=true&status=rejected&user_id=${userId()}`, members),
  columns: commonColumns,
  keeps,
  filters: filtersOf(fields),
  buttons,
})

/**
 * Editing depends on the right alone here, not on the status as in the approved list. Inactivating
 * needs the separate right to delete.
 */
export const pendingLifts = (copy: (lift: LiftRow) => void, inactive_temp: (lift: LiftRow) => void) =>
  unapproved('Pending lifts', 'get_lift_pending_dataset', 'Lift_pending_header', [
    { ...EDIT, page: 'lift_edit', pageParams: toLift, right: rightTo('edit_screen') },
    view,
    copyButton(copy),
    { ...INACTIVATE, name: 'Inactive', right: rightTo('delete_screen'), press: inactive_temp },
  ])

/**
 * Passes `logged_user_id` as well, which the pending and rejected lists leave out. The approve
 * button depends on the row through `canDecide`, not on a screen right.
 */
export const liftsToApprove = () =>
  unapproved(
    'Lifts to approve',
    'get_lift_to_be_approve_dataset',
    'Lift_toapprove_header',
    [
      view,
      {
        icon: mdiCheckDecagramOutline,
        color: 'success',
        page: 'lift_edit',
        name: 'Approve',
        title: ({ lift_code }) => `Approve ${lift_code}`,
        when: canDecide,
        // Opens the same page as the edit button; the flag in the query is what distinguishes an
        // approval. It is a string because it becomes part of the address.
        pageParams: ({ id }) => ({ params: { id }, query: { approve_flag: 'true' } }),
      },
    ],
    { logged_user_id: userId() },
  )

/**
 * Takes no callbacks, because rejected lifts can only be viewed from here.
 */
export const rejectedLifts = () =>
  unapproved('Rejected lifts', 'get_lift_reject_dataset', 'Lift_pending_header', [view])
