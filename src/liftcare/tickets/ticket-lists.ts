/*
 * Describes the three ticket tables and turns the chosen one into the definition that the shared
 * list code uses. The column pieces are put together into one record per tab in `kinds`, and
 * `ticketList` takes the record of its tab and adds filters, row buttons and the request for rows.
 * That request waits for the user's roles, because they decide whether the general address is
 * asked or the one limited to the user's own tickets. The period comes in as a function, so a
 * changed period counts at the next request without building the list again.
 */
import { mdiEyeOutline, mdiHistory } from '@mdi/js'
import { readRecentScope } from '@/frame/people/user-scope'
import type { useOwnRoles } from '@/frame/session/own-roles'
import { screen_auth } from '@/frame/session/rights'
import { session } from '@/frame/session/session'
import type { ChoiceKey } from '@/kit/lists/choice-key'
import type { Column } from '@/kit/lists/record-rows'
import { EDIT } from '@/kit/lists/row-buttons'
import { ExplainedError } from '@/kit/requests/save-failure'
import { shownDate, shownMoment, shownTime } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { ticketColours } from '@/people/route-change/ticket-colours'
import { askByAddress, lookup, type ScopedFilter, type ScopedList } from '../lists/scoped-list'
import { nextStep, nextStepStyle } from './ticket'

export interface ListedTicket {
  tkt_id: Id
  request_id: string
  /**
   * The spelling recurs as the `value` of the "Date of Request" column, so the two have to change
   * together.
   */
  date_of_requset: string | null
  status: string
  buildingname: string | null
  location: string | null
}

export interface TicketPeriod {
  from_date: string | null
  to_date: string | null
}

/** What the buttons in a row open. */
interface RowTargets {
  view(ticket: ListedTicket): void
  history(ticket: ListedTicket): void
}

/** The differences between the three lists of tickets. */
interface Kind {
  name: string
  keeps: ChoiceKey
  address: string
  /** The address for users who only see the tickets they work on. */
  own?: string
  columns: readonly Column<object>[]
  /** Whether the tickets come from a maintenance plan. */
  auto_assign: boolean
}

const head = [
  { text: 'S.No', value: 'sno' },
  { text: 'Action', value: 'actions' },
  { text: 'Request Id', value: 'request_id', lead: true },
  { text: 'Date of Request', value: 'date_of_requset', format: shownDate },
]
/**
 * Named one by one because the tabs order them differently: `worked` puts the building before the
 * branch, the scheduled tickets put the branch first.
 */
const [lift, category, route, location] = [
  { text: 'Lift Code', value: 'lift_code' },
  { text: 'Ticket Category', value: 'ticket_category' },
  { text: 'Route No', value: 'route_no' },
  { text: 'Location', value: 'location' },
] as const
const [building, branch] = [
  { text: 'Building Name', value: 'buildingname' },
  { text: 'Branch', value: 'branch' },
] as const
const technician = { text: 'Technician Name', value: 'technicial_level_1' }
const status = { text: 'Status', value: 'status', stays: true, chip: ticketColours }
/**
 * Shared by two tabs. "Other Tickets" puts the time of request between `head` and these columns,
 * which is why the two groups are separate.
 */
const worked = [
  lift,
  category,
  route,
  location,
  building,
  branch,
  technician,
  { text: 'Assigned Date', value: 'assigned_date', format: shownMoment },
  status,
  { text: 'Lift Status', value: 'reason_type' },
  { text: 'Reason', value: 'reason' },
]

/**
 * `satisfies` checks the records but keeps their literal keys, from which `TicketTab` is derived;
 * an annotation as `Record<string, Kind>` would widen that type to any string. The scheduled
 * tickets have no `own` address, so there everybody asks the same one.
 */
const kinds = {
  amc_related_tickets: {
    name: 'Amc Related Tickets',
    keeps: 'amcrelatedticketsHeader',
    address: 'get_tickets_landing_tbl',
    own: 'get_tickets_landing_tbl_lid',
    auto_assign: true,
    columns: [...head, ...worked],
  },
  other_tickets: {
    name: 'Other Tickets',
    keeps: 'OtHeader',
    auto_assign: false,
    address: 'get_tickets_landing_tbl_otdata',
    own: 'get_tickets_landing_tbl_otdata_lid',
    columns: [
      ...head,
      { text: 'Time of Request', value: 'ticket_raised_time', format: shownTime },
      ...worked,
    ],
  },
  scheduled_tickets: {
    name: 'Scheduled Tickets',
    keeps: 'StHeader',
    address: 'get_scheduledtkts_data',
    auto_assign: true,
    columns: [...head, lift, category, route, location, branch, building, technician, status],
  },
} satisfies Record<string, Kind>
export type TicketTab = keyof typeof kinds

