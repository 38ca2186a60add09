/*
 * Defines the table columns for the three tabs of the list of employees, built from a few column
 * objects that the tabs share.
 */
import type { Column } from '@/kit/lists/record-rows'
import type { EmployeeRow } from './employee-row'

export type LandingTab = 'active' | 'inactive' | 'incomplete'

const column = (text: string, value: keyof EmployeeRow, width?: number): Column<EmployeeRow> => ({
  text,
  value,
  width,
})
/**
 * Written out because `column` accepts just keys of `EmployeeRow`, and `actions` is not one of
 * them.
 */
const actions: Column<EmployeeRow> = { text: 'Action', value: 'actions' }

const place = [column('Designation', 'Designation'), column('Department', 'Department')]
const line = [
  column('Appraiser1', 'Appraiser1'),
  column('Appraiser2', 'Appraiser2'),
  column('Reviewer', 'Reviewer'),
]
const subdepartment = column('Sub Department', 'Subdepartment')

/**
 * Inactive employees get a number column because `inactiveRow` leaves the number out of the name.
 * The active tab copies each column before it sets `sortable`, so the shared objects stay
 * unchanged for the other tabs.
 */
export const landingColumns: Record<LandingTab, Column<EmployeeRow>[]> = {
  // The server pages and sorts the active employees.
  active: [
    actions,
    column('Name', 'Name', 200),
    column('Email', 'Email', 190),
    ...place,
    subdepartment,
    ...line,
  ].map((one) => ({ ...one, sortable: false })),
  inactive: [
    column('EMP ID', 'EmpNo'),
    column('Employee Name', 'Name', 200),
    ...place,
    subdepartment,
    ...line,
  ],
  incomplete: [
    actions,
    column('Employee Name', 'Name', 200),
    column('Email', 'Email', 190),
    ...place,
    column('Branch', 'Branch'),
    ...line,
  ],
}
