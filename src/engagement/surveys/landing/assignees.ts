import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'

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

/** Loads everyone who was asked. A survey may have gone to employees first and to customers later. */
export async function readAssignees(survey: Id): Promise<Assignee[]> {
  const params = { survey_id: survey, entity_id: session.text('ENTITY_ID') }
  const answers = await Promise.all([
    $tenant.get('survey_assigned_employee', { params }),
    $tenant.get('survey_campaign/bySurvey', { params }),
  ])
  return answers.flatMap((answer) => listOf<Assignee>(answer))
}

/** Whether the person is an employee. Only employees have a `count`. */
export const isEmployee = ({ count }: Assignee) => count !== undefined

export const isCompleted = ({ count, completed }: Assignee) => Number(count) > 0 || Number(completed) === 1

export const statusOf = (assignee: Assignee) => (isCompleted(assignee) ? 'Completed' : 'Not Completed')
