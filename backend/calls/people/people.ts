/*
 * Answers the read calls about employees, users, branches, products, entities and clients. The
 * bulk of the table declares lists: a table name plus filters and answer fields, which `list`,
 * `highest` and `check` turn into handlers. The calls that start from a sub-domain are written out
 * instead and share `clientsOf`, which refuses foreign clients before it looks anything up, then
 * follow the ids stored on the client to products or industries. One GET call also writes:
 * `update_puductform_users_id` ends a user's active products through `change`.
 */
import type { Call, Calls } from '../../engine/call'
import { toDay } from '../../engine/dates'
import { chosen } from '../../engine/filters'
import { presenter, reader } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import type { Row } from '../../engine/table'
import { folded, same, toIds } from '../../engine/values'
import { change } from '../../mechanisms/change'
import { check } from '../../mechanisms/check'
import { list } from '../../mechanisms/list'
import { highest } from '../../mechanisms/numbers'
import { tenantOf } from '../../session/sessions'
import { findTable } from '../../tables'

/** Whether an employee has both a department and a designation. */
const isPlaced = ({ department_id, designation_id }: Row) => Boolean(department_id && designation_id)

/** The fields that the list of employees needs. Ten thousand complete records would take a second. */
const LISTED = `id empno name last_name email effectivefrom designation designation_name department department_name
  subdepartment subdepartment_name branch branch_name appraiser1 appraiser1_name appraiser2_name reviewer
  reviewer_name reporting_to higher_position is_user tbd_position tbd_id refno parentEmployee profile_pic
  secondary_branch secondary_route`

/** The fields that the search in the list of employees covers. */
const READ = `emp_full_upload_name email designation_name department_name subdepartment_name appraiser1_name
  appraiser2_name reviewer_name`

/** The filters of the list of employees. */
const COLUMNS = `name=id email designation_id department_id appraiser_1=appraiser1 reviewer_key=reviewer
  entity_id`

/** The fields of an employee in the lists that are used to correct reporting lines. */
const REPORTING = `name last_name designation_name department_name branch_name is_user email appraiser1_name
  reviewer_name`

/** Selects employees by a joined name, such as that of their reviewer. */
function named(key: string, member: string) {
  // Works in two stages: the outer function takes the call and prepares the chosen names and the
  // reader, and the function it returns tests a single row with them. Work that is the same for
  // each row belongs in the outer one.
  return ({ records, query }: Call) => {
    const names = chosen(key, query.list(key))
    // The joined name is not compared as a plain field of the row; the reader for this member of
    // the employee table supplies it, which is why it needs the records.
    const read = reader(records, findTable('employee'), member)
    // Without a chosen name each row passes. Otherwise the name must match exactly, including
    // upper and lower case. A missing name turns into the text `null` or `undefined`, so someone
    // without a reviewer drops out as soon as a reviewer is chosen.
    return (row: Row) => names.length === 0 || names.includes(String(read(row)))
  }
}

/**
 * Each key is the HTTP method and the path, whose `:name` parts arrive in `call.path`. In `by`,
 * the left side of `=` is the query key and the right side the field, so `ch_id=channel_id`
 * filters `channel_id` by the parameter `ch_id`.
 */
