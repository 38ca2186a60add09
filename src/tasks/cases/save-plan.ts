import { dayjs, STORED_DATE, STORED_MOMENT } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'

/** A task of a case while its people tick it off. */
export interface TickedRow {
  id: Id
  isMarked: boolean
  /** The day on which it was done. */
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
  expected_date: string
  expected_time: string
}

interface SavePlan<Row> {
  status: 'In Progress' | 'Completed'
  closings: ClosingWrite<Row>[]
  shifts: ShiftWrite<Row>[]
}

/**
 * What a save writes: the marked rows are closed at a time of day, and what is late moves the open rows below it. Null
 * while nothing is marked, or a marked row has no day.
 */
export function savePlan<Row extends TickedRow>(
  rows: readonly Row[],
  time: string,
  shifts: boolean,
): SavePlan<Row> | null {
  const marked = rows.filter(({ isMarked }) => isMarked)
  if (marked.length === 0 || marked.some(({ completion_date }) => !completion_date)) return null

  const plan: SavePlan<Row> = {
    status: marked.length === rows.length ? 'Completed' : 'In Progress',
    closings: [],
    shifts: [],
  }
  /** Minutes by which the last marked row was late. */
  let delay: number | null = null
  for (const row of rows) {
    const { expected_date, expected_time } = row
    const expected = expected_date && expected_time ? dayjs(`${expected_date} ${expected_time}`) : null
    if (row.isMarked) {
      const completion_date = `${row.completion_date} ${time}`
      plan.closings.push({ row, completion_date })
      delay = expected && Math.trunc(dayjs(completion_date, STORED_MOMENT).diff(expected, 'second') / 60)
      if (expected && dayjs(completion_date, STORED_MOMENT).isBefore(expected)) delay = null
    } else if (shifts && expected && delay !== null) {
      const moved = expected.add(delay, 'minute')
      plan.shifts.push({
        row,
        expected_date: moved.format(STORED_DATE),
        expected_time: moved.format('HH:mm:ss'),
      })
    }
  }
  return plan
}
