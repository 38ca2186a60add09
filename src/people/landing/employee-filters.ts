import type { Id } from '@/kit/values/ids'
import { withPlaceholders } from '../filter-words'
import { fullName } from '../reporting/people'
import type { ListedEmployee } from './employee-row'

/** The filters in the heads of the active employees; the key is that of the choice in the query. */
export const employeeFilters = [
  { column: 'Name', label: 'Name', key: 'name' },
  { column: 'Email', label: 'Email', key: 'email' },
  { column: 'Designation', label: 'Designation', key: 'designation_id' },
  { column: 'Department', label: 'Department', key: 'department_id' },
  { column: 'Appraiser1', label: 'Appraiser', key: 'appraiser_1' },
  { column: 'Reviewer', label: 'Reviewer', key: 'reviewer_key' },
] as const

export type EmployeeFilter = (typeof employeeFilters)[number]['key']
export type ChosenFilters = Record<EmployeeFilter, Id[]>

export const noFilters = (): ChosenFilters => ({
  name: [],
  email: [],
  designation_id: [],
  department_id: [],
  appraiser_1: [],
  reviewer_key: [],
})

const NOTHING_CHOSEN = Object.fromEntries(employeeFilters.map(({ key }) => [key, `no_${key}`]))

/** What the reader of active employees is asked with for one page. */
export const employeeQuery = (filters: ChosenFilters, page: number, size: number, text: string) => ({
  page,
  size,
  ...withPlaceholders(NOTHING_CHOSEN, filters),
  search_Text_value: text || 'no_search_Text_value',
})

export interface Offer {
  id: Id
  name: string
}

/** The people and e-mails that the filters offer, each once. */
export function offeredPeople(employees: readonly ListedEmployee[]) {
  const offers = {
    name: new Map<Id, Offer>(),
    email: new Map<Id, Offer>(),
    appraiser_1: new Map<Id, Offer>(),
    reviewer_key: new Map<Id, Offer>(),
  }
  const add = (filter: keyof typeof offers, id: Id | null | undefined, name: string | null | undefined) => {
    if (id) offers[filter].set(id, { id, name: name ?? '' })
  }
  for (const employee of employees) {
    add('name', employee.id, fullName(employee))
    add('email', employee.email, employee.email)
    add('appraiser_1', employee.appraiser1, employee.appraiser1_name)
    add('reviewer_key', employee.reviewer, employee.reviewer_name)
  }
  return {
    name: [...offers.name.values()],
    email: [...offers.email.values()],
    appraiser_1: [...offers.appraiser_1.values()],
    reviewer_key: [...offers.reviewer_key.values()],
  }
}
