import { dayjs, STORED_DATE, STORED_MOMENT, today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'

/** A task of a case that can be marked as done. */
export interface TickedRow {
  id: Id
  isMarked: boolean
  /** Whether the task was already closed. */
  isStored?: boolean
  /** The day on which the task was done. */
  completion_date: string | null
  expected_date: string | null
  expected_time: string | null
}

export interface ClosingWrite<Row> {
  row: Row
  /** "YYYY-MM-DD HH:mm:ss". */
  completion_date: string
}

export interface ShiftWrite<Row> {
  row: Row
  /** The late task. */
  by: Row
  expected_date: string
  expected_time: string
}

interface SavePlan<Row> {
  status: 'In Progress' | 'Completed'
  closings: ClosingWrite<Row>[]
  shifts: ShiftWrite<Row>[]
}

/**
 * Returns what to save: newly marked tasks are closed at the given time of day, and late ones move the open
 * tasks below them, up to the next closed task. Returns null if nothing is marked or a marked task has no
 * date.
 */
export function savePlan<Row extends TickedRow>(
  rows: readonly Row[],
  time: string,
  shifts: boolean,
): SavePlan<Row> | null {
  const marked = rows.filter(({ isMarked }) => isMarked)
  const closed = marked.filter(({ isStored }) => !isStored)
  const isDone = rows.length > 0 && marked.length === rows.length
  // If all tasks are done, the case is completed even if none of them has just been marked.
  if (closed.length === 0 && !isDone) return null
  if (closed.some(({ completion_date }) => !completion_date)) return null

  const plan: SavePlan<Row> = { status: isDone ? 'Completed' : 'In Progress', closings: [], shifts: [] }
  /** The nearest closed task above the row and its delay in minutes. Null unless it was just closed late. */
  let late: { by: Row; delay: number } | null = null
  for (const row of rows) {
    const { expected_date, expected_time } = row
    const expected = expected_date && expected_time ? dayjs(`${expected_date} ${expected_time}`) : null
    if (row.isStored) late = null
    else if (row.isMarked) {
      // Work of an earlier day was done by its due time, unless a later day is entered.
      const isOnDay = row.completion_date === expected?.format(STORED_DATE) && row.completion_date! < today()
      const wasOnTime = shifts && isOnDay
      const completion_date = wasOnTime ? expected!.format(STORED_MOMENT) : `${row.completion_date} ${time}`
      plan.closings.push({ row, completion_date })
      const seconds = expected ? dayjs(completion_date, STORED_MOMENT).diff(expected, 'second') : -1
      late = seconds < 0 || wasOnTime ? null : { by: row, delay: Math.trunc(seconds / 60) }
    } else if (shifts && expected && late) {
      const moved = expected.add(late.delay, 'minute')
      plan.shifts.push({
        row,
        by: late.by,
        expected_date: moved.format(STORED_DATE),
        expected_time: moved.format('HH:mm:ss'),
      })
    }
  }
  return plan
}