export const peopleCalls: Calls = {
  'GET get_employee_list_nmt_dept_desig': list('employee', {
    where: { active: true },
    only: isPlaced,
    by: COLUMNS,
    answers: LISTED,
    total: LISTED,
    search: READ,
  }),
  'GET get_employee_list_empty_dept_desig': list('employee', {
    where: { active: true },
    // The exact opposite of the test in the list above, so an active employee passes one of the
    // two and never both. Somebody with a department but no designation belongs here, because both
    // are needed to be placed.
    only: (row) => !isPlaced(row),
    by: 'entity_id',
    answers: LISTED,
  }),
  'GET get_reporting_employee': list('employee', {
    where: { active: true },
    // `Number` is needed because the manager's id may be stored as text: '0' alone would count as
    // present. Null, an empty text and 0 all become 0, and undefined becomes NaN, so each of them
    // means that nobody is above this employee.
    only: ({ reporting_to, higher_position }) => !higher_position && !Number(reporting_to),
    by: 'entity_id',
    answers: REPORTING,
  }),
  'GET employee_multi_filter_reporting': list('employee', {
    where: { active: true },
    by: 'name=id email designation_id department_id entity_id',
    when: [named('appraiser_1', 'appraiser1_name'), named('reviewer_key', 'reviewer_name')],
    answers: REPORTING,
  }),
  'GET get_employees_dataset': list('employee', {
    by: 'id',
    answers: `name branch department subdepartment designation channel sub_channels region category reporting_to
      appraisers reviewer effectivefrom`,
  }),
  'GET list_employee_details': list('employee', { where: { active: true }, by: '', answers: 'name' }),
  'GET get_max_empno': highest('employee', 'id', 'entity'),
  'GET subdepartment/:department_id/getbydepartment': list('subdepartment', {
    where: { active: true },
    by: '',
    answers: 'name',
  }),
  'GET getsubchnlbychannels': list('sub_channels', {
    where: { active: true },
    by: 'ch_id=channel_id',
    answers: 'name',
  }),
  'GET users_gets/department': list('users', {
    by: 'active dept_id=department_id entity_id',
    answers: 'name department_name',
  }),
  'GET employee_branch': list('branch', { where: { active: true }, by: '', answers: 'name' }),

  'GET validate_empno/:empno/:entity_id': check('employee'),
  'GET validate_mail/:email': check('employee'),
  'GET validate_mail_user/:email/:entity_id': check('users'),

  'GET getUser_by_pagination': list('users', {
    where: { active: true },
    by: 'name=id email des=designation_id dep=department_id branch=branch_id role=roles entity_id',
    answers: `name email designation_id designation_name department_id department_name branch_id branch_name
      roles_list parentUser`,
  }),
  'GET get_puductform_users_id': list('user_products', {
    by: 'users_id active',
    answers: 'product_id effective_from',
  }),
  'GET update_puductform_users_id': change('user_products', {
    by: 'users_id',
    where: { active: true },
    // The rows are kept and only closed, with the day of the call as their last one. The day comes
    // from the call's own `now`, so it follows the clock that the backend was given.
    set: ({ now }) => ({ active: false, effective_to: toDay(now) }),
  }),

  'GET entities_getclients': list('entities', {
    by: 'client_id',
    answers: 'name email country financial_year currency timezone active sub_domain',
    // The client expects the tenant's sub-domain with a prefix here.
    names: {
      // The value is read from the client's record by way of `client_id`, not from the entity
      // itself. A client stored with `acme` is answered as `cmp_acme`.
      sub_domain: ({ client_id }, records) => `cmp_${String(records.get('clients', client_id)?.sub_domain)}`,
    },
  }),
  'GET clients_by_prefix/:domain': (call) => ({
    data: clientsOf(call, call.path.domain).map(({ id }) => ({ id })),
  }),
  'GET getpuductformclient': (call) => ({
    data: clientsOf(call, call.query.one('sub_domain'))
      .flatMap(({ product_ids }) => toIds(product_ids).flatMap((id) => call.records.get('product', id) ?? []))
      .filter(({ active }) => active !== false)
      .map(presenter(call.records, findTable('product'))),
  }),
  'GET industry_all/:domain/domain': (call) => ({
    data: clientsOf(call, call.path.domain)
      .flatMap(({ industry }) => toIds(industry).flatMap((id) => call.records.get('industry', id) ?? []))
      .filter(({ active }) => same(active, call.query.one('active') ?? true))
      .map(presenter(call.records, findTable('industry'))),
  }),
}

/** Returns the client with this sub-domain. Users of a tenant can only ask for their own. */
function clientsOf({ records, user }: Call, domain: unknown): Row[] {
  // Both the comparison with the user and the search below use this form of the domain, so they
  // cannot disagree about which tenant is meant.
  const tenant = tenantOf(domain)
  // Only users who belong to a client are held to their own domain; those without one may ask for
  // any client. The check comes before the search, so the refusal is the same whether or not the
  // client exists.
  if (user.client && tenant !== user.domain) throw new Refusal(403, 'You do not have access to this client.')
  // The result is a list, empty if no client matches. The callers map over it and therefore answer
  // with empty `data` instead of an error.
  return records.all('clients').filter(({ sub_domain }) => folded(sub_domain) === tenant)
}
