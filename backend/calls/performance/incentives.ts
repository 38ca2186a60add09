/*
 * Answers the calls that read, add, replace and stop incentives, their pay-out dates and the
 * incentive reports. Plain reads and bulk edits are declared through list, change and bulk, while
 * inserts that replace something have handlers of their own. Those first end the rows in force and
 * then add the new one, because the search for predecessors would otherwise find the new row too.
 * Rows are inactivated and given an end date instead of being deleted, so closed periods can still
 * be paid by them.
 */
import type { Call, Calls } from '../../engine/call'
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { toId } from '../../engine/values'
import { bulk } from '../../mechanisms/bulk'
import { change } from '../../mechanisms/change'
import { list } from '../../mechanisms/list'
import { baseAmount, salaryOf } from '../../mechanisms/performance/payroll'
import { addRow, sentRows } from '../../mechanisms/write'
import { findTable } from '../../tables'

const policies = findTable('non_appraisal_incentive')
const details = findTable('incentive_detail')

/**
 * Sets no end date, unlike the two changes below.
 */
const off = { where: { active: true }, set: { active: false } }

/** A change that inactivates rows and ends them today. */
const ended = {
  where: { active: true },
  // A function, so that today comes from the clock of the call and not from the moment the module
  // loads. As only active rows match, a row that ended earlier keeps its date.
  set: ({ now }: Call) => ({ active: false, effective_to: toDay(now) }),
}

/** A change that inactivates rows and ends them on the day sent. */
const endedThen = {
  where: { active: true },
  // The day sent is the last one that counts: with 2026-08-19, a successor can begin on
  // 2026-08-20.
  set: ({ query }: Call) => ({ active: false, effective_to: query.one('effective_to') }),
}

/** Returns filters by designation, department and branch of the employee that a row belongs to. */
const placeOf = (employee: string) =>
  ['designation_id', 'department_id', 'subdepartment_id', 'branch_id']
    .map((field) => `${field}=${employee}.${field}`)
    .join(' ')

