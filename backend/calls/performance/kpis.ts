/*
 * Answers the calls that keep a library of KPIs, assign them to employees and weigh them. Most
 * reads are declared with `list`, while reads of assignments go through `assignments`, and `shown`
 * joins their rows with the employee and the KPI. Weightages that count now come from `current`,
 * which leaves out inactive and replaced rows, and `total` adds them up for an employee. The
 * update of a weightage maintains the `replaced` flag that `current` and two of the lists rely on,
 * so its rule and these reads have to change together.
 */
import type { Call, Calls } from '../../engine/call'
import { fullName } from '../../engine/people'
import type { Records } from '../../engine/records'
import { visibility, visibleRow, visibleRows } from '../../engine/scope'
import type { Row, Rows } from '../../engine/table'
import { same, toIds } from '../../engine/values'
import { bulk } from '../../mechanisms/bulk'
import { list } from '../../mechanisms/list'
import { plainCall } from '../../mechanisms/plain'
import { addRow, changeRow, readFields, sentRows } from '../../mechanisms/write'
import { findTable } from '../../tables'

const library = findTable('tbl_kpi_additions')
const weightages = findTable('set_weightages')

const PLACE = 'department_id subdepartment_id entity_id'
/**
 * This and `PERSON` are passed to `shown`, which splits them at single spaces, so names must be
 * separated by exactly one.
 */
const KPI = 'kpi_id kpi_name kpi_name_with_code'
const PERSON = 'employee_id emp_no emp_full_name'

