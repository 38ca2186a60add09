/*
 * Builds the lists of filters for the incentive reports out of shared levels for places and
 * people. The helpers copy a level and replace its address or params with functions of the current
 * selections, so a request depends on what is selected at that moment. The exported lists differ
 * in their levels, in whose employees they offer, and in how they treat the branch.
 */
import type { FilterLevel } from '@/frame/filters/filter-levels'
import { session } from '@/frame/session/session'
import { path } from '@/kit/requests/path'
import {
  branchLevel,
  departmentStaffLevel,
  designationLevel,
  isChosen,
  staffedDepartmentLevel,
  staffLevel,
  subdepartmentLevel,
  toKpi,
  wordsOf,
} from '../place-levels'
import type { Reportees } from './use-reportees'

/**
 * Both are functions, so that the entity is read from the session when it is needed and not when
 * the module loads.
 */
const entity_id = () => session.text('ENTITY_ID')
const departments = () => path`department?active=true&entity_id=${entity_id()}`

/** Offers all departments. After a selection in one of the `above` filters, it offers matching ones. */
const departmentLevel = (above: string[], address: string): FilterLevel => ({
  ...staffedDepartmentLevel,
  // The address and the params have to use the same test, so that each address gets its own
  // parameters. The plain list already has the entity in its address and needs none.
  address: (words) => (above.some((key) => isChosen(words[key])) ? address : departments()),
  params: (words): Record<string, unknown> =>
    above.some((key) => isChosen(words[key])) ? { ...wordsOf(words, ...above), entity_id: entity_id() } : {},
})

/** Offers the `known` employees. After a selection in one of the `above` filters, it offers matching ones. */
const peopleLevel = (level: FilterLevel, known: Reportees['own'], above: string[]): FilterLevel => ({
  ...level,
  known,
  // The cast requires a level whose address is a plain text. An address function would be handed
  // on here without being called.
  address: (words) => (above.some((key) => isChosen(words[key])) ? (level.address as string) : ''),
})

/** Ignores the selected branch, which filters only the report. */
const apart = (level: FilterLevel): FilterLevel => ({
  ...level,
  // Changes only a copy of the selections, so the report itself still sees the chosen branch.
  params: (words) => level.params!({ ...words, branch_id: 'no_branch_id' }),
})

/** Leaves out the branch parameter, for reports that have no branch filter. */
const anywhere = (level: FilterLevel): FilterLevel => ({
  ...level,
  // Unlike `apart`, which changes the input, this removes the key from the result. Both need a
  // level that has params.
  params: (words) => {
    const { branch_id: _, ...params } = level.params!(words)
    return params
  },
})

/** Offers all KPIs. After a selection in one of the `above` filters, it offers those of matching people. */
const kpiLevel = (above: string[]): FilterLevel => ({
  key: 'kpi_id',
  label: 'KPI',
  none: 'no_kpi_id',
  title: 'kpi_name_with_code',
  address: (words) =>
    above.some((key) => isChosen(words[key]))
      ? 'employee_kpis_multi_filter_only_get'
      : 'tbl_kpi_addition/filter_by_department',
  params: (words) =>
    above.some((key) => isChosen(words[key]))
      ? { ...wordsOf(words, ...above), kpi_id: 'no_kpi_id', checked: true, entity_id: entity_id() }
      : {
          department_id: 'no_department_id',
          subdepartment_id: 'no_subdepartment_id',
          entity_id: entity_id(),
        },
  toRow: toKpi,
})

const designation = () => ({ ...designationLevel(), label: 'Select Designation' })

const SELECT_EMPLOYEE = 'Select Employee'

export const ratingLevels = ({ own }: Reportees): FilterLevel[] => [
  branchLevel(),
  designation(),
  {
    ...departmentLevel(['designation_id', 'branch_id'], 'employees/get_department'),
    label: 'Select Department',
  },
  {
    ...peopleLevel(staffLevel, own, ['branch_id', 'designation_id', 'department_id']),
    label: SELECT_EMPLOYEE,
  },
]

export const ratingLevelsWithoutPayOut = ({ everybody }: Reportees): FilterLevel[] => [
  branchLevel(),
  { ...designation(), address: path`designation?active=true&entity_id=${entity_id()}`, params: undefined },
  apart({ ...departmentLevel(['designation_id'], 'employees/get_department'), label: 'Select Department' }),
  apart({
    ...peopleLevel(staffLevel, everybody, ['designation_id', 'department_id']),
    label: SELECT_EMPLOYEE,
  }),
]

export const goalLevels = ({ own }: Reportees): FilterLevel[] => [
  branchLevel(),
  departmentLevel(['branch_id'], 'employees_filters_department+'),
  subdepartmentLevel,
  peopleLevel(departmentStaffLevel, own, ['branch_id', 'department_id', 'subdepartment_id']),
  kpiLevel(['branch_id', 'department_id', 'subdepartment_id', 'employee_id']),
]

/**
 * Without any keys above, the department level finds no selection, so it keeps to the plain list
 * and never uses the address given here.
 */
export const goalLevelsOfAll = ({ everybody }: Reportees): FilterLevel[] => [
  departmentLevel([], ''),
  subdepartmentLevel,
  peopleLevel(departmentStaffLevel, everybody, ['department_id', 'subdepartment_id']),
  kpiLevel(['department_id', 'subdepartment_id', 'employee_id']),
]

/** Returns the filters for the rating-based amounts in My Tasks. */
export const ownRatingLevels = ({ everybody }: Reportees): FilterLevel[] => [
  designationLevel(),
  anywhere(departmentLevel(['designation_id'], 'employees/get_department')),
  anywhere(peopleLevel(staffLevel, everybody, ['designation_id', 'department_id'])),
]

/**
 * The department and KPI levels build their params here from keys without the branch, so they stay
 * as they are.
 */
export const ownGoalLevels = (reportees: Reportees): FilterLevel[] =>
  goalLevelsOfAll(reportees).map((level) => (level.key === 'employee_id' ? anywhere(level) : level))
