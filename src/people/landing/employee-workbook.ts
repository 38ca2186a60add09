/*
 * Sets the columns of two workbooks: the export of employee rows and the empty sample for the
 * import, where each heading doubles as its key because there are no rows to read.
 */
import type { SheetColumn } from '@/kit/values/sheets'
import { writeSheet } from '@/kit/values/sheets'
import type { EmployeeRow } from './employee-row'

const HEADINGS = [
  'EMP ID',
  'Name',
  'Branch',
  'Department',
  'Sub_Department',
  'Designation',
  'Email',
  'Effective From Date',
]

/**
 * Capitalised keys hold names, lower-case ones ids: `Department` is "Service" where `department`
 * is 3. `Name` already starts with the number, as in "E001 - Asha Rao".
 */
export const exportColumns: SheetColumn<EmployeeRow>[] = [
  { text: 'EMP ID', value: 'EmpNo' },
  { text: 'Name', value: 'Name' },
  { text: 'Branch', value: 'Branch' },
  { text: 'Department', value: 'Department' },
  { text: 'Sub_Department', value: 'Subdepartment' },
  { text: 'Designation', value: 'Designation' },
  { text: 'Email', value: 'Email' },
  { text: 'Appraiser1', value: 'Appraiser1' },
  { text: 'Appraiser2', value: 'Appraiser2' },
  { text: 'Reviewer', value: 'Reviewer' },
]

/** Downloads an empty workbook with the headings that the import expects. */
export const writeSample = () =>
  writeSheet(
    'Sample Format',
    HEADINGS.map((text) => ({ text, value: text })),
    [],
    'Workbook',
  )
