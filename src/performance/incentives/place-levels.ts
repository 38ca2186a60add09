import type { FilterLevel, Words } from '@/frame/filters/filter-levels'
import { session } from '@/frame/session/session'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { oneSubdepartmentLevel } from '../filter-levels'

const entity_id = () => session.text('ENTITY_ID')

/** Returns the values of these filters. A filter that does not exist counts as "all". */
export const wordsOf = (words: Words, ...keys: string[]) =>
  Object.fromEntries(keys.map((key) => [key, words[key] ?? `no_${key}`]))

export const isChosen = (word: unknown) => word !== undefined && !String(word).startsWith('no_')

/** Returns a single selection as a list. A word for "all", such as "no_kpi_id", stays as it is. */
export const asList = (word: Id[] | Id | undefined) => (isChosen(word) ? [word].flat() : word)

export const branchLevel = (): FilterLevel => ({
  key: 'branch_id',
  label: 'Select Branch',
  none: 'no_branch_id',
  single: true,
  address: path`branch?active=true&entity_id=${entity_id()}`,
})

/** Offers all designations, or those of the selected branch. */
export const designationLevel = (): FilterLevel => ({
  key: 'designation_id',
  label: 'Designation',
  none: 'no_designation_id',
  single: true,
  address: ({ branch_id }) =>
    isChosen(branch_id) ? 'designation_basic+' : path`designation?active=true&entity_id=${entity_id()}`,
  params: (words): Record<string, unknown> =>
    isChosen(words.branch_id) ? { ...wordsOf(words, 'branch_id'), entity_id: entity_id() } : {},
})

/** Offers departments where someone with the selected branch and designation works. */
export const staffedDepartmentLevel: FilterLevel = {
  key: 'department_id',
  label: 'Department',
  none: 'no_department_id',
  single: true,
  address: 'employees/get_department',
  params: (words) => ({ ...wordsOf(words, 'designation_id', 'branch_id'), entity_id: entity_id() }),
}

export const subdepartmentLevel = oneSubdepartmentLevel

const employee = { key: 'employee_id', label: 'Employee', none: 'no_employee_id', title: 'emp_full_name' }

/** Offers all employees who match the filters above, even those without KPIs. */
export const staffLevel: FilterLevel = {
  ...employee,
  address: 'employees/basic_filter',
  params: (words) => ({
    ...wordsOf(words, 'designation_id', 'department_id', 'subdepartment_id', 'branch_id'),
    entity_id: entity_id(),
  }),
}

export const departmentStaffLevel: FilterLevel = {
  ...employee,
  address: 'employees/filter_by_department',
  params: (words) => ({
    ...wordsOf(words, 'department_id', 'subdepartment_id', 'branch_id'),
    entity_id: entity_id(),
  }),
}

const kpi = { key: 'kpi_id', label: 'KPI', none: 'no_kpi_id', title: 'kpi_name_with_code' }
export const toKpi = (row: { id?: Id; kpi_id?: Id; kpi_name_with_code: string }) => ({
  id: row.kpi_id ?? row.id!,
  kpi_name_with_code: row.kpi_name_with_code,
})

/** Offers all KPIs, or those assigned to employees who match the filters above. */
export const measuredKpiLevel: FilterLevel = {
  ...kpi,
  address: (words) =>
    isPlaceChosen(words) ? 'employee_kpi/multi_filter' : 'tbl_kpi_addition/filter_by_department',
  params: (words) =>
    isPlaceChosen(words)
      ? {
          ...wordsOf(words, 'branch_id', 'department_id', 'subdepartment_id', 'employee_id'),
          kpi_id: 'no_kpi_id',
          checked: true,
          entity_id: entity_id(),
        }
      : {
          department_id: 'no_department_id',
          subdepartment_id: 'no_subdepartment_id',
          entity_id: entity_id(),
        },
  toRow: toKpi,
}
const isPlaceChosen = (words: Words) =>
  ['department_id', 'subdepartment_id', 'employee_id'].some((key) => isChosen(words[key]))
