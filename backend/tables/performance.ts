/*
 * Declares the tables that follow an employee's performance from KPI to appraisal. A KPI is
 * defined once, assigned to employees, given a weightage and then a target, whose amounts for each
 * rating are kept in monthly or daily rows that belong to it. Actual figures are stored separately
 * by employee, KPI and period, and the appraisal rows bring target, actual and the ratings of each
 * appraiser together. Most of the logic is declarative; the few functions build display names and
 * work out who is assigned to a development plan.
 */
import { table } from '../engine/schema'
import { toIds } from '../engine/values'

/**
 * `owner` names the field that leads to the row a record belongs to, and `earner` leads to the
 * employee concerned. For the monthly and daily amounts that path is `set_target_id.emp_id`: it
 * goes through the target, although the rows have an `emp_id` of their own, which is declared
 * without `>` and so is a plain value here, not a reference. Month fields run from `apr` to `mar`,
 * so `jan`, `feb` and `mar` come last in a year such as 2025-26. Unusual spellings such as
 * `emplyoeekpi_history` and `sub_debpt_id` are the actual names, and `rules` uses the former as a
 * key.
 */
export const performance = {
  tbl_kpi_additions: table(
    `
    kpi_code kpi_name description measures kpi_type_id>kpi_type uom_id>uom dept_list[]>department
    sub_dept_list[]>subdepartment desig_list[]>designation calc_method age_variance_formula target_mode
    target_updation actual_updation formula kpi_industry>industry industry_id_mutiple[]>industry
    kpi_process_id[]>process kpi_role_id[]>kpiroles skills_id[]>skills competencies_id[]>skills kpi_type
    template_id>checklist_template adopted_date
  `,
    {
      screen: 'SCN_PMS_KPI_ADDITION',
      body: 'tbl_kpi_addition',
      title: 'kpi_name',
      lists: 'kpi_name kpi_name_with_code dept_list',
      names: {
        kpi_type_name: 'kpi_type_id',
        uom_name: 'uom_id',
        // Empty parts are dropped before joining, so the dash only appears between two values:
        // code K1 and name Sales give "K1 - Sales", a KPI without a code gives "Sales", and one
        // without either gives an empty string. `employee_kpis` and `set_weightages` show this
        // same text through `kpi_id.kpi_name_with_code`, so a change of format reaches them too.
        kpi_name_with_code: ({ kpi_code, kpi_name }) => [kpi_code, kpi_name].filter(Boolean).join(' - '),
        dept_name: 'dept_list',
        sub_dept_name: 'sub_dept_list',
        desig__name: 'desig_list',
      },
    },
  ),
  employee_kpis: table(
    `
    department_id>department subdepartment_id>subdepartment employee_id>employee
    kpi_id>tbl_kpi_additions checked effective_from effective_to created_date updated_date
  `,
    {
      screen: 'SCN_PMS_EMPLOYEE_KPI',
      // Users can assign themselves KPIs, which pay nothing without a weightage, but not remove them.
      earner: 'employee_id',
      earned: ['checked'],
      body: 'employee_kpi',
      names: {
        department_name: 'department_id',
        subdepartment_name: 'subdepartment_id',
        emp_full_name: 'employee_id.emp_full_name',
        employee_no: 'employee_id.empno',
        kpi_name_with_code: 'kpi_id.kpi_name_with_code',
        kpi_uom_name: 'kpi_id.uom_id',
        kpi_skills_id: 'kpi_id.skills_id.id',
        kpi_competencies_id: 'kpi_id.competencies_id.id',
      },
    },
  ),
  emplyoeekpi_history: table(
    `
    empkpi_id>employee_kpis department_id>department subdepartment_id>subdepartment employee_id>employee
    kpi_id>tbl_kpi_additions checked effective_from effective_to created_date updated_date
  `,
    { body: 'emplyoee_kpi_history' },
  ),
  set_weightages: table(
    `
    department_id>department subdepartment_id>subdepartment employee_id>employee
    kpi_id>tbl_kpi_additions weightage effective_from effective_to replaced
  `,
    {
      screen: 'SCN_PMS_SET_WEIGHTAGE',
      // Assigning and unassigning a weightage switches its row on and off, which only needs the right to edit.
      switches: true,
      earner: 'employee_id',
      body: 'set_weightage',
      names: {
        kpi_name_with_code: 'kpi_id.kpi_name_with_code',
        kpi_measures: 'kpi_id.measures',
        emp_full_name: 'employee_id.emp_full_name',
        employee_no: 'employee_id.empno',
      },
    },
  ),
  setweightage_history: table(
    `
    set_weightage_id>set_weightages department_id subdepartment_id employee_id>employee kpi_id effective_from
    effective_to weightage
  `,
    { body: 'set_weightage__history' },
  ),
  performance_rating: table('description rating changeflag', {
    screen: 'SCN_PERFORMANCE_RATING',
    order: 'rating',
  }),
  customer_target: table('customer_id>customer employee_id>employee year month target', {
    screen: 'SCN_CUSTOMER_TARGET',
    names: { customer_name: 'customer_id', employee_name: 'employee_id' },
  }),
  employee_discussion: table('description raised_date raised_to>employee raised_by>employee', {
    sender: 'raised_by',
  }),
  evaluation: table('emp_id>employee skills_id>skills rating notes', { personal: 'emp_id' }),
  idp: table(
    `
    plans completion_date status skills[]>skillsgroup tbl_kpi_additions_id>tbl_kpi_additions
    assignees[]>users department_list[]>department employee_id>employee created_by>users
  `,
    {
      screen: 'SCN_IDP',
      record: '* active tbl_kpi_additions assigned_to_name',
      names: {
        tbl_kpi_additions: 'tbl_kpi_additions_id',
        // If departments were chosen, the assignees are employees, otherwise users.
        assigned_to_name: ({ assignees, department_list }, records) =>
          toIds(assignees)
            .flatMap(
              (id) => records.get(toIds(department_list).length ? 'employee' : 'users', id)?.name ?? [],
            )
            .join(', '),
        // Gives the ids of the user accounts behind the assignees, whichever kind of id is stored.
        // The rule for `idp` lets `self assigned_users` see a plan, so this result decides access
        // and not just display. It must contain user ids: an employee and an unrelated user can
        // have the same id. The sample users in the tests have the same ids as their employees, so
        // a mix-up of the two could go unnoticed there.
        assigned_users({ assignees, department_list }, records) {
          // Without departments the assignees are user ids already, so they are returned as
          // stored, without being converted to a list.
          if (!toIds(department_list).length) return assignees
          // With departments, the way to an account takes two steps, as employees and users only
          // share the reference number. Employees that no longer exist, or whose `refno` is null
          // or undefined, add nothing to the list.
          const numbers = toIds(assignees).flatMap((id) => records.get('employee', id)?.refno ?? [])
          // Second step, from reference number to accounts. If employee 7 has the number R7 and
          // user 12 has R7 as `emp_ref_no`, then an assignee of 7 becomes 12. An employee without
          // an account adds no id, and one with several accounts adds them all.
          return numbers.flatMap((refno) => records.holding('users', 'emp_ref_no', refno).map(({ id }) => id))
        },
      },
    },
  ),
  set_target: table(
    `
    kpi_id>tbl_kpi_additions emp_id>employee dept_id>department sub_debpt_id>subdepartment
    effective_from effective_to frequency year vr_set_target_id>set_target round_off custom_month[]
  `,
    { screen: 'SCN_PMS_SET_TARGET', earner: 'emp_id' },
  ),
  settarget_history: table(`
    set_target_id>set_target kpi_id>tbl_kpi_additions emp_id>employee dept_id>department
    sub_debpt_id>subdepartment effective_from effective_to frequency year vr_set_target_id>set_target
    round_off custom_month[]
  `),
  monthly_target: table(
    `
    set_target_id>set_target rating_id>performance_rating kpi_id emp_id dept_id sub_debpt_id year
    calculation_frequency base_target_toggle round_off apr may jun jul aug sep oct nov dec jan feb mar
  `,
    {
      owner: 'set_target_id',
      earner: 'set_target_id.emp_id',
      names: { rating_description: 'rating_id.description', rating_changeflag: 'rating_id.changeflag' },
    },
  ),
  daily_target: table(
    `
    set_target_id>set_target rating_id>performance_rating kpi_id emp_id dept_id sub_debpt_id year
    calculation_frequency base_target_toggle freq_date freq_month freq_value
  `,
    {
      owner: 'set_target_id',
      earner: 'set_target_id.emp_id',
      names: { rating_description: 'rating_id.description', rating_changeflag: 'rating_id.changeflag' },
    },
  ),
  expected_target: table('emp_id>employee kpi_id>tbl_kpi_additions year period value base_target_toggle', {
    earner: 'emp_id',
  }),
  dynamic_rating: table('set_target_id>set_target rating_id>performance_rating period value', {
    owner: 'set_target_id',
    earner: 'set_target_id.emp_id',
  }),
  monthly_actual: table('emp_id>employee kpi_id>tbl_kpi_additions year month actual', {
    screen: 'SCN_PMS_SET_TARGET',
    body: 'monthly__actual',
    personal: 'emp_id',
  }),
  daily_actual: table('emp_id>employee kpi_id>tbl_kpi_additions year freq_date freq_month actual', {
    screen: 'SCN_PMS_SET_TARGET',
    personal: 'emp_id',
  }),
  months: table('name shortname'),
  appraisal_config: table('begin_date begin_month end_date end_month', {
    screen: 'SCN_APPRAISAL_SET_APPRAISAL_CYCLE',
    body: 'appraisalconfig',
  }),
  /** The months of the appraisal year, as last rebuilt. Only the back end itself uses this table. */
  month_master: table('begin_month', { closed: true }),
  yeartype: table('yeartype months', { screen: 'SCN_APPRAISAL_SET_APPRAISAL_CYCLE', body: 'year_type' }),
  appraisal: table(
    `
    appryr app_type appr_period from_month to_month appr_strt_mnth appr_start_dt self_start_dt
    app_cyc_flg app_openflag
  `,
    { screen: 'SCN_APPRAISAL_SET_APPRAISAL_CYCLE' },
  ),
  appraisalperiod: table(
    `
    flag type year yeartype cycle_yearly app_from_date self_from_date reviewer_from_date reviewer_to_date
    reviewer_date
  `,
    { screen: 'SCN_APPRAISAL_SET_APPRAISAL_CYCLE', body: 'appraisal_period' },
  ),
  emp_appraisal_details: table(
    `
    emp_id>employee kpi_id>tbl_kpi_additions dept_id>department sub_debpt_id>subdepartment uom_id>uom
    targettype_id>target_type kpitype_id>kpi_type set_weightage actual target year app_type app_flag
    self_rating self_remarks self_status self_weightage app1_rating app1_remarks app1_status
    app1_weightage app2_rating app2_remarks app2_status app2_weightage reviewer_rating reviewer_remarks
    reviewer_status reviewer_weightage
  `,
    {
      closed: true,
      screen: 'SCN_APPRAISAL_VIEW_APPRAISAL',
      personal: 'emp_id',
      names: { kpi_name: 'kpi_id', emp_full_name: 'emp_id.emp_full_name' },
    },
  ),
  tenant_masters: table('type self_rating app1_rating app2_rating show'),
}