/** Incentive policies for ratings and goals, and the periods in which they are paid. */
export const incentiveCalls: Calls = {
  'GET employee_kpis_multi_filter_only_get': list('employee_kpis', {
    where: { active: true },
    by: 'branch_id=employee_id.branch_id department_id subdepartment_id employee_id kpi_id checked entity_id',
    answers: 'kpi_id kpi_name_with_code',
  }),
  'GET employee_non_appraisals_filter_kpi': list('employee_kpis', {
    by: 'department_id subdepartment_id employee_id kpi_id checked effective_to entity_id',
    answers: 'employee_id employee_no emp_full_name kpi_id kpi_name_with_code vr_set_target_frequency',
    names: {
      // Takes the last active target that has no end date. A target with an end date is passed
      // over even if that day is still to come, and without a match the answer is null.
      vr_set_target_frequency: ({ employee_id, kpi_id }, records) =>
        records
          .where('set_target', { emp_id: employee_id, kpi_id, active: true })
          .findLast(({ effective_to }) => !effective_to)?.frequency ?? null,
    },
  }),

  'GET incentive_detail/basic_filter': list('incentive_detail', {
    by: `${placeOf('employee_id')} employee_id active entity_id`,
    answers: '* emp_full_name designation_name branch_id avg_salary',
    names: { avg_salary: salaryOf, branch_id: 'employee_id.branch_id' },
  }),
  'GET incentive_detail/filter_by_employees': list('incentive_detail', {
    by: 'incentive_ids=id entity_id',
    answers: '* emp_full_name designation_name average_salary_v',
    names: { average_salary_v: salaryOf },
  }),
  'POST incentive_detail_multiple_insert': (call) => ({
    data: sentRows(details, call.body).map((sent) => {
      // Looked up afresh for every row sent, so if one request names the same employee twice, the
      // second row can end the first.
      const before = call.records.where('incentive_detail', {
        employee_id: toId(sent.employee_id),
        entity_id: toId(sent.entity),
        active: true,
      })
      // If no starting day was sent, the earlier incentive ends today.
      for (const { id } of before) end(call, 'incentive_detail', id, sent.effective_from)
      const row = addRow(call, details, sent)
      return { id: row.id, employee_id: row.employee_id }
    }),
  }),
  'GET incentive_detail/bulk_inactivation': change('incentive_detail', { by: 'incentive_ids=id', ...ended }),

  'GET non_appraisals_employee_kpi_multi_filter': list('non_appraisal_incentive', {
    by: `${placeOf('emp_id')} employee_id=emp_id kpi_id active effective_to entity_id`,
  }),
  'GET non_appraisals_employee_kpi_for_set_frequency': list('non_appraisal_incentive', {
    by: `${placeOf('emp_id')} employee_id=emp_id kpi_id active effective_to entity_id`,
  }),
  'POST non_appraisal_incentive_multiple_insert': (call) => ({
    data: sentRows(policies, call.body).map((sent) => {
      // The ids are converted once, because the pair serves as the filter for policies and slabs
      // and is also returned in the answer.
      const pair = { emp_id: toId(sent.emp_id), kpi_id: toId(sent.kpi_id) }
      // Policies that were inactivated to be replaced also pay until this one begins.
      const before = call.records
        .where('non_appraisal_incentive', { ...pair, entity_id: toId(sent.entity) })
        .filter(({ active, replaced }) => active || replaced)
      for (const { id } of before) {
        // Overwrites the end date that a replaced policy already has. Inactivated on 2026-09-20
        // and followed by one from 2026-10-01, it ends on 2026-09-30 and so pays without a gap.
        end(call, 'non_appraisal_incentive', id, sent.effective_from)
        // Clears the mark, or the next insert for the same pair would pick this policy up again
        // and move its end date to a later day.
        call.records.update('non_appraisal_incentive', id, { replaced: false })
      }
      // Slabs are found by employee and kpi, not by policy, so this has to happen before slabs for
      // the new policy are added.
      endSlabs(call.records, pair)
      return { id: addRow(call, policies, sent).id, ...pair }
    }),
  }),
  'GET ranges_slabs_views': list('non__appraisal__slabs', { by: 'non_app_inc_id' }),
  // New policies are about to replace these. Until they do, these end today.
  'GET non_appraisals_based_bulk_inactivation': change('non_appraisal_incentive', {
    by: 'incentive_ids=id',
    where: { active: true },
    // The mark lets the insert above find the policy although it is no longer active. The call
    // that stops policies for good does not set it.
    set: (call) => ({ ...ended.set(call), replaced: true }),
  }),
  'GET non_appraisals_based_bulk_inactivation_all_stop': change('non_appraisal_incentive', {
    by: 'incentive_ids=id entity_id',
    ...ended,
  }),

  'POST frequency_detail_bulkrecord_insert': bulk('frequency_detail'),
  'POST non__appraisal__pay__out_multiple_insert': bulk('non__appraisal__pay__out'),
  'GET frequency_detail/basic_filter': list('frequency_detail', {
    by: `${placeOf('employee_id')} employee_id active entity_id`,
    answers: '* emp_full_name designation_name avg_salary base_amount',
    names: {
      avg_salary: salaryOf,
      // The dates may still name an incentive that has been replaced.
      base_amount: ({ employee_id, incentive_id }, records) => {
        // Prefers the employee's latest active incentive and falls back to the one named in the
        // row, which may be inactive. With neither, the amount is null.
        const detail =
          records.where('incentive_detail', { employee_id, active: true }).at(-1) ??
          records.get('incentive_detail', incentive_id)
        return detail ? baseAmount(records, detail) : null
      },
    },
  }),
  'GET frequency_detail/update': change('frequency_detail', {
    by: 'incentive_ids=incentive_id',
    ...endedThen,
  }),
  'GET non_appraisals_pay_out_detail_update': change('non__appraisal__pay__out', {
    by: 'non_app_inc_id',
    ...endedThen,
  }),
  'GET pay_out_employee_kpi_multi_filter': list('non__appraisal__pay__out', {
    by: `${placeOf('emp_id')} employee_id=emp_id kpi_id active effective_to entity_id`,
    answers: '* employee_no employee_name kpi_name_with_code',
    names: {
      employee_no: 'emp_id.empno',
      employee_name: 'emp_id',
      kpi_name_with_code: 'kpi_id.kpi_name_with_code',
    },
  }),

  'GET updatefalse_incentive_report_multiple': change('incentive_report', {
    by: 'incentive_report_id=id',
    ...off,
  }),
  'POST incentive_report_multiple_insert': (call) => {
    // Unlike the inserts of policies, this handler ends no earlier rows itself. Inactivating
    // reports is left to the separate call above.
    const reports = findTable('incentive_report')
    return {
      status: 'success',
      data: sentRows(reports, call.body).map((sent) => ({ id: addRow(call, reports, sent).id })),
    }
  },
}

/** Ends a row on the day before the next one begins, or today if there is none. */
function end({ records, now }: Call, table: string, id: number, next?: unknown) {
  // Noon keeps the date clear of midnight, so a clock change of an hour cannot tip it into another
  // day. For 2026-10-01 the result is 2026-09-30.
  const last = next ? toDay(addDays(new Date(`${String(next)}T12:00`), -1)) : toDay(now)
  records.update(table, id, { active: false, effective_to: last })
}

/**
 * Slabs get no end date, only the inactive state. The active condition comes after the spread, so
 * the object passed in cannot override it.
 */
function endSlabs(records: Records, whose: object) {
  for (const { id } of records.where('non__appraisal__slabs', { ...whose, active: true })) {
    records.update('non__appraisal__slabs', id, { active: false })
  }
}
