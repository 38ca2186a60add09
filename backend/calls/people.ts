/*
 * Serves the lists and checks behind the employee and user dialogs, and lookups of clients by
 * sub-domain. Most calls are configurations of the shared list builder: where and only choose the
 * rows, keys translates the client's filter names into columns, and names adds or renames columns
 * in the answer. The client calls all go through clientsOf, which holds a tenant's user to that
 * tenant, and activeRows then resolves the ids stored with the client.
 */
import type { Call, Calls } from '../engine/call'
import { toDay } from '../engine/dates'
import { Refusal } from '../engine/refusal'
import type { Row } from '../engine/store'
import { folded, toIds } from '../engine/values'
import { change } from '../mechanisms/change'
import { check } from '../mechanisms/check'
import { list } from '../mechanisms/list'
import { highest } from '../mechanisms/numbers'
import { tenantOf } from '../session/sessions'

/** An employee without one of the two has not been placed yet. */
const isPlaced = ({ department_id, designation_id }: Row) => Boolean(department_id && designation_id)

/** Employee columns under the names that some dialogs take them by. */
const asShown = {
  EmpNo: 'empno',
  Email: 'email',
  // Employee E7 with the name Asha and last name Rao becomes "E7 - Asha Rao". Filtering out a
  // missing last name avoids a trailing space.
  Name: (row: Row) => [`${row.empno} - ${row.name}`, row.last_name].filter(Boolean).join(' '),
}

/** What the list of employees shows and hands on; ten thousand whole records would take a second. */
const LISTED =
  `id empno name last_name email effectivefrom designation designation_name department department_name
  subdepartment subdepartment_name branch branch_name appraiser1 appraiser1_name appraiser2_name reviewer
  reviewer_name reporting_to higher_position is_user tbd_position tbd_id refno parentEmployee profile_pic
  secondary_branch secondary_route`.split(/\s+/)

/** What the columns of that list say. */
const READ = `emp_full_upload_name email designation_name department_name subdepartment_name appraiser1_name
  appraiser2_name reviewer_name`.split(/\s+/)

/**
 * Filter names of the client and the columns they mean. The filter called name carries an
 * employee's id, not text; searching by text goes through READ.
 */
const employeeKeys = {
  name: 'id',
  appraiser_1: 'appraiser1',
  reviewer_key: 'reviewer',
}

export const peopleCalls: Calls = {
  'GET get_employee_list_nmt_dept_desig': list('employee', {
    where: { active: true },
    only: isPlaced,
    keys: employeeKeys,
    names: asShown,
    total: LISTED,
    search: READ,
  }),
  'GET get_employee_list_empty_dept_desig': list('employee', {
    where: { active: true },
    // The exact opposite of the list above: an employee who lacks either the department or the
    // designation is included.
    only: (row) => !isPlaced(row),
  }),
  'GET get_reporting_employee': list('employee', {
    where: { active: true },
    // Picks people at the top of a line. Number turns null into 0 and other text into NaN, so
    // either counts as having no manager. Someone with reporting_to 12 is listed only if
    // upload_flag is set, and nobody with a higher_position is.
    only: ({ upload_flag, reporting_to, higher_position }) =>
      !higher_position && (Boolean(upload_flag) || !Number(reporting_to)),
  }),
  'GET employee_multi_filter_reporting': list('employee', { where: { active: true }, keys: employeeKeys }),
  'GET get_employees_dataset': list('employee'),
  'GET list_employee_details': list('employee', { where: { active: true } }),
  'GET get_max_empno': highest('employee', 'id'),
  'GET subdepartment/:department_id/getbydepartment': list('subdepartment', { where: { active: true } }),
  'GET getsubchnlbychannels': list('sub_channels', {
    where: { active: true },
    keys: { ch_id: 'channel_id' },
  }),
  'GET employee_branch': list('branch', { where: { active: true } }),

  'GET validate_empno/:empno/:entity_id': check('employee'),
  'GET validate_mail/:email': check('employee'),
  'GET validate_mail_user/:email/:entity_id': check('users'),

  'GET getUser_by_pagination': list('users', {
    where: { active: true },
    keys: { name: 'id', des: 'designation_id', dep: 'department_id', branch: 'branch_id', role: 'roles' },
  }),
  'GET get_puductform_users_id': list('user_products'),
  'GET update_puductform_users_id': change('user_products', {
    by: ['users_id'],
    where: { active: true },
    // This call writes although it is a GET: it ends the active product rows of the given
    // users_id. The values come from a function because the end date is the day of the call.
    set: ({ now }) => ({ active: false, effective_to: toDay(now) }),
  }),

  'GET get_scenarios/:code': list('scenarios', { where: { active: true } }),
  'GET esclation_get_all_scenarios/:scenarios_id': list('esclation', { where: { active: true } }),
  'GET entities_getclients': list('entities', {
    // Companies bear the name of their tenant's store, not the prefix of its address.
    names: {
      // A company whose client has the sub-domain acme is shown as cmp_acme.
      sub_domain: ({ client_id }, records) => `cmp_${String(records.get('clients', client_id)?.sub_domain)}`,
    },
  }),
  'GET clients_by_prefix/:domain': (call) => ({ data: clientsOf(call, call.path.domain) }),
  'GET getpuductformclient': (call) => ({
    data: clientsOf(call, call.query.one('sub_domain')).flatMap(({ product_ids }) =>
      activeRows(call, 'product', product_ids),
    ),
  }),
  'GET industry_all/:domain/domain': (call) => ({
    data: clientsOf(call, call.path.domain).flatMap(({ industry }) => activeRows(call, 'industry', industry)),
  }),
}

/** The client of a sub-domain; a tenant sees only itself. */
function clientsOf({ records, user }: Call, domain: unknown): Row[] {
  // The domain is brought into one form first, which then serves both for the comparison with the
  // user's tenant and for the search among the clients.
  const tenant = tenantOf(domain)
  // Users who belong to no client may ask about any tenant. The refusal comes before the clients
  // are read.
  if (user.client && tenant !== user.tenant) throw new Refusal(403, 'This is another client')
  // An unknown sub-domain gives an empty list, so the calls above answer with empty data instead
  // of failing.
  return records.all('clients').filter(({ sub_domain }) => folded(sub_domain) === tenant)
}

/**
 * Resolves stored ids in their given order and leaves out those whose row is gone or inactive. A
 * row without a value in active is kept.
 */
const activeRows = ({ records }: Call, table: string, ids: unknown): Row[] =>
  toIds(ids).flatMap((id) => {
    const row = records.get(table, id)
    return row && row.active !== false ? [row] : []
  })
