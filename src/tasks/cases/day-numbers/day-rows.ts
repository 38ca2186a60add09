import { dayjs, STORED_DATE } from '@/kit/values/dates'
import { toIds, type Id } from '@/kit/values/ids'

/** A task of a checklist as it is stored; its plan holds lists with one entry. */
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

/** A task that falls on a day of the case, the first being that on which it starts. */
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

/** The date of a row once the case has a start; without a number it is the first day. */
export const dateOfDay = (start: string, day_no: DayRow['day_no'] | string) =>
  dayjs(start)
    .add((Number(day_no) || 1) - 1, 'day')
    .format(STORED_DATE)
