import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { same, toIds } from '../../engine/values'

type Fields = Record<string, unknown>

/** Frequencies whose plans name the dates. All others repeat by weekday, by day of the month or every day. */
const DATED = new Set(['Quarterly', 'Half Yearly', 'Custom Date', 'Annual'])

/** Whether the assignee has not closed the work yet. */
export const isOpen = ({ status }: Row) => status === 'assigned' || status === 'reassigned'

/** Returns when planned work is first due, as fields of an occurrence, or undefined without a plan. */
export function firstDue(records: Records, plan: Fields, holder?: Row): Fields | undefined {
  const { frequency, occurance } = plan
  if (!frequency) return undefined
  const today = toDay(records.now)
  if (DATED.has(String(frequency))) {
    const days = texts(plan.start_date)
    const place = Math.max(
      days.findIndex((day) => day >= today),
      0,
    )
    const day = days[place]
    if (!day) return undefined
    const start_date = workingDay(records, day, holder)
    return { frequency, ...timesAt(plan, place), start_date, end_date: day, actual_start_date: day }
  }

  // 63 days are enough to reach the next 31st.
  const date = Array.from({ length: 63 }, (_, ahead) => addDays(records.now, ahead)).find(dueOn(plan))
  if (!date) return undefined
  const day = toDay(date)
  const due = { frequency, ...timesAt(plan, 0), start_date: workingDay(records, day, holder) }
  if (frequency === 'Weekly') return { ...due, day_of_the_week: date.getDay() + 1, actual_start_date: day }
  if (frequency === 'Monthly')
    return { ...due, day_of_the_month: date.getDate(), actual_monthyear: day.slice(0, 7) }
  return { ...due, occurance }
}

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
  return (date) => frequency !== 'Monthly' || chosen.includes(date.getDate())
}

/** Assigns a task or subtask to all responsible users who do not have it yet. */
export function startWork(records: Records, task: Row, subtask?: Row): Row[] {
  const work = subtask ?? task
  if (work.active === false || task.active === false) return []
  const held = records
    .holding('assigned_tasks', 'checklist_tasks_id', task.id)
    .filter((row) => isOpen(row) && same(row.checklist_subtasks_id, subtask?.id ?? null))
    .map(({ users_id }) => Number(users_id))
  return responsible(records, task, work)
    .filter((id) => !held.includes(id))
    .flatMap((users_id) => {
      const due = firstDue(records, work, records.get('users', users_id))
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
export const timesAt = ({ frequency, occurance, start_time, end_time }: Fields, place: number) => ({
  start_time: fullTime(texts(start_time)[place]),
  end_time: frequency === 'Daily' && occurance !== 'Once' ? null : fullTime(texts(end_time)[place]),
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
