import type { FilterLevel } from '@/frame/filters/filter-levels'
import { oneDepartmentLevel, oneSubdepartmentLevel } from '../../filter-levels'

/** One department and one of its sub-departments, as the lists of appraisals ask for them. */
export const placeLevels = (): FilterLevel[] => [
  { ...oneDepartmentLevel(), label: 'Select Department' },
  { ...oneSubdepartmentLevel, key: 'sub_department_id', label: 'Select Sub Department' },
]
