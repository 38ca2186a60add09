import type { FilterLevel, Words } from '@/frame/filters/filter-levels'
import { session } from '@/frame/session/session'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { ANYWHERE } from './weightage/weightage'

const entity_id = () => session.text('ENTITY_ID')
const place = ({ department_id, subdepartment_id }: Words) => ({ department_id, subdepartment_id })

/** The first filter above most performance lists. Each filter is limited by those before it. */
export const departmentLevel = (): FilterLevel => ({
  key: 'department_id',
  label: 'Department',
  none: 'no_department_id',
  address: path`department?active=true&entity_id=${entity_id()}`,
})

export const subdepartmentLevel: FilterLevel = {
  key: 'subdepartment_id',
  label: 'Sub Department',
  none: 'no_subdepartment_id',
  address: ({ department_id }) =>
    Array.isArray(department_id) ? 'subdepartment_getbydepartmentforsettarget' : '',
  waitsFor: 'Choose a department first',
  params: ({ department_id }) => ({ id: department_id }),
}

export const employeeLevel: FilterLevel = {
  key: 'employee_id',
  label: 'Employee',
  none: 'no_employee_id',
  title: 'emp_full_name',
  address: 'employees/filter_by_department_settarget',
  params: (words) => ({ ...place(words), entity_id: entity_id() }),
}

/** Offers the KPIs that are assigned to employees in the selected departments. */
export const assignedKpiLevel: FilterLevel = {
  key: 'kpi_id',
  label: 'KPI',
  none: 'no_kpi_id',
  title: 'kpi_name_with_code',
  address: 'employee_kpi_filter_by_sub_department_flag',
  params: (words) => ({ ...place(words), flag: 'kpi', checked: true, entity_id: entity_id() }),
  toRow: ({ kpi_id, kpi_name_with_code }: { kpi_id: Id; kpi_name_with_code: string }) => ({
    id: kpi_id,
    kpi_name_with_code,
  }),
}

/**
 * Returns the filters for a search in assignments. The department is left out if employees are chosen: after a
 * transfer, their assignments still name the previous one.
 */
export const assignmentWords = (words: Words): Words => ({
  ...words,
  ...(Array.isArray(words.employee_id) ? ANYWHERE : {}),
})

/** The sub-department filter for entering targets and actuals, which uses a different request. */
export const enteredSubdepartmentLevel: FilterLevel = {
  ...subdepartmentLevel,
  address: ({ department_id }) => (Array.isArray(department_id) ? 'get_subdepartment_getbydepartment' : ''),
  params: ({ department_id }) => ({ department_id }),
}

/** Whether something is selected. Otherwise the value is a word such as "no_department_id". */
const isChosen = (choice: unknown) => !String(choice).startsWith('no_')

/** A department filter that allows only one selection. */
export const oneDepartmentLevel = (): FilterLevel => ({ ...departmentLevel(), single: true })

export const oneSubdepartmentLevel: FilterLevel = {
  ...subdepartmentLevel,
  single: true,
  address: ({ department_id }) =>
    isChosen(department_id) ? path`subdepartment/${department_id as Id}/getbydepartment` : '',
  params: undefined,
}

export const measuredEmployeeLevel: FilterLevel = {
  key: 'employee_id',
  label: 'Employee',
  none: 'no_employee_id',
  title: 'emp_full_name',
  single: true,
  address: ({ department_id }) => (isChosen(department_id) ? 'employee_kpi/filter_by_flag' : ''),
  waitsFor: 'Choose a department first',
  params: (words) => ({ entity_id: entity_id(), ...place(words), flag: 'employee', checked: true }),
  toRow: ({ employee_id, ...row }: { employee_id: Id }) => ({ ...row, id: employee_id }),
}
