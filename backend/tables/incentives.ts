/*
 * Declares tables whose rows each concern one employee, named by the `personal` field. There are
 * two chains: `frequency_detail` refers to `incentive_detail`, while slabs and payouts refer to
 * `non_appraisal_incentive`. The rows further down a chain repeat the employee's id next to the
 * reference, so the two can disagree, and the slabs check for that. All but `incentive_report` are
 * marked `granted`.
 */
import { table } from '../engine/schema'

/** Payroll, incentive policies and their payouts. */
export const incentives = {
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
      // Gets the changed fields and, for an existing slab, the stored row. It returns a message to
      // refuse the change or undefined to accept it. `personal` goes by the slab's own `emp_id`,
      // so without this check a slab could count as one employee's while it belongs to the policy
      // of another.
      fault(fields, records, row) {
        // The new fields win over the stored ones, so a partial change is judged as the whole row
        // it leads to. If slab { non_app_inc_id: 3, emp_id: 7 } gets only { emp_id: 8 }, policy 3
        // is compared with employee 8 and the change is refused if that policy is for 7.
        const slab: Record<string, unknown> = { ...row, ...fields }
        const policy = records.get('non_appraisal_incentive', slab.non_app_inc_id)
        // `Number` makes '7' and 7 equal. An undefined `emp_id` becomes NaN, which equals nothing,
        // so it is refused when the policy exists. If no policy is found, this check passes.
        return policy && Number(policy.emp_id) !== Number(slab.emp_id)
          ? 'This policy belongs to another employee.'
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
    // Managers can correct the incentives of people below them. `earner` excludes their own.
    { screen: 'SCN_INCENTIVE_POLICY', body: 'incentive__report', personal: 'emp_id', earner: 'emp_id' },
  ),
}