/** The library of KPIs, their assignment to employees, and their weightages. */
export const kpiCalls: Calls = {
  'POST tbl_kpi_additions': (call) => ({ data: addKpi(call, call.body) }),
  'POST tbl_kpi_additions_upload': (call) => ({
    data: sentRows(library, call.body).map((record) => addKpi(call, record)),
  }),
  'GET tbl_kpi_additions_filters': list('tbl_kpi_additions', {
    answers: '* kpi_type_name uom_name dept_name sub_dept_name desig__name',
  }),
  'GET subdept_getbydept_with_multiple': list('subdepartment', { by: 'active dept_id=department_id' }),
  // Returns the skills of the employee's designation, for the employee's department or for all.
  'GET employee_skills_logged_emp_id': list('skills', {
    where: { active: true },
    by: 'type_of_process entity_id',
    answers: 'skills_group skills_name',
    // Needed in addition to `by`, because the skill is compared with the employee's stored record
    // and not with a value sent in the request.
    only: ({ designation_id, department_id }, { records, query }) => {
      const employee = records.get('employee', query.one('logged_emp_id'))
      return (
        same(employee?.designation_id, designation_id) &&
        (!department_id || same(employee?.department_id, department_id))
      )
    },
  }),
  'GET tbl_kpi_addition_filter_by_department_multi': list('tbl_kpi_additions', {
    where: { active: true },
    by: 'department_id=dept_list subdepartment_id=sub_dept_list entity_id',
    answers: 'kpi_name_with_code',
  }),

  // Evaluations are only included for users who can see them anyway.
  'GET employees/filter_by_department_settarget': (call) => {
    const { data } = readStaff(call) as { data: Row[] }
    // Built once for the request and then applied to the evaluations of each employee.
    const isSeen = visibility(call, findTable('evaluation'))
    return {
      data: data.map((row) => {
        // `skills_id` and `rating` are both read from this array, so equal positions belong
        // together: skills 4 and 7 rated 3 and 5 give [4, 7] and [3, 5]. The notes come from the
        // last evaluation alone.
        const judged = call.records.where('evaluation', { emp_id: row.id, active: true }).filter(isSeen)
        return {
          ...row,
          skills_id: judged.map(({ skills_id }) => skills_id),
          rating: judged.map(({ rating }) => rating),
          notes: judged.at(-1)?.notes ?? null,
        }
      }),
    }
  },
  'GET evaluation_skills_id_employee_id': list('evaluation', {
    where: { active: true },
    by: 'skills_id employee_id=emp_id entity_id',
  }),

  'GET employee_kpi_filter_by_sub_department_flag': assignedBy,
  'GET employee_kpi/filter_by_flag': assignedBy,
  'GET employee_kpi/multi_filter': (call) => ({
    data: assignments(call).map((row) => shown(call.records, row, KPI)),
  }),
  'GET employee_kpi/employee_weightage': (call) => ({
    data: held(call).map((row) => ({
      ...shown(call.records, row, PERSON),
      total_weightage: total(call.records, row.employee_id) || null,
    })),
  }),
  'GET employee_kpi_to_set_weightage': (call) => ({
    data: held(call)
      .filter(({ employee_id }) => same(employee_id, call.query.one('employee_id')))
      .map((row) => ({
        ...shown(call.records, row, 'kpi_name_with_code emp_full_name'),
        kpi_description: call.records.get('tbl_kpi_additions', row.kpi_id)?.description ?? null,
        kpi_weigthage:
          current(call.records, { employee_id: row.employee_id, kpi_id: row.kpi_id })[0]?.weightage ?? null,
      })),
  }),
  'GET get_max_effective_from_employee_kpi': (call) => {
    const { query } = call
    const people = toIds(query.list('empId'))
    const kpis = toIds(query.list('kpiId'))
    // The two lists are paired by position: employees 5 and 6 with KPIs 1 and 2 ask for 5 with 1
    // and 6 with 2, but not for 5 with 2.
    const days = visibleRows(call, findTable('employee_kpis'))
      .filter(
        (row) =>
          row.checked && people.some((id, index) => row.employee_id === id && row.kpi_id === kpis[index]),
      )
      .flatMap(({ effective_from }) => (effective_from ? [String(effective_from)] : []))
    query.passOver('entity_id')
    // Sorting as text finds the latest day as long as dates are written year first. The answer is
    // a list with that one day, or an empty list if no assignment has a start date.
    return { data: days.sort().slice(-1) }
  },
  'GET checkIfTargetOrweightagesSetOrNot': ({ query, records }) => {
    query.passOver('entity_id')
    const kpis = toIds(query.list('kpi_id'))
    // Pairs are matched by position here too. A single pair with a current weightage, or with an
    // active target that has no end date, makes the answer true for the whole request.
    const employee_weight = toIds(query.list('emp_id')).some(
      (emp_id, index) =>
        current(records, { employee_id: emp_id, kpi_id: kpis[index] }).length > 0 ||
        records
          .where('set_target', { emp_id, kpi_id: kpis[index], active: true })
          .some((row) => !row.effective_to),
    )
    return { employee_weight, data: { employee_weight } }
  },

  'GET set_weightage/multi_filter': list('set_weightages', {
    by: `${PLACE} employee_id kpi_id active`,
    // A replaced weightage is hidden only while it is active. Once inactive, it can be listed as
    // history.
    only: (row) => !row.active || !row.replaced,
    answers: `* kpi_name_with_code kpi_measures emp_full_name employee_no`,
  }),
  'GET set_weightage/employee_weightage': list('set_weightages', {
    where: { active: true },
    by: 'department_id subdepartment_id kpi_id',
    only: (row) => !row.replaced,
    answers:
      'kpi_id employee_id emp_no emp_full_name kpi_name_with_code effective_from weightage total_weightage',
    names: {
      emp_no: 'employee_id.empno',
      // Adds up all KPIs of the employee, even if the request filters by one: with weightages of
      // 40 and 60, the row of the first shows 40 and a total of 100.
      total_weightage: ({ employee_id }, records) => total(records, employee_id),
    },
  }),
  // A weightage that gets an end date but stays active has been replaced by a newer one.
  'PUT set_weightages/:id': (call) => {
    const row = visibleRow(call, weightages, call.path.id)
    const fields = readFields(weightages, call.body, row)
    const changed = changeRow(call, weightages, row.id, call.body)
    // A sent `active` decides first, so { active: false, effective_to: '2026-01-31' } ends a
    // weightage without marking it as replaced. An end date alone marks it, and if neither is sent
    // the former flag stays.
    const replaced = 'active' in fields ? false : fields.effective_to ? true : row.replaced
    // Stored after `changeRow`, so that the derived flag has the last word.
    call.records.update('set_weightages', row.id, { replaced })
    return { data: { ...changed, sub_department_id: changed.subdepartment_id ?? null } }
  },
  'POST employee_kpis_bulk': bulk('employee_kpis'),
  'PUT employee_kpis/:id': (call) => {
    const { data } = plainCall(call, findTable('employee_kpis'), call.path.id) as { data: Row }
    return { data: { ...data, sub_department_id: data.subdepartment_id ?? null } }
  },
}

