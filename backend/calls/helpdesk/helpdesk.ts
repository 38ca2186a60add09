/*
 * Declares help desk routes for services, users, slabs, discussions and reminders as settings for
 * the shared `bulk`, `check` and `list` mechanisms. Filtering and the choice of answered fields
 * are left to those mechanisms; the one piece of logic here is the `only` test on users.
 */
import type { Calls } from '../../engine/call'
import { bulk } from '../../mechanisms/bulk'
import { check } from '../../mechanisms/check'
import { list } from '../../mechanisms/list'

export const helpdeskCalls: Calls = {
  'POST service_upload': bulk('service'),
  'GET validate_service/:name/:entity_id': check('service'),
  'GET validate_service/:name/:id/:entity_id': check('service'),
  'GET validate_service_category/:name/:entity_id': check('service_category'),
  'GET validate_service_category/:name/:id/:entity_id': check('service_category'),

  'GET users_gets/subdepartment': list('users', {
    by: 'active subdept_id=subdepartment_id entity_id',
    // Ignores the row and looks at the request alone: without a `subdept_id` no user passes, so
    // the answer is empty instead of covering all subdepartments.
    only: (_, { query }) => query.list('subdept_id').length > 0,
    answers: 'name',
  }),
  'GET tbl_kpi_addition/filter_by_department': list('tbl_kpi_additions', {
    where: { active: true },
    by: 'department_id=dept_list subdepartment_id=sub_dept_list entity_id',
    answers: 'kpi_name_with_code',
  }),
  'GET getSlab/bytickets': list('slab', {
    where: { active: true },
    by: 'ticket_id=ticket_ids',
    answers: 'from to percentage',
  }),

  'GET discussion/by_ticket_no': list('ticket_discussion', {
    by: 'ticket_no entity_id',
    answers: 'raised_to',
  }),
  'GET esclationtriggerTicket/:user_id/:ticket_id': list('esclationtrigger', {
    where: { active: true },
    answers: '',
  }),
}