/**
 * Built per tab because the choices for the ticket code depend on `auto_assign`: they are limited
 * to tickets of the same origin as those in the table. Each `column` repeats the `value` of a
 * table column.
 */
const filters = (auto_assign: boolean): ScopedFilter[] => [
  {
    column: 'ticket_category',
    label: 'Ticket Category',
    key: 'ticket_category_id',
    offers: lookup('ticket_category_mstr_dataset', 'ticket_category_mstr', 'tcatg'),
  },
  {
    column: 'route_no',
    label: 'Route No',
    key: 'route_id',
    offers: lookup('route_mstr_Dataset', 'route_mstr', 'routeno'),
  },
  {
    column: 'location',
    label: 'Location',
    key: 'location_id',
    offers: lookup('location_mstr_Dataset', 'location_mstr', 'location'),
  },
  {
    column: 'buildingname',
    label: 'Building Name',
    key: 'building_id',
    offers: lookup('building_dataset', 'building', 'buildingname'),
  },
  { column: 'branch', label: 'branch', key: 'branch_id', offers: lookup('branch_dataset', 'branch', 'name') },
  {
    column: 'technicial_level_1',
    label: 'Employee',
    key: 'employee_id',
    single: true,
    offers: lookup('employee_dataset', 'users', 'name'),
  },
  {
    column: 'lift_code',
    label: 'Lift Code',
    key: 'lift_code_id',
    offers: { ...lookup('lift_code_dataset', 'lift', 'lift_code'), where: { status: 'Live' } },
  },
  {
    column: 'request_id',
    label: 'Ticket Code',
    key: 'ticket_code_id',
    offers: {
      ...lookup('ticket_detail_dataset', 'ticket_detail', 'ticket_code'),
      columns: ['id', 'ticket_code', 'status'],
      where: { auto_assign },
    },
  },
]

/**
 * Statuses in which a row has no edit button. They are compared exactly, including upper and lower
 * case.
 */
const CLOSED = ['Closed', 'Awaiting response', 'Cancel']

export function ticketList(
  tab: TicketTab,
  roles: ReturnType<typeof useOwnRoles>,
  period: () => Partial<TicketPeriod>,
  { view, history }: RowTargets,
): ScopedList<ListedTicket> {
  // The annotation as `Kind` makes `own` readable for a tab whose record lacks it; it is then
  // undefined.
  const { name, keeps, address, own, columns, auto_assign }: Kind = kinds[tab]
  return {
    name,
    keeps,
    columns,
    sheet: columns.filter(({ value }) => value !== 'sno' && value !== 'actions'),
    keepsActionsAs: 'action',
    filters: filters(auto_assign),
    scope: readRecentScope,
    async ask(question) {
      // After a failed load the roles are requested again, so repeating the question can succeed.
      // Otherwise this waits for the load already under way.
      await (roles.hasFailed ? roles.readAgain() : roles.whenRead())
      // Checked a second time because the new attempt can fail too. Without roles the choice
      // between the two addresses below would have no basis.
      if (roles.hasFailed) throw new ExplainedError('Your roles could not be loaded.')
      // Read after the wait, so that a period changed in the meantime is the one sent.
      const asked = period()
      return roles.isAdmin || !own
        ? askByAddress(address, asked)<ListedTicket>(question)
        : askByAddress(own, { ...asked, logged_user_id: session.number('USER_ID') })<ListedTicket>(question)
    },
    buttons: [
      {
        name: 'View',
        icon: mdiEyeOutline,
        press: view,
        // The title names the next step: "Open" gives "Assign Technician", while a status without
        // a step, such as "Closed", gives "View Ticket".
        title: ({ status }) => nextStep(status),
        style: ({ status }) => nextStepStyle(status),
      },
      {
        ...EDIT,
        name: 'Edit Ticket',
        press: view,
        right: screen_auth('SCN_FMS_TICKETS', 'edit_screen'),
        // Viewing stays possible in these statuses, since the "View" button has no such condition.
        when: ({ status }) => !CLOSED.includes(status),
      },
      { name: 'Transaction History', icon: mdiHistory, press: history },
    ],
  }
}