/** Adds a KPI with a new code, and with a default formula if it has none. */
function addKpi(call: Call, body: unknown) {
  const { id, age_variance_formula } = addRow(call, library, body)
  // The new row is already stored when `nextCode` runs, and counts as 0 if it has no code yet. An
  // upload adds its rows one by one, so each gets a code above the previous one.
  call.records.update('tbl_kpi_additions', id, {
    kpi_code: nextCode(call.records),
    age_variance_formula: age_variance_formula || 'Target-Actual',
  })
  return { id }
}

/**
 * This constant can stand below `kpiCalls` because it is only read when a request runs.
 * `assignedBy` is read while `kpiCalls` is being built, so it has to stay a function declaration.
 */
const readStaff = list('employee', {
  where: { active: true },
  by: PLACE,
  answers: 'emp_full_name department subdepartment',
})

/**
 * Takes the highest number at the end of a code and adds one, so gaps are not filled: KPI-7,
 * KPI-12 and a code without final digits give 7, 12 and 0, and the result is KPI-13.
 */
function nextCode(records: Records): string {
  const numbers = records
    .all('tbl_kpi_additions')
    .map(({ kpi_code }) => Number(/\d+$/.exec(String(kpi_code))?.[0] ?? 0))
  // The 0 makes an empty library start at KPI-1, since `Math.max` without arguments is -Infinity.
  return `KPI-${Math.max(0, ...numbers) + 1}`
}

/**
 * `branch_id` is compared with the branch of the assigned employee, reached through `employee_id`.
 */
const readAssignments = list('employee_kpis', {
  where: { active: true },
  by: `branch_id=employee_id.branch_id ${PLACE} employee_id kpi_id checked`,
  answers: 'department_id subdepartment_id employee_id kpi_id checked',
})
/**
 * Ended assignments are included unless the request filters by `checked`.
 */
const assignments = (call: Call) => (readAssignments(call) as { data: Row[] }).data
/** Returns the assignments that have not ended, for requests that cannot ask for others. */
const held = (call: Call) => assignments(call).filter(({ checked }) => checked)

/** Lists the employee or the KPI of each assignment. */
function assignedBy(call: Call) {
  // Any other flag, or none, lists KPIs. Rows are not merged, so an employee with three
  // assignments appears three times.
  const people = call.query.one('flag') === 'employee'
  // Most screens were only promised the name with the code.
  const kpi = call.withProposals ? KPI : 'kpi_id kpi_name_with_code'
  return { data: assignments(call).map((row) => shown(call.records, row, people ? PERSON : kpi)) }
}

/** Returns fields of an assignment, including those joined from its employee and KPI. */
function shown(records: Records, row: Row, members: string): Record<string, unknown> {
  const employee = records.get('employee', row.employee_id)
  const kpi = records.get('tbl_kpi_additions', row.kpi_id)
  // The joined fields come after the row's own and win if names are equal. Code KPI-13 and name
  // Waste become "KPI-13 - Waste", and without a code just "Waste".
  const known: Record<string, unknown> = {
    ...row,
    emp_no: employee?.empno ?? null,
    emp_full_name: fullName(employee),
    kpi_name: kpi?.kpi_name ?? null,
    kpi_name_with_code: [kpi?.kpi_code, kpi?.kpi_name].filter(Boolean).join(' - '),
    department_name: records.get('department', row.department_id)?.name ?? null,
    subdepartment_name: records.get('subdepartment', row.subdepartment_id)?.name ?? null,
  }
  // A name that is neither in the row nor added above yields undefined, so a new name in the lists
  // of members needs a source there.
  return Object.fromEntries(members.split(' ').map((name) => [name, known[name]]))
}

/** Returns the weightages that apply now. */
const current = (records: Rows, pair: Record<string, unknown>) =>
  records
    .holding('set_weightages', 'employee_id', pair.employee_id)
    .filter((row) => row.active && !row.replaced && (!pair.kpi_id || same(row.kpi_id, pair.kpi_id)))

/**
 * Passes no `kpi_id`, so `current` returns the weightages of all KPIs. A missing weightage counts
 * as 0: 40, null and 60 give 100.
 */
const total = (records: Rows, employee_id: unknown) =>
  current(records, { employee_id }).reduce((sum, { weightage }) => sum + Number(weightage ?? 0), 0)
