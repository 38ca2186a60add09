/*
 * Answers the calls around targets and appraisals: filters for employees and places,
 * conversations, customer targets, and the steps that close old records. Closing is done by
 * handlers built with `change`, which share `off` and differ in their table and filters. The
 * creation of the months reads the last active year type, so one must be stored and active before
 * that call has an effect.
 */
import type { Calls } from '../../engine/call'
import { visibility, visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toId, toIds } from '../../engine/values'
import { change } from '../../mechanisms/change'
import { check } from '../../mechanisms/check'
import { list } from '../../mechanisms/list'
import { findTable } from '../../tables'

/**
 * Spread into the calls that close records. It matches active rows only, so rows that are already
 * closed are not touched again.
 */
const off = { where: { active: true }, set: { active: false } }

/** Filters by where an employee works. */
const PLACE = 'designation_id department_id subdepartment_id branch_id entity_id'

const staff = list('employee', { where: { active: true }, by: PLACE, answers: 'emp_full_name' })

/**
 * Several of the GET calls here change data, namely those built with `change` and the creation of
 * the months, so they cannot be repeated or cached like plain reads.
 */
export const performanceCalls: Calls = {
  'GET validate_kpi_addition_name/:name': check('tbl_kpi_additions'),
  'GET employees/basic_filter': staff,
  'GET employees/filter_by_department': staff,
  'GET employee_gets_department': list('employee', { by: 'active entity_id dept_id=department_id' }),
  // Returns both sides of a conversation, but only to the two people in it.
  'GET employee_discussion_raisedBy_raisedTo': (call) => {
    const { query } = call
    // Both parameters go into one list, so the direction does not matter: raised_to=5 and
    // raised_by=8 find what 5 wrote to 8 and what 8 wrote to 5.
    const two = toIds([...query.list('raised_to'), ...query.list('raised_by')])
    const between = visibleRows(call, findTable('employee_discussion')).filter(
      (row) =>
        row.active &&
        same(row.entity_id, query.one('entity_id')) &&
        two.includes(Number(row.raised_to)) &&
        two.includes(Number(row.raised_by)),
    )
    return { data: between }
  },
  'GET get_subdepartment_getbydepartment': list('subdepartment', {
    where: { active: true },
    by: 'department_id',
  }),
  'GET subdepartment_getbydepartmentforsettarget': list('subdepartment', {
    where: { active: true },
    by: 'id=department_id',
  }),
  'GET multi_employee_kpi_filter': list('employee_kpis', {
    by: 'department_id subdepartment_id employee_id kpi_id checked active entity_id',
  }),
  // Includes customers without a target for the year, so that an employee can be chosen for them.
  'GET customer_target': (call) => {
    const { query, records } = call
    const entity_id = query.one('entity_id')
    // Read once for all customers and then divided among them below.
    const stored = records
      .where('customer_target', { year: query.one('year'), entity_id, active: true })
      .filter(visibility(call, findTable('customer_target')))
    // Without a target, the customer still gets a row, with null as its id and "New Employee" as
    // the name. That name is also used if the target's employee is not found.
    const row = (customer: Row, target?: Row) => ({
      id: target?.id ?? null,
      customer_id: customer.id,
      customer_name: customer.name,
      employee_id: target?.employee_id ?? null,
      employee_name: records.get('employee', target?.employee_id)?.name ?? 'New Employee',
      Month: target?.month ?? null,
      target: target?.target ?? null,
      Salesman: [],
    })
    return {
      data: records.where('customer', { active: true, entity_id }).flatMap((customer) => {
        // A customer with three targets for the year gets three rows, and one without any gets a
        // single empty row.
        const own = stored.filter(({ customer_id }) => customer_id === customer.id)
        return own.length ? own.map((target) => row(customer, target)) : [row(customer)]
      }),
    }
  },
  'GET updatefalse_monthly_target': change('monthly_target', { by: 'set_target_id', ...off }),
  'POST updatefalse_monthly_target_multiple': change('monthly_target', { by: 'set_target_id', ...off }),
  'GET updatefalse_dynamic_rating': change('dynamic_rating', { by: 'set_target_id', ...off }),
  'GET monthly_actual_inactive': change('monthly_actual', { by: 'emp_id kpi_id active_year=year', ...off }),

  'GET update_all_yeartype': change('yeartype', { by: 'entity_id', ...off }),
  // Rebuilds the months from the year type. Until then, a new appraisal year has no effect.
  'GET usp_appraisal_mstr_creation': ({ query, records }) => {
    // Converted because it is not only compared but also stored in the new row.
    const entity_id = toId(query.one('entity_id'))
    // If several year types are active, the last one counts. Without one, or without its months,
    // nothing is inserted and the answer is the same empty list.
    const begin_month = records.where('yeartype', { entity_id, active: true }).at(-1)?.months
    if (begin_month) records.insert('month_master', { entity_id, begin_month })
    return { data: [] }
  },
  'GET all_launched_closed_app_update': change('appraisal', {
    by: 'period=appr_period app_type entity_id',
    ...off,
  }),

  // Nothing to do: the change to the target itself closes it.
  'GET update_set_target_with_year': () => ({ data: [] }),
}
