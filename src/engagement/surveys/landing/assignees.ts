import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { foundOrNone } from '@/kit/requests/rejections'
import type { Id } from '@/kit/values/ids'
import type { Survey } from '../survey'

/** A person who was asked to answer a survey. */
export interface Assignee {
  id: Id
  name: string | null
  email: string | null
  type: string | null
  assigned_date: string | null
  /** How often an employee has answered. Missing for customers and vendors. */
  count?: number | string | null
  /** 1 once a customer or vendor has answered. */
  completed?: number | string | null
}

/**
 * Loads everyone who was asked. A survey may have gone to employees first and to customers later, so both lists
 * are needed. Only the list for its present audience must not fail.
 */
export async function readAssignees({ id, flag }: Pick<Survey, 'id' | 'flag'>): Promise<Assignee[]> {
  const params = { survey_id: id, entity_id: session.text('ENTITY_ID') }
  const read = (address: string, isNeeded: boolean) => {
    const people = rowsOrNone<Assignee>($tenant.get(address, { params }))
    return isNeeded ? people : foundOrNone(people)
  }
  const isForEmployees = flag === 'Employee'
  const people = await Promise.all([
    read('survey_assigned_employee', isForEmployees),
    read('survey_campaign/bySurvey', !isForEmployees),
  ])
  return people.flat()
}

/** Whether the person is an employee. Only employees have a `count`. */
export const isEmployee = ({ count }: Assignee) => count !== undefined

export const isCompleted = ({ count, completed }: Assignee) => Number(count) > 0 || Number(completed) === 1

export const statusOf = (assignee: Assignee) => (isCompleted(assignee) ? 'Completed' : 'Not Completed')
