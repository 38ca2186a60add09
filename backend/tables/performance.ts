import { table } from '../engine/schema'
import { folded, same, toIds } from '../engine/values'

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
      fault({ kpi_name, entity_id }, records, row) {
        if (kpi_name === undefined || folded(kpi_name) === folded(row?.kpi_name)) return undefined
        const place = entity_id ?? row?.entity_id ?? null
        const isTaken = records
          .all('tbl_kpi_additions')
          .some(
            (other) =>
              other.id !== row?.id &&
              folded(other.kpi_name) === folded(kpi_name) &&
              (!place || !other.entity_id || same(other.entity_id, place)),
          )
        return isTaken ? 'There is a KPI of this name already' : undefined
      },
      lists: 'kpi_name kpi_name_with_code dept_list',
      names: {
        kpi_type_name: 'kpi_type_id',
        uom_name: 'uom_id',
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
    assignees[]>users department_list[]>department employee_id>employee
  `,
    {
      screen: 'SCN_IDP',
      names: {
        tbl_kpi_additions: 'tbl_kpi_additions_id',
        created_by_name: 'created_by',
        // Whoever chose departments has chosen among their employees, and among the users otherwise.
        assigned_to_name: ({ assignees, department_list }, records) =>
          toIds(assignees)
            .flatMap(
              (id) => records.get(toIds(department_list).length ? 'employee' : 'users', id)?.name ?? [],
            )
            .join(', '),
      },
    },
  ),
  set_target: table(
    `
    kpi_id>tbl_kpi_additions emp_id>employee dept_id>department sub_debpt_id>subdepartment
    effective_from effective_to frequency year vr_set_target_id>set_target round_off custom_month[]
  `,
    { screen: 'SCN_PMS_SET_TARGET' },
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
      names: { rating_description: 'rating_id.description', rating_changeflag: 'rating_id.changeflag' },
    },
  ),
  expected_target: table('emp_id>employee kpi_id>tbl_kpi_additions year period value base_target_toggle'),
  dynamic_rating: table('set_target_id>set_target rating_id>performance_rating period value', {
    owner: 'set_target_id',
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
  incentives: table(
    `
    employee_id>employee designation_id>designation email annual_ctc monthly_ctc annual_salary_incentive
    monthly_salary_incentive from_date to_date
  `,
    {
      screen: 'SCN_PAYROLL',
      body: 'incentive',
      personal: 'employee_id',
      granted: true,
      same: { designation: 'designation_id' },
      names: { employee: 'employee_id', designation: 'designation_id' },
      fault(fields, records, row) {
        const payroll: Record<string, unknown> = { ...row, ...fields }
        const isMoved =
          !row ||
          ['active', 'from_date', 'to_date'].some((name) => name in fields && row[name] !== fields[name])
        if (!isMoved || payroll.active === false) return undefined
        const own = records.holding('incentives', 'employee_id', payroll.employee_id)
        const overlaps = (other: (typeof own)[number]) =>
          other.active &&
          other.id !== row?.id &&
          (!other.to_date || String(other.to_date) >= String(payroll.from_date ?? '')) &&
          (!payroll.to_date || String(payroll.to_date) >= String(other.from_date ?? ''))
        return own.some(overlaps) ? 'Payroll already exist' : undefined
      },
    },
  ),
  incentive_detail: table(
    `
    employee_id>employee designation_id branch_id department_id subdepartment_id type_of_policy
    percentage no_of_months base_amount base_target_toggle change_value
    threshold_performance>performance_rating performance_rating policy_id effective_from effective_to
  `,
    {
      screen: 'SCN_INCENTIVE_POLICY',
      personal: 'employee_id',
      granted: true,
      names: { emp_full_name: 'employee_id.emp_full_name', designation_name: 'employee_id.designation_id' },
    },
  ),
  frequency_detail: table(
    `
    incentive_id>incentive_detail employee_id>employee type sub_type date month unique_string
    effective_from effective_to
  `,
    {
      screen: 'SCN_INCENTIVE_SET_FREQUENCY SCN_INCENTIVE_POLICY',
      personal: 'employee_id',
      granted: true,
      names: {
        emp_full_name: 'employee_id.emp_full_name',
        designation_name: 'employee_id.designation_id',
        base_amount: 'incentive_id.base_amount',
      },
    },
  ),
  non_appraisal_incentive: table(
    `
    emp_id>employee kpi_id>tbl_kpi_additions dept_id sub_debpt_id type rating_id>performance_rating
    threshhold_performance incentive_percentage incentive_amount min_slabs max_slabs interval_for_slabs
    slabs_percentage_on effective_from effective_to replaced
  `,
    {
      screen: 'SCN_INCENTIVE_POLICY',
      body: 'non__appraisal__incentive',
      personal: 'emp_id',
      granted: true,
      names: {
        employee_name: 'emp_id',
        employee_no: 'emp_id.empno',
        emp_full_name: 'emp_id.emp_full_name',
        kpi_name_with_code: 'kpi_id.kpi_name_with_code',
        department_name: 'emp_id.department_id',
        performance_rating: 'rating_id.rating',
      },
    },
  ),
  non__appraisal__slabs: table(
    `
    non_app_inc_id>non_appraisal_incentive emp_id kpi_id type slabs_percentage_on from_slabs to_slabs
    incentive_percentage incentive_amount effective_from
  `,
    {
      screen: 'SCN_INCENTIVE_POLICY',
      personal: 'emp_id',
      granted: true,
      fault(fields, records, row) {
        const slab: Record<string, unknown> = { ...row, ...fields }
        const policy = records.get('non_appraisal_incentive', slab.non_app_inc_id)
        return policy && Number(policy.emp_id) !== Number(slab.emp_id)
          ? 'This is the policy of somebody else'
          : undefined
      },
    },
  ),
  non__appraisal__pay__out: table(
    `
    non_app_inc_id>non_appraisal_incentive emp_id>employee kpi_id>tbl_kpi_additions type sub_type date month
    unique_string effective_from effective_to
  `,
    { screen: 'SCN_INCENTIVE_SET_FREQUENCY SCN_INCENTIVE_POLICY', personal: 'emp_id', granted: true },
  ),
  incentive_report: table(
    `
    type_of_reports emp_id>employee deptid designationid subdeptid kpi_id year appflag appraisal_period
    sub_type type_of_policy to_be_paid_on adjustment final_incentive_amount suggested_w_a_s_rating
    final_w_a_s_rating suggested_inc_amt actual_inc_amt app_self_inc_amt app_self_rating
  `,
    { screen: 'SCN_INCENTIVE_POLICY', body: 'incentive__report', personal: 'emp_id', granted: true },
  ),
}
