/*
 * Describes the four customer lists: how each asks for its rows, and which columns, filters and
 * buttons it shows. The approved list is paged and sends its text filters in a POST, while the
 * other three share one builder that loads everything with a single GET. The caller supplies the
 * scope as a function, and for the approved list also the function that reloads the others. The
 * buttons open pages or call back to the caller, so nothing is saved here.
 */
import { mdiCheckDecagramOutline, mdiElevator } from '@mdi/js'
import { scopeInAddress, type Scope } from '@/frame/people/user-scope'
import { $api } from '@/frame/requests/http'
import { screen_auth } from '@/frame/session/rights'
import { session } from '@/frame/session/session'
import type { Column } from '@/kit/lists/record-rows'
import { EDIT, INACTIVATE, VIEW } from '@/kit/lists/row-buttons'
import { shownDate } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { canDecide } from '../approvals/open-users'
import { approvalStatus } from '../lists/approval-status'
import { lookup, type PageButton, type ScopedFilter, type ScopedList } from '../lists/scoped-list'

/**
 * Declares only the fields that the code here and its helpers read by name. The columns also show
 * fields that are not declared, such as `cityname` and `no_of_lifts`.
 */
export interface ListedCustomer {
  id: Id
  cust_code: string
  customername: string
  branch_id: Id | null
  status: string
  /** The approvers of the customer, and how many of them have approved. */
  approval_process?: unknown[]
  approved_count?: number
  /** The users who can approve or reject the customer now. */
  open_approved_users?: number[]
}

type Customer = ListedCustomer

/**
 * `as const` keeps `align` as the literal 'center', which would otherwise widen to string. The
 * columns up to `grade` are separate constants so that the table and the sheet can each pick their
 * own.
 */
const serial = { text: 'S.No', value: 'sno', align: 'center' } as const
const code = { text: 'Customer Code', value: 'cust_code' }
const name = { text: 'Customer Name', value: 'customername', lead: true }
const group = { text: 'Customer Group', value: 'custgrp' }
const branch = { text: 'Branch', value: 'branch' }
const type = { text: 'Customer Type', value: 'clitype' }
const grade = { text: 'Grade', value: 'grade' }
const others: Column<Customer>[] = [
  { text: 'City', value: 'cityname' },
  { text: 'Created On', value: 'inserted_at', format: shownDate },
  { text: 'Total Buildings', value: 'no_of_building', align: 'end' },
  { text: 'Total Lifts', value: 'no_of_lifts', align: 'end' },
  { text: 'Status', value: 'status', chip: true },
]
const actions = { text: 'Action', value: 'actions' }
const columns: Column<Customer>[] = [serial, actions, code, name, group, branch, type, grade, ...others]

/** Returns a filter that sends the text of the chosen options instead of their ids. */
const byText = (column: string, label: string, as: string, table: string, text: string): ScopedFilter => ({
  column,
  key: column,
  label,
  itemValue: text,
  offers: lookup(as, table, text),
})

/**
 * A filter without `narrows` sends its chosen text in the next request, for example `cityname:
 * ['Jaipur']`. The number filters have `narrows`, so they hide rows of the current page without a
 * request. They also take their options from those rows ('rows') instead of from a lookup table.
 */
const filters: ScopedFilter[] = [
  byText('customername', 'Customer Name', 'customername_dataset', 'customer_dtl', 'customername'),
  byText('cust_code', 'Customer Code', 'cust_code_dataset', 'customer_dtl', 'cust_code'),
  byText('custgrp', 'Customer Grp', 'custgrp_dataset', 'customer_group_mstr', 'custgrp'),
  byText('branch', 'Branch', 'branch_dataset', 'branch', 'name'),
  byText('grade', 'Customer Grade', 'grade_dataset', 'customer_grade', 'name'),
  byText('clitype', 'Customer Type', 'clitype_dataset', 'client_type_mstr', 'clitype'),
  byText('cityname', 'City', 'city_name_dataset', 'customer_dtl', 'city_name'),
  { ...byText('status', 'Status', 'status_dataset', 'customer_dtl', 'status'), narrows: true },
  { column: 'inserted_at', key: 'created_dt', label: 'Created Dt', period: true, narrows: true },
  ...[
    { column: 'no_of_building', label: 'No. of Buildings' },
    { column: 'no_of_lifts', label: 'No. of Lifts' },
  ].map((one) => ({ ...one, key: one.column, narrows: true, offers: 'rows' as const })),
]

/**
 * Asks for the right at the moment of the call. That is why `edit` and `workButtons` are
 * functions: as constants they would fix the answer when the module loads. `view` needs no right,
 * so it can be a constant.
 */
const rightTo = (right: 'edit_screen' | 'delete_screen') => screen_auth('SCN_FMS_CUSTOMER', right)

