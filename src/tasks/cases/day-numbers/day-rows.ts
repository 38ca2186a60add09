import { dayjs, STORED_DATE } from '@/kit/values/dates'
import { toIds, type Id } from '@/kit/values/ids'

/** A saved task of a checklist. Its date and time are lists with one entry. */
export interface StoredTask {
  id: Id
  name: string
  assignes: Id[] | null
  noof_minutes: number | null
  day_no: number | null
  start_date: string[] | string | null
  start_time: string[] | string | null
  subtask_status: boolean | number | null
}

/** A task that is due on a numbered day of the case. The case starts on day 1. */
export interface DayRow {
  task_id: Id
  name: string
  hasSubtasks: boolean
  assignes: Id[]
  noof_minutes: number | null
  day_no: number | null
  start_date: string | null
  start_time: string | null
}

const only = (value: string[] | string | null) => [value].flat()[0] ?? null

export const dayRow = (task: StoredTask): DayRow => ({
  task_id: task.id,
  name: task.name,
  hasSubtasks: Number(task.subtask_status) === 1,
  assignes: toIds(task.assignes),
  noof_minutes: task.noof_minutes,
  day_no: task.day_no,
  start_date: only(task.start_date),
  start_time: only(task.start_time)?.slice(0, 5) ?? null,
})

/** Returns the date of a numbered day. Without a number, it is the day on which the case starts. */
export const dateOfDay = (start: string, day_no: DayRow['day_no'] | string) =>
  dayjs(start)
    .add((Number(day_no) || 1) - 1, 'day')
    .format(STORED_DATE)
