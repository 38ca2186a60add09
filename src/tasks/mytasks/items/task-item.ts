import { session } from '@/frame/session/session'
import type { EvidenceFile } from '@/kit/answers/use-evidence'
import { readTimeStamp } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import type { DailyChoice, PlanKind } from '../../plan/plan'

/** Work of one person on one date, as the back end lists it. */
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
  /** 1 when the work was handed over for this time only. */
  switch_task_flags: number | null
  tbl_kpi_additions_id: Id | null
  task_active: boolean | number | null
  subtask_active: boolean | number | null
}

/** Whether work came to its holder for one time only: it leads to no other date. */
export const cameForOnce = ({ switch_task_flags }: Pick<Occurrence, 'switch_task_flags'>) =>
  Number(switch_task_flags) === 1

/** The same as cards, panes and lists of My Tasks have it. */
export interface TaskItem extends Omit<
  Occurrence,
  'checklist_tasks_id' | 'checklist_subtasks_id' | 'status' | 'completion_date'
> {
  sno: number
  /** The first day of the list that holds it, "noDate" for everything there ever was. */
  listed_from: string
  task_id: Id
  subtask_id: Id | null
  Status: string
  completion_date: string
  completed_by_status: 0
  /** The action chosen on its card. */
  chip_select: string | null
  project_flag: 'CHCK'
  project_type: 'NonCaseBased'
}

export function toTaskItem(occurrence: Occurrence, index: number, listed_from = 'noDate'): TaskItem {
  const { checklist_tasks_id, checklist_subtasks_id, status, completion_date, ...same } = occurrence
  return {
    ...same,
    sno: index + 1,
    listed_from,
    task_id: checklist_tasks_id,
    subtask_id: checklist_subtasks_id,
    Status: status,
    completion_date: readTimeStamp(completion_date)?.format('DD-MM-YYYY HH:mm:ss') ?? '-',
    completed_by_status: 0,
    chip_select: null,
    project_flag: 'CHCK',
    project_type: 'NonCaseBased',
  }
}

/** What people call the work: the subtask, or else the task. */
export const nameOfItem = ({ subtask_name, task_name }: Pick<TaskItem, 'subtask_name' | 'task_name'>) =>
  subtask_name || task_name

/** Handed over, it may still stand in the list from which it went. */
export const isMine = ({ users_id }: Pick<TaskItem, 'users_id'>) => sameId(users_id, session.text('USER_ID'))

/** The comment belongs to the item itself: it is still there when another pane or card shows it. */
export const comment = (item: { remarks: string | null }, text: string | null) => void (item.remarks = text)
