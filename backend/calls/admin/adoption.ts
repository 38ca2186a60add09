/*
 * Lists the common role templates, copies them to a tenant's designation and assigns KPIs to
 * employees. Templates are grouped by designation and department. A copy keeps its template's id
 * and version, and these links later show where a group was adopted and which roles need no second
 * copy. The calls that copy and assign are GETs that write, so they check the right to add before
 * they insert anything.
 */
import type { Call, Calls, Handler } from '../../engine/call'
import { chosen } from '../../engine/filters'
import { Refusal } from '../../engine/refusal'
import { checkRight, visibleRow } from '../../engine/scope'
import { COMMON } from '../../engine/store'
import type { Row } from '../../engine/table'
import { same, toId, toIds } from '../../engine/values'
import { findTable } from '../../tables'

const isActive = ({ active }: Row) => active !== false

/** Returns a key for a designation and department, whose templates are adopted together. */
const placeOf = ({ designation_id, department_id }: Row) =>
  `${String(designation_id)} ${String(department_id)}`
/**
 * A missing, zero or unreadable version counts as 1.
 */
const versionOf = ({ version }: Row) => Number(version) || 1
const idsIn = (rows: readonly Row[], field: string) => [...new Set(rows.flatMap((row) => toIds(row[field])))]

const roleTemplates: Handler = (call) => {
  const { query, records, user } = call
  // Marks these parameters as known, so that the backend does not log them as ones the call does
  // not take.
  query.passOver('domain', 'active')
  const [industry, process] = ['industry', 'process'].map((key) => toIds(chosen(key, query.list(key))))
  // Without a filter every row agrees. Otherwise one shared id is enough: a template for 3 and 5
  // agrees with a filter for 2 and 3.
  const agrees = (ids: unknown, asked: number[] = []) =>
    asked.length === 0 || toIds(ids).some((id) => asked.includes(id))
  const rows = records
    .where('admin_role_assignments', { active: true })
    .filter((row) => agrees(row.industry_ids, industry) && agrees(row.process_ids, process))
  const data = groupsOf(rows).flatMap((group) => {
    const template = {
      designation_id: group[0]!.designation_id ?? null,
      department_id: group[0]!.department_id ?? null,
      industry_ids: idsIn(group, 'industry_ids'),
      process_ids: idsIn(group, 'process_ids'),
    }
    const adoptions = user.tenant === COMMON ? [] : adoptionsOf(call, group)
    // A group adopted in two places gives two rows with the same template fields. One that is not
    // adopted gives a single row without the tenant's fields.
    return adoptions.length ? adoptions.map((adoption) => ({ ...template, ...adoption })) : [template]
  })
  // The ids are just positions in this list, starting at 1. They change with the filters and do
  // not identify a stored template.
  return { data: data.map((row, index) => ({ id: index + 1, ...row })) }
}

/**
 * Groups keep the order in which their places first appear. None is empty, which is why callers
 * may read the first row without a check.
 */
const groupsOf = (rows: readonly Row[]) =>
  [...new Set(rows.map(placeOf))].map((place) => rows.filter((row) => placeOf(row) === place))

/** Returns where the tenant has adopted these templates, by designation and department, and which version. */
function adoptionsOf({ records, query }: Call, group: readonly Row[]) {
  query.passOver('entity_id')
  const known = new Set(group.map(({ id }) => id))
  // Finds copies by the template they came from, as the tenant's own designation and department
  // have other ids than the template's.
  const roles = records
    .where('role_assignments', { active: true })
    .filter((row) => known.has(Number(row.template_id)))
  // Copies in one place may differ in version, and the highest counts: 1, 1 and 2 give 2.
  // `roles_tenant_max_id` is the highest template id among them, not the id of a copy.
  return groupsOf(roles).map((copies) => ({
    tenant_designation_id: copies[0]!.designation_id ?? null,
    tenant_department_id: copies[0]!.department_id ?? null,
    adopt_version: Math.max(...copies.map((row) => Number(row.adopt_version) || 1)),
    roles_tenant_max_id: Math.max(...copies.map((row) => Number(row.template_id))),
  }))
}

