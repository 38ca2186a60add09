/*
 * Declares the tables for services, tickets and meetings. A service belongs to a category, and a
 * ticket refers to both. Allocations and history rows hang on a ticket by `ticket_id`, but
 * discussion messages know it only by `ticket_no`, which is matched with the ticket's `tkt_id`.
 * Meetings refer to `minutes_tenant` for their name, description and frequency, and hold their own
 * discussion rows.
 */
import { table } from '../engine/schema'
import { toIds } from '../engine/values'

/**
 * Shared by `tickets` and `ticket_history`, so that a history row can hold the same fields as the
 * ticket. A field added here appears in both tables. Don't add `ticket_id`, `history_status` or
 * `created_by`, which the history declares in front of this text.
 */
const TICKET = `
  tkt_id department_id>department subdepartment_id>subdepartment service_category_id>service_category
  service_id>service service_dept[]>department person_incharge[]>users description file_details[]
  is_auto sla raised_by>users raised_date excepted_response_date excepted_close_date ticket_status
  assigned_to[]>users assigned_dept[]>department assigned_by>users assigned_date hold_comments
  hold_by>users hold_date reopen_comments reopened_by>users reopen_date comments closed_by>users
  closed_date closed_attach[] cust_status cust_rating cust_comments forward_to forward_flag
  parent_ticket_id>tickets
`

/**
 * In `service_category`, `department` gives the id and `department_name` goes through the same
 * reference without naming a field. For `ticket_discussion`, the `held` fields leave out
 * `raised_to` and `read_by`.
 */
export const helpdesk = {
  service_category: table(
    'name description department_id>department tbl_kpi_additions_id[]>tbl_kpi_additions',
    {
      screen: 'SCN_SERVICE_CATEGORY',
      names: { department: 'department_id.id', department_name: 'department_id' },
      record: 'name description department tbl_kpi_additions_id active',
    },
  ),
  service: table(
    `
    name service_category_id>service_category department_ids[]>department
    subdepartment_ids[]>subdepartment person_incharge[]>users secondary_users[]>users sl_response
    sl_response_timespan sla_response_tme sl_resolution sl_resolution_timespan sla_reslove_tme
    assign_type cat_assgn user_flag adopt_date master_template_id>checklist_template
  `,
    {
      screen: 'SCN_SERVICE',
      names: {
        service_category_name: 'service_category_id',
        department_list: 'department_ids',
        subdepartment_list: 'subdepartment_ids',
        person_incharge_list: 'person_incharge',
      },
    },
  ),
  tickets: table(TICKET, {
    screen: 'SCN_TKT_TICKETS',
    body: 'ticket',
    // This list only fills drop-downs, so it is kept short.
    lists: 'tkt_id service',
    names: {
      raised_by_name: 'raised_by',
      assigned_by_name: 'assigned_by',
      hold_by_name: 'hold_by',
      closed_by_name: 'closed_by',
      service: 'service_id',
      service_category: 'service_category_id',
      department: 'department_id',
      subdepartment: 'subdepartment_id',
      assignedto_list: 'assigned_to',
      reopened_date: 'reopen_date',
    },
  }),
  ticket_allocation: table(
    `
    ticket_no ticket_id>tickets assigned_to>users assigned_status sequence_status sequence_order
    expected_closure_date ticket_expected_close_date task description dependent_on status closed_date
    time_taken_to_close slab_flag with_slab without_slab reassignment
  `,
    { body: 'tickets_allocation', owner: 'ticket_id', names: { assigned_to_name: 'assigned_to' } },
  ),
  ticket_history: table(`ticket_id>tickets history_status created_by>users ${TICKET}`, {
    owner: 'ticket_id',
    names: {
      raised_by_name: 'raised_by',
      closed_by_name: 'closed_by',
      reopened_by_name: 'reopened_by',
      hold_by_name: 'hold_by',
      assignedto_list: 'assigned_to',
      created_at: 'inserted_at',
    },
    by: 'active ticket_id entity_id',
  }),
  ticket_discussion: table(
    'ticket_no description raised_by>users raised_to[]>users raised_date read_by[]>users',
    {
      // `expected_by` holds the users who can read a message that was sent to no one in particular.
      names: {
        // A message with recipients gives an empty list. Otherwise this finds the tickets by
        // number and takes four values from each: who raised it, who is in charge, who it is
        // assigned to, and who is in charge of its service. `flatMap` removes only one level, so
        // lists stay nested: 3, [5, 6], [7] and [5] give [3, [5, 6], [7], [5]]. Readers of the
        // value have to expect nested lists, repeated ids, and undefined where the service isn't
        // found.
        expected_by: ({ ticket_no, raised_to }, records) =>
          toIds(raised_to).length
            ? []
            : records
                .where('tickets', { tkt_id: ticket_no })
                .flatMap((ticket) => [
                  ticket.raised_by,
                  ticket.person_incharge,
                  ticket.assigned_to,
                  records.get('service', ticket.service_id)?.person_incharge,
                ]),
      },
      lists: 'ticket_no description raised_by raised_to raised_date read_by',
      sender: 'raised_by',
      held: { by: 'raised_by', fields: ['description', 'raised_by', 'raised_date', 'ticket_no'] },
    },
  ),
  minutes_tenant: table('law name applicable country description frequency provision notice_days corrum', {
    body: 'minute_tenant',
    title: 'name',
  }),
  meeting: table(
    `
    meeting_id>minutes_tenant date time user_ids[]>users venue mode mode_links minutes_type minutes[]
    action_points[] discussion_points[] attended_by[]>users
  `,
    {
      screen: 'SCN_TKT_MEETINGS',
      body: 'meetings',
      names: {
        name: 'meeting_id',
        description: 'meeting_id.description',
        frequency: 'meeting_id.frequency',
        scheduled_users: 'user_ids',
        attended_users: 'attended_by',
      },
    },
  ),
  meeting_discussion: table(
    'meeting_id>meeting meeting_code name dicussion_flag accept_by>users reject_by>users',
    { owner: 'meeting_id', by: 'active meeting_id entity_id' },
  ),
}
