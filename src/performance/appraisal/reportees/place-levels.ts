import type { FilterLevel } from '@/frame/filters/filter-levels'
import { oneDepartmentLevel, oneSubdepartmentLevel } from '../../filter-levels'

/** Returns filters for a department and a sub-department, with the parameter names of appraisal lists. */
export const placeLevels = (): FilterLevel[] => [
  { ...oneDepartmentLevel(), label: 'Select Department' },
  { ...oneSubdepartmentLevel, key: 'sub_department_id', label: 'Select Sub Department' },
]
