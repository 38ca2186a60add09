import type { EvidenceFile } from '@/kit/answers/use-evidence'
import type { Id } from '@/kit/values/ids'
import type { DailyChoice, PlanKind } from './plan'

/** One person's task or subtask on one date, as the server lists it. */
export interface Occurrence {
  id: Id
  users_id: Id
  user_name: string
  checklist_id: Id
  checklist_name: string | null
  template_name: string | null
  checklist_tasks_id: Id
  task_name: string
  checklist_subtasks_id: Id | null
  subtask_name: string | null
  status: string
  frequency: PlanKind | null
  occurance: DailyChoice | null
  start_date: string
  end_date: string | null
  start_time: string | null
  end_time: string | null
  day_of_the_week: number | null
  day_of_the_month: number | null
  actual_start_date: string | null
  actual_monthyear: string | null
  completion_date: string | null
  remarks: string | null
  form_data: unknown[] | null
  form_name: string | null
  file_details: EvidenceFile[] | null
  /** 1 if the work was handed over for this time only. */
  switch_task_flags: number | null
  tbl_kpi_additions_id: Id | null
  task_active: boolean | number | null
  subtask_active: boolean | number | null
}

/** Whether the work was handed over for this time only. Closing it then creates no next occurrence. */
export const isHandedOverOnce = ({ switch_task_flags }: Pick<Occurrence, 'switch_task_flags'>) =>
  Number(switch_task_flags) === 1

export const CLOSING_STATUSES = ['completed', 'abandoned', "couldn't completed"] as const
export type ClosingStatus = (typeof CLOSING_STATUSES)[number]

export const isClosed = (status: string) => (CLOSING_STATUSES as readonly string[]).includes(status)
