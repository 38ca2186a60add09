import { addDays, toDay, toMoment } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { same, toIds } from '../../engine/values'

type Fields = Record<string, unknown>

/** Frequencies whose plans name the dates. All others repeat by weekday, by day of the month or every day. */
const DATED = new Set(['Quarterly', 'Half Yearly', 'Custom Date', 'Annual'])

/** Whether the assignee has not closed the work yet. */
export const isOpen = ({ status }: Row) => status === 'assigned' || status === 'reassigned'

interface First {
  holder?: Row
  /** What the holder has already had of the work. */
  had?: readonly Row[]
  since?: Date
}

/**
 * Returns when planned work is first due, as fields of an occurrence: at the first time that is not over and
 * that its holder has not had. Returns undefined if there is none.
 */
export function firstDue(
  records: Records,
  plan: Fields,
  { holder, had = [], since = records.now }: First = {},
): Fields | undefined {
  const { frequency, occurance } = plan
  if (!frequency) return undefined
  const several = isSeveral(plan)
  const isFree = ({ start_date, start_time, end_time }: Fields) =>
    `${String(start_date)} ${String(end_time ?? start_time ?? '24')}` >= toMoment(since) &&
    !had.some((row) => row.start_date === start_date && (!several || row.start_time === start_time))
  if (DATED.has(String(frequency))) {
    const times = texts(plan.start_date).map((day, place) => ({
      frequency,
      ...timesAt(plan, place),
      start_date: workingDay(records, day, holder),
      end_date: day,
      actual_start_date: day,
    }))
    // If all dates have passed, new holders begin with the first one.
    return times.find(isFree) ?? (had.length ? undefined : times[0])
  }

  // 63 days are enough to reach the next 31st.
  const dates = Array.from({ length: 63 }, (_, ahead) => addDays(since, ahead)).filter(dueOn(plan))
  for (const date of dates) {
    const day = toDay(date)
    const start_date = workingDay(records, day, holder)
    for (const place of several ? texts(plan.start_time).keys() : [0]) {
      const due = { frequency, ...timesAt(plan, place), start_date }
      if (!isFree(due)) continue
      if (frequency === 'Weekly')
        return { ...due, day_of_the_week: date.getDay() + 1, actual_start_date: day }
      if (frequency === 'Monthly') return { ...due, ...placeInMonth(date, toIds(plan.day_of_the_month)) }
      return { ...due, occurance }
    }
  }
  return undefined
}

/** Whether work is due several times a day. */
const isSeveral = ({ frequency, occurance }: Fields) => frequency === 'Daily' && occurance !== 'Once'

/** Returns a function that checks whether planned work is due on a date. */
export function dueOn(plan: Fields): (date: Date) => boolean {
  const { frequency } = plan
  if (!frequency) return () => false
  if (DATED.has(String(frequency))) {
    const days = texts(plan.start_date)
    return (date) => days.includes(toDay(date))
  }
  const chosen = toIds(frequency === 'Weekly' ? plan.day_of_the_week : plan.day_of_the_month)
  if (frequency === 'Weekly') return (date) => chosen.includes(date.getDay() + 1)
  return (date) => frequency !== 'Monthly' || placeInMonth(date, chosen) !== undefined
}

/**
 * Returns the planned day and its month if monthly work is due on a date. Days that a month lacks are due on
 * the first of the next one.
 */
function placeInMonth(date: Date, chosen: readonly number[]): Fields | undefined {
  const place = (day_of_the_month: number, month: Date) => ({
    day_of_the_month,
    actual_monthyear: toDay(month).slice(0, 7),
  })
  if (chosen.includes(date.getDate())) return place(date.getDate(), date)
  const lastOfMonth = addDays(date, -1)
  const day = Math.max(...chosen)
  return date.getDate() === 1 && day > lastOfMonth.getDate() ? place(day, lastOfMonth) : undefined
}

/** Assigns a task or subtask to all responsible users who have no open work of it. */
export function startWork(records: Records, task: Row, subtask?: Row, since?: Date): Row[] {
  const work = subtask ?? task
  if (work.active === false || task.active === false) return []
  return responsible(records, task, work)
    .map((id) => ({ users_id: id, had: workOf(records, id, task.id, subtask?.id) }))
    .filter(({ had }) => !had.some(isOpen))
    .flatMap(({ users_id, had }) => {
      const due = firstDue(records, work, { holder: records.get('users', users_id), had, since })
      if (!due) return []
      return records.insert('assigned_tasks', {
        users_id,
        checklist_tasks_id: task.id,
        checklist_subtasks_id: subtask?.id ?? null,
        entity_id: task.entity_id,
        status: 'assigned',
        tbl_kpi_additions_id: toIds(work.tbl_kpi_additions_id)[0] ?? null,
        ...due,
      })
    })
}

/** Returns what a user has had of a task or subtask. */
export const workOf = (records: Records, user: unknown, task: unknown, subtask: unknown = null): Row[] =>
  records
    .holding('assigned_tasks', 'checklist_tasks_id', task)
    .filter((row) => same(row.users_id, user) && same(row.checklist_subtasks_id, subtask))

/** Returns who is responsible for a task: its assignees or, in a checklist by role, the checklist's. */
export function responsible(records: Records, task: Row, work: Row): number[] {
  const own = toIds(work.assignes)
  if (own.length) return own
  const checklist = records.get('chcklistmasters', task.checklist_id)
  return checklist?.templatename === 'responsibility' ? toIds(checklist.assignees) : []
}

const texts = (value: unknown) => [value ?? []].flat().map(String)

/** Returns a time with its seconds: "09:30:00" for "9:30". */
export const fullTime = (time: unknown) =>
  /^\d\d?:\d\d$/.test(String(time)) ? `${String(time).padStart(5, '0')}:00` : (time ?? null)

/**
 * Returns the start and end time for one of the plan's dates. Work that is due several times a day has no end
 * time: if its plan still has one, it is left from an earlier frequency.
 */
export const timesAt = (plan: Fields, place: number) => ({
  start_time: fullTime(texts(plan.start_time)[place]),
  end_time: isSeveral(plan) ? null : fullTime(texts(plan.end_time)[place]),
})

const DAYS_OF_A_YEAR = 366

/** Returns the first working day in the assignee's branch, starting with `day`. */
export function workingDay(records: Records, day: string, holder?: Row): string {
  // Only the rows of the assignee's branch count. If there are none, all rows do.
  const own = (table: string, field: string) => {
    const rows = records
      .where(table, { active: true })
      .filter(({ entity_id }) => !entity_id || same(entity_id, holder?.entity_id))
    const named = rows.filter((row) => same(row[field], holder?.branch_id))
    return named.length ? named : rows
  }
  const holidays = own('holiday', 'branch')
  const weekOffs = own('weekoff', 'branch_id')
  const isOff = (date: Date) =>
    holidays.some(
      ({ from_date, to_date }) => String(from_date) <= toDay(date) && toDay(date) <= String(to_date),
    ) || weekOffs.some(({ day_of_the_week }) => same(day_of_the_week, date.getDay() + 1))
  const first = new Date(`${day}T00:00:00`)
  for (let ahead = 0; ahead < DAYS_OF_A_YEAR; ahead++) {
    const date = addDays(first, ahead)
    if (!isOff(date)) return toDay(date)
  }
  return day
}
