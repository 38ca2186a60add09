/*
 * Turns assigned work into counts, percentages and scores. Each handler starts from `work`, which
 * narrows the rows by people, period and the filters of the request, and most then split them by
 * person, task or month with `groups` and `months`. The tests `isDone`, `lateAt` and `onTimeAt`
 * rate each part. Open work becomes late as the clock of the call moves on, so the same rows can
 * give other figures later.
 */
import type { Call, Calls, Handler } from '../../engine/call'
import { toMoment } from '../../engine/dates'
import { filterRows, inPeriod, readKeys } from '../../engine/filters'
import { visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { toBoolean } from '../../engine/values'
import { isOpen } from '../../mechanisms/tasks/first-work'
import { findTable } from '../../tables'
import { askedPeople } from './task-reports'

const occurrences = findTable('assigned_tasks')
/**
 * People and period are missing here because `work` applies them itself before it calls
 * `filterRows`.
 */
const KEYS = readKeys('status entity_id')

type Test = (row: Row) => boolean

/** Figures on how the people asked for have done their tasks in a period. */
export const taskPerformanceCalls: Calls = {
  'GET assigned_tasks_Assigned_count': countOf(() => () => true),
  'GET assigned_tasks_completed_count': countOf(() => isDone),
  'GET assigned_tasks_pending_count': countOf(() => isOpen),
  'GET assigned_tasks_Delayed_count': countOf(({ now }) => lateAt(now)),

  'GET assigned_tasks_employee_performance_report/filter': (call) => {
    const { records, now } = call
    return {
      data: groups(work(call), ({ users_id }) => users_id).map(([id, rows]) => {
        const user = records.get('users', id)
        const department = records.get('department', user?.department_id)
        const checklists = rows.map(
          (row) => records.get('chcklist_tasks', row.checklist_tasks_id)?.checklist_id,
        )
        // The counts below overlap and need not add up to the total: open work past its end time
        // is in both `yettocomplete` and `task_delayed`.
        const number = (test: Test) => rows.filter(test).length
        return {
          dept_id: department?.id ?? null,
          department_name: department?.name ?? null,
          assignedto: user?.name ?? null,
          assignedId: id,
          total_checklist_assigned: new Set(checklists).size,
          total_task_assigned: rows.length,
          taskscompleted: number(isDone),
          yettocomplete: number(isOpen),
          ontime: number(onTimeAt(now)),
          task_delayed: number(lateAt(now)),
          reassigned: number(({ status }) => status === 'reassigned'),
          cantcompleted: number(({ status }) => status === "couldn't completed"),
          completed_percentage: share(rows, isDone),
          discipline_percentage: share(rows.filter(isDone), onTimeAt(now)),
          compliance_percentage: compliance(rows, now),
        }
      }),
    }
  },
  // Returns a row per month and person. `compliance_percentage` is that of all people in the month.
  'GET assigned_tasks_employee_performance_report': (call) => ({
    data: months(work(call)).flatMap(([mnth, rows]) => {
      const compliance_percentage = compliance(rows, call.now)
      // A person who completed nothing in the month has no scores to average and gets null, which
      // is not the same as a score of 0.
      return groups(rows, ({ users_id }) => users_id).map(([id, own]) => ({
        mnth,
        compliance_percentage,
        name: call.records.get('users', id)?.name ?? null,
        score: average(own.filter(isDone).map(scoreOf)),
      }))
    }),
  }),
  'GET assigned_tasks_empl_perform_line_chart': (call) => ({
    data: months(work(call)).map(([mnth, rows]) => ({
      mnth,
      compliance_percentage: compliance(rows, call.now),
      completed_percentage: share(rows, isDone),
    })),
  }),
  'GET assigned_tasks_employee_performance_task': (call) => ({
    data: groups(work(call), ({ checklist_tasks_id }) => checklist_tasks_id).map(([id, rows]) => ({
      task_name: call.records.get('chcklist_tasks', id)?.name ?? null,
      compliance_percentage: compliance(rows, call.now),
    })),
  }),
}

/** Returns the assigned work that matches the request. */
function work(call: Call): Row[] {
  const { records, query } = call
  const people = askedPeople(call)
  const isAsked = inPeriod(query)
  // A row without an `active` field counts as active. The user id is turned into a number because
  // `people` is a set and does not match 4 with '4'.
  const own = visibleRows(call, occurrences).filter(
    ({ active, users_id, start_date }) =>
      active !== false && people.has(Number(users_id)) && isAsked(start_date),
  )
  return filterRows(records, occurrences, own, query, KEYS)
}

/**
 * Takes a function of the call instead of a finished test, since lateness needs the time of each
 * request. The count is returned as the only item of an array.
 */
function countOf(testFor: (call: Call) => Test): Handler {
  return (call) => ({ data: [work(call).filter(testFor(call)).length] })
}

const isDone: Test = ({ status }) => status === 'completed'

/** Whether work was closed late, or is still open after its time. */
const lateAt =
  (now: Date): Test =>
  (row) =>
    isOpen(row)
      ? `${String(row.start_date)} ${String(row.end_time ?? '23:59:59')}` < toMoment(now)
      : toBoolean(row.delayed) || Number(row.time_taken_to_close) > 0

/**
 * Work closed as "couldn't completed" is never on time, even if nothing marks it as late, so it
 * lowers the compliance figure.
 */
const onTimeAt =
  (now: Date): Test =>
  (row) =>
    isDone(row) && !lateAt(now)(row)

/** Returns the percentage done on time of all work that is closed or overdue. */
const compliance = (rows: Row[], now: Date) =>
  share(
    rows.filter((row) => !isOpen(row) || lateAt(now)(row)),
    onTimeAt(now),
  )

/** Returns the percentage of rows that pass the test, or null if there are no rows. */
const share = (rows: Row[], test: Test) => average(rows.map((row) => (test(row) ? 100 : 0)))

/**
 * Rounds to two decimals: one pass in three rows gives 100 / 3, then 3333 after scaling and
 * rounding, and so 33.33. An empty list gives null, which avoids dividing by zero.
 */
export const average = (values: number[]) =>
  values.length
    ? Math.round((values.reduce((sum, value) => sum + value, 0) / values.length) * 100) / 100
    : null

/** Returns the score by slab. Work outside all slabs is scored by whether it was on time. */
export const scoreOf = ({ slab_flag, with_slab, without_slab }: Row) =>
  Number((toBoolean(slab_flag) ? with_slab : null) ?? without_slab) || 0

/**
 * Groups stand in the order in which their keys first appear, and rows keep their order within
 * them. Keys are compared as in a Map, without conversion, so 4 and '4' would form two groups.
 */
export function groups(rows: Row[], keyOf: (row: Row) => unknown): [key: unknown, rows: Row[]][] {
  const found = new Map<unknown, Row[]>()
  for (const row of rows) {
    const group = found.get(keyOf(row))
    if (group) group.push(row)
    else found.set(keyOf(row), [row])
  }
  return [...found]
}

/** Groups rows by month, the earliest first, under names like "March 2026". */
export const months = (rows: Row[], day = 'start_date'): [name: string, rows: Row[]][] =>
  groups(rows, (row) => String(row[day]).slice(0, 7))
    .sort(([a], [b]) => String(a).localeCompare(String(b)))
    .map(([month, own]) => [MONTH.format(new Date(`${String(month)}-01T00:00:00`)), own])

/**
 * Formats in local time, which fits the dates that `months` builds: a text with a time but no zone
 * is read as local, so the first of a month cannot slip into the month before.
 */
const MONTH = new Intl.DateTimeFormat('en', { month: 'long', year: 'numeric' })
