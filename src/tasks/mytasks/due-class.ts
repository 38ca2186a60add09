import { readTimeStamp, STORED_DATE, STORED_MOMENT } from '@/kit/values/dates'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { fullTime } from '@/kit/values/time-of-day'
import { PLAN_KINDS } from '../plan/plan'

/** The three lists of open work. */
export type DueList = 'Today' | 'Delay' | 'Upcoming'

export type TaskClass =
  | 'abandoned'
  | "couldn't completed"
  | 'completed'
  | 'Today Task'
  | 'Delay Task'
  | 'Upcoming Task'
  /** Work without a plan, which is in none of the three lists. */
  | 'Assigned'

export interface ClassedTask {
  Status: string
  frequency: string | null
  occurance?: string | null
  start_date: string
  end_time: string | null
}

/** Whether the whole day counts as on time, because the work is due several times a day. */
export const takesWholeDay = ({ frequency, occurance }: Pick<ClassedTask, 'frequency' | 'occurance'>) =>
  frequency === 'Daily' && occurance !== 'Once'

/** Returns the class of a task. `now` is given as "YYYY-MM-DD HH:mm:ss". */
export function classOfTask(task: ClassedTask, now: string): TaskClass {
  const { Status, frequency, start_date, end_time } = task
  if (Status === 'abandoned' || Status === "couldn't completed") return Status
  if (!(PLAN_KINDS as readonly unknown[]).includes(frequency)) return 'Assigned'
  if (Status === 'completed') return Status

  const [today = '', time = ''] = now.split(' ')
  if (start_date !== today) return start_date < today ? 'Delay Task' : 'Upcoming Task'
  // Work that is due several times a day is only late on the next day.
  const hasDeadline = end_time && !takesWholeDay(task)
  return hasDeadline && time > `${fullTime(end_time)!.slice(0, 5)}:00` ? 'Delay Task' : 'Today Task'
}

interface CaseRow {
  checklist_tasks_id: Id
  checklist_subtasks_id: Id | null
  status: string
}

export interface ClassedCaseTask {
  checklist_subtasks_id: Id | null
  dependent_on: Id | null
  get_dependent_data_list: CaseRow[] | null
  expected_date: string | null
  expected_time: string | null
}

/** Returns the open tasks of a case that have to be done before the given one. */
export function openBefore<Row extends CaseRow>(
  { dependent_on, checklist_subtasks_id }: Pick<ClassedCaseTask, 'dependent_on' | 'checklist_subtasks_id'>,
  rows: readonly Row[],
): Row[] {
  if (isBlank(dependent_on) || sameId(dependent_on, 0)) return []
  const field = isBlank(checklist_subtasks_id) ? 'checklist_tasks_id' : 'checklist_subtasks_id'
  return rows.filter((row) => sameId(row[field], dependent_on) && row.status !== 'completed')
}

/** Whether everything that a case task depends on is done. */
export const mayClose = (task: ClassedCaseTask) =>
  openBefore(task, task.get_dependent_data_list ?? []).length === 0

export function listOfCaseTask({ expected_date, expected_time }: ClassedCaseTask, now: string): DueList {
  const date = readTimeStamp(expected_date)?.format(STORED_DATE)
  if (!date || !expected_time) return 'Delay'
  const [today = '', time = ''] = now.split(' ')
  if (date !== today) return date < today ? 'Delay' : 'Upcoming'
  return time < fullTime(expected_time)! ? 'Today' : 'Delay'
}

export function listOfTicket(
  { excepted_close_date }: { excepted_close_date: string | null },
  now: string,
): DueList {
  const due = readTimeStamp(excepted_close_date)?.format(STORED_MOMENT)
  if (!due) return 'Today'
  if (now > due) return 'Delay'
  return due.slice(0, 10) > now.slice(0, 10) ? 'Upcoming' : 'Today'
}