const view: PageButton<Customer> = {
  ...VIEW,
  page: 'customer_view',
  // Viewing and editing open the same page, and only `mode` in the query tells them apart.
  pageParams: ({ id, cust_code }) => ({ params: { id }, query: { cust_code, mode: 'view' } }),
}

const edit = (): PageButton<Customer> => ({
  ...EDIT,
  right: rightTo('edit_screen'),
  page: 'customer_view',
  pageParams: ({ id, cust_code }) => ({ params: { id }, query: { cust_code, mode: 'edit' } }),
})

const workButtons = (): PageButton<Customer>[] => [
  view,
  edit(),
  {
    name: 'Add lift',
    icon: mdiElevator,
    page: 'lift_add',
    // A customer with id 7 and branch 3 gives customer 7 and branch 3. A null branch is passed on
    // as undefined.
    pageParams: ({ id, branch_id }) => ({ query: { customer: id, branch: branch_id ?? undefined } }),
  },
]

/** The list of approved customers. `readOthers` reloads the other lists with each of its pages. */
export const approvedCustomers = (
  scope: () => Promise<Scope>,
  readOthers: () => void,
): ScopedList<Customer> => ({
  name: 'Customers',
  scope,
  // Inside `ask`, `scope` is the loaded value and hides the function of the same name. A request
  // for one page first starts the reload of the other lists, without waiting for it. A request for
  // the whole list skips that reload and sends `is_off_set: false`. `words` is spread last, so a
  // word with the same key as a fixed field, such as `status`, would replace it.
  ask({ scope, page, size, whole, words: { text_search_query, customername, ...words } }) {
    if (!whole) readOthers()
    const question = {
      ...scope,
      logged_user_id: session.number('USER_ID'),
      page,
      pageSize: size,
      is_total: true,
      is_off_set: !whole,
      text_search_query,
      active: true,
      customername,
      status: 'Approved',
      ...words,
    }
    // This POST only reads: it carries the filters in its body, and `savesNothing` marks it as a
    // request that changes no data.
    return $api.post('/customers_dtl_filter', question, { savesNothing: true })
  },
  text: 'text_search_query',
  columns,
  keeps: 'Header',
  sheet: [serial, code, name, group, branch, type, ...others],
  filters,
  buttons: workButtons(),
})

/** Returns a list of customers that are not approved. All of them are loaded at once. */
const unapproved = (
  name: string,
  status: string,
  scope: () => Promise<Scope>,
  shown: Pick<ScopedList<Customer>, 'columns' | 'buttons'>,
): ScopedList<Customer> => ({
  name,
  scope,
  // Takes only the secondary branches from the scope. Page, size and words are ignored, because
  // the list is not paged and arrives in one response.
  ask: ({ scope: { secondary_branch } }) =>
    $api.get(`customer_dtl?active=true&status=${status}&user_id=${session.number('USER_ID')}`, {
      params: scopeInAddress({ secondary_branch }),
    }),
  paged: false,
  pageSizes: [20, 40, 60, 80],
  ...shown,
})

/**
 * Adds the approval column and the inactivate button to what approved customers have. Pressing the
 * button hands the row to `inactivate`, so the caller must save the change and reload the list.
 */
export const pendingCustomers = (
  scope: () => Promise<Scope>,
  inactivate: (customer: Customer) => void,
): ScopedList<Customer> =>
  unapproved('Pending customers', 'Pending', scope, {
    columns: [...columns, approvalStatus],
    buttons: [
      ...workButtons(),
      { ...INACTIVATE, name: 'Inactive', right: rightTo('delete_screen'), press: inactivate },
    ],
  })

/**
 * Offers no editing. The approve button depends on `canDecide` for each row and approves nothing
 * by itself: it opens the customer in view mode, with `approved_status` in the query to set this
 * visit apart from plain viewing.
 */
export const customersToApprove = (scope: () => Promise<Scope>): ScopedList<Customer> =>
  unapproved('Customers to approve', 'To_Be_Approved', scope, {
    columns,
    buttons: [
      view,
      {
        name: 'Approve',
        title: ({ cust_code }) => `Approve ${cust_code}`,
        icon: mdiCheckDecagramOutline,
        color: 'success',
        when: canDecide,
        page: 'customer_view',
        pageParams: ({ id, cust_code }) => ({
          params: { id },
          query: { cust_code, mode: 'view', approved_status: 'ToApprove' },
        }),
      },
    ],
  })

/**
 * Rejected customers can be viewed and, with the right, edited, but no lift can be added to them.
 */
export const rejectedCustomers = (scope: () => Promise<Scope>): ScopedList<Customer> =>
  unapproved('Rejected customers', 'rejected', scope, { columns, buttons: [view, edit()] })
