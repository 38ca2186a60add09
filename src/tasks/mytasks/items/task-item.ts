import { session } from '@/frame/session/session'
import { readTimeStamp } from '@/kit/values/dates'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import { isClosed, type Occurrence } from '../../plan/occurrence'

/** An occurrence as the cards, panes and lists of My Tasks use it. */
export interface TaskItem extends Omit<
  Occurrence,
  'checklist_tasks_id' | 'checklist_subtasks_id' | 'status' | 'completion_date'
> {
  sno: number
  /** The first day of the list that contains it, or "noDate" for all work ever assigned. */
  listed_from: string
  task_id: Id
  subtask_id: Id | null
  Status: string
  completion_date: string
  completed_by_status: 0
  /** The action chosen on the card. */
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

/** Returns the name of the subtask or, without one, of the task. */
export const nameOfItem = ({ subtask_name, task_name }: Pick<TaskItem, 'subtask_name' | 'task_name'>) =>
  subtask_name || task_name

/** Whether the work is a subtask whose task has been deleted. It then has no next date either. */
export const endsWithTask = ({ subtask_id, task_active }: Pick<TaskItem, 'subtask_id' | 'task_active'>) =>
  !isBlank(subtask_id) && isOff(task_active)

/** Whether the work is the user's own. After a hand-over, it may still be in the user's list. */
export const isMine = ({ users_id }: Pick<TaskItem, 'users_id'>) => sameId(users_id, session.text('USER_ID'))

/** Whether work is open and with this person. After a hand-over, the previous holder may still list it. */
export const isOpenOf =
  (user: Id) =>
  ({ Status, users_id }: Pick<TaskItem, 'Status' | 'users_id'>) =>
    Status === 'assigned' || (!isClosed(Status) && sameId(users_id, user))

/** Sets the comment of an item. It is kept in the item, so that other panes and cards show it too. */
export const comment = (item: { remarks: string | null }, text: string | null) => void (item.remarks = text)
