/*
 * Defines the columns of two assignment lists, which share those for the employee, department and
 * KPI.
 */
import type { Column } from '@/kit/lists/record-rows'
import type { Assignment } from './assignment'

const person: Column<Assignment>[] = [
  { text: 'Employee No', value: 'employee_no' },
  { text: 'Employee Name', value: 'emp_full_name', lead: true },
  { text: 'Department', value: 'department_name' },
  { text: 'Sub Department', value: 'subdepartment_name' },
  { text: 'KPI', value: 'kpi_name_with_code' },
]
const from: Column<Assignment> = { text: 'Effective From', value: 'effective_from' }

/**
 * This list ends with the UOM and the start date, while the one below shows both dates and no UOM.
 */
export const assignedColumns: Column<Assignment>[] = [...person, { text: 'UOM', value: 'kpi_uom_name' }, from]
export const unassignedColumns: Column<Assignment>[] = [
  ...person,
  from,
  { text: 'Effective To', value: 'effective_to' },
]
