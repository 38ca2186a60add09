/*
 * Defines the columns of two lists of employee KPIs, one about targets and one about actuals. Both
 * begin with the same column objects, so an edit to one of these shows in both lists.
 */
import type { Column } from '@/kit/lists/record-rows'
import { shownDate } from '@/kit/values/dates'
import type { LandingRow } from './TargetLanding.vue'

const kpi: Column<LandingRow>[] = [
  { text: 'Employee No', value: 'employee_no' },
  { text: 'Employee Name', value: 'emp_full_name', lead: true },
  { text: 'KPI', value: 'kpi_name_with_code', width: 140 },
  { text: 'UOM', value: 'kpi_uom_name' },
  { text: 'KPI Assigned Date', value: 'effective_from' },
  { text: 'Target From', value: 'vr_set_target_effective_from', format: shownDate },
]
/**
 * Stands outside the shared start because its place differs: after Target To in one list, directly
 * after Target From in the other.
 */
const updated: Column<LandingRow> = { text: 'Target last updated on', value: 'vr_set_target_last_date' }
const frequency: Column<LandingRow> = { text: 'Target Frequency', value: 'vr_set_target_frequency' }

export const targetColumns: Column<LandingRow>[] = [
  ...kpi,
  { text: 'Target To', value: 'vr_set_target_effective_to' },
  updated,
  frequency,
]

export const actualColumns: Column<LandingRow>[] = [
  ...kpi,
  updated,
  { text: 'Actual last updated on', value: 'vr_set_actual_last_date' },
  frequency,
]
