import type { Id } from '@/kit/values/ids'
import type { Audience } from '../survey'

/** Somebody who was asked to answer a survey. */
export interface Assignee {
  id: Id
  name: string | null
  email: string | null
  type: string | null
  assigned_date: string | null
  /** How often an employee has answered. */
  count?: number | string | null
  /** 1 once a customer or vendor has answered. */
  completed?: number | string | null
}

export const assigneeAddress = (audience: Audience | null) =>
  audience === 'Employee' ? 'survey_assigned_employee' : 'survey_campaign/bySurvey'

export const isCompleted = ({ count, completed }: Assignee) => Number(count) > 0 || Number(completed) === 1

export const statusOf = (assignee: Assignee) => (isCompleted(assignee) ? 'Completed' : 'Not Completed')