/** Copies the chosen role templates to a designation of the tenant, except those it already has. */
function copyRoles(call: Call, chosenRows: (row: Row) => boolean) {
  const { query, records } = call
  query.passOver('logged_user_id')
  const id = (key: string) => toId(query.one(key)) ?? null
  // `place` says where the templates come from and `own` where the copies go.
  const place = { designation_id: id('admin_designation_id'), department_id: id('admin_department_id') }
  const own = {
    designation_id: id('tenant_designation_id'),
    department_id: id('tenant_department_id'),
    entity_id: id('entity_id'),
  }
  // The target is passed along so that the right is checked for the row to be added, with its
  // entity.
  checkRight(call, findTable('role_assignments'), 'add_screen', own as unknown as Row)
  if (!own.designation_id) throw new Refusal(422, 'Choose a designation.')
  // Only active copies count, so a role that was inactivated here can be adopted again.
  const there = records.where('role_assignments', { ...own, active: true })
  const rows = records
    .where('admin_role_assignments', { active: true })
    .filter((row) => placeOf(row) === placeOf(place as unknown as Row) && chosenRows(row))
  for (const row of rows) {
    if (there.some(({ template_id }) => same(template_id, row.id))) continue
    // The template's function is a common record, so the tenant's function is found by its name.
    // If there is none, the role is still added, with no function.
    const name = records.get('admin_masters', row.function_id)?.name
    const functions = name ? records.where('functions', { name, active: true }) : []
    records.insert('role_assignments', {
      ...own,
      function_id: functions[0]?.id ?? null,
      role_name: row.role_name,
      template_id: row.id,
      adopt_version: versionOf(row),
    })
  }
  return { data: null }
}

/** Calls to adopt role templates, and to assign an adopted KPI to employees. */
export const adoptionCalls: Calls = {
  'GET admin_masters_role_assignments_adopt': roleTemplates,
  'GET admin_role_assignments_to_tenant_roles_initial': (call) => copyRoles(call, () => true),
  'GET admin_role_to_tenant_roles_verByver': (call) => {
    call.query.passOver('roles_tenant_max_id')
    const asked = toId(call.query.one('adopt_version')) ?? 1
    const place = ['designation', 'department'].map((key) => toId(call.query.one(`admin_${key}_id`)) ?? null)
    // Skips versions whose roles have all been inactivated.
    const versions = call.records
      .where('admin_role_assignments', { designation_id: place[0], department_id: place[1], active: true })
      .map(versionOf)
    // Takes the lowest version that is not below the one asked for. With versions 1 and 3, asking
    // for 2 gives 3. If there is none, the minimum of nothing is Infinity, which no template has,
    // so nothing is copied.
    const version = Math.min(...versions.filter((one) => one >= asked))
    return copyRoles(call, (row) => versionOf(row) === version)
  },

  // Assigns a KPI to the active employees of these departments and designations who do not have it yet.
  'GET get_employee_list_dept_desig': (call) => {
    const { query, records } = call
    const kpi = visibleRow(call, findTable('tbl_kpi_additions'), query.one('kpi_id'))
    checkRight(call, findTable('tbl_kpi_additions'), 'add_screen')
    // Both lists must contain the employee's ids, so leaving either one out selects nobody.
    const [departments, designations] = ['department_id', 'designation_id'].map((key) =>
      toIds(query.list(key)),
    )
    const entity_id = toId(query.one('entity_id')) ?? null
    const people = records
      .where('employee', { entity_id })
      .filter(isActive)
      .filter(
        (one) =>
          departments!.includes(Number(one.department_id)) &&
          designations!.includes(Number(one.designation_id)),
      )
    for (const { id, department_id, subdepartment_id } of people) {
      // An inactive assignment does not count, so the employee gets a new one. Repeating the call
      // adds nothing for those who already have the KPI.
      if (records.where('employee_kpis', { employee_id: id, kpi_id: kpi.id }).some(isActive)) continue
      records.insert('employee_kpis', {
        employee_id: id,
        department_id,
        subdepartment_id,
        kpi_id: kpi.id,
        entity_id,
        checked: true,
        effective_from: query.one('effective_from'),
      })
    }
    return { data: null }
  },
}
