/*
 * Defines the filters in the headings of the employee list and gathers the choices for four of
 * them from the listed employees. The keys returned by `offeredPeople` equal the filter keys,
 * which ties the two together. Designation and department get no choices here.
 */
import type { ListFilter } from '@/kit/lists/filtered-list'
import type { Id } from '@/kit/values/ids'
import { fullName } from '@/frame/people/user-name'
import type { ListedEmployee } from './employee-row'

/**
 * Derives the name for "nothing chosen" from the key: `appraiser_1` gives `no_appraiser_1`.
 */
const filter = (column: string, label: string, key: string) => ({ column, label, key, none: `no_${key}` })

/** Filters in the column headings of the active employees. */
export const employeeFilters: readonly ListFilter[] = [
  filter('Name', 'Name', 'name'),
  filter('Email', 'Email', 'email'),
  filter('Designation', 'Designation', 'designation_id'),
  filter('Department', 'Department', 'department_id'),
  filter('Appraiser1', 'Appraiser', 'appraiser_1'),
  filter('Reviewer', 'Reviewer', 'reviewer_key'),
]

export interface Offer {
  id: Id
  name: string
}

/** Returns the people and emails that the filters offer, without duplicates. */
export function offeredPeople(employees: readonly ListedEmployee[]) {
  const offers = {
    name: new Map<Id, Offer>(),
    email: new Map<Id, Offer>(),
    appraiser_1: new Map<Id, Offer>(),
    reviewer_key: new Map<Id, Offer>(),
  }
  // Skips missing ids. A repeated id keeps its first position but takes the latest name, so an
  // appraiser of five employees is offered once.
  const add = (filter: keyof typeof offers, id: Id | null | undefined, name: string | null | undefined) => {
    if (id) offers[filter].set(id, { id, name: name ?? '' })
  }
  for (const employee of employees) {
    add('name', employee.id, fullName(employee))
    // An email serves as its own id.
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

export type OfferedPeople = ReturnType<typeof offeredPeople>
