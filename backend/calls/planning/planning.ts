/*
 * Serves goals, their targets and actuals, strategies and a yearly report. Simple addresses go to
 * shared mechanisms, while calls on the values of a goal are built by `ofGoal` and `addPeriods`,
 * which take the table as an argument and so treat targets and actuals alike. Both look up the
 * goal with `visibleRow` before they read or add its values. The report filters the visible goals
 * and lets `reported` choose a year and a set of periods for each, then pair targets with actuals
 * line by line.
 */
import type { Call, Calls, Handler } from '../../engine/call'
import { present, presenter } from '../../engine/present'
import { checkRight, visibility, visibleRow, visibleRows } from '../../engine/scope'
import type { Row, Table } from '../../engine/table'
import { same } from '../../engine/values'
import { type Month, monthsOfYear, yearOf } from '../../mechanisms/performance/appraisal-year'
import { check } from '../../mechanisms/check'
import { list } from '../../mechanisms/list'
import { addWithId } from '../../mechanisms/plain'
import { addRow, changeRow, sentRows } from '../../mechanisms/write'
import { findTable } from '../../tables'

const goals = findTable('buisness_plan')
const targets = findTable('business_targets')
const actuals = findTable('business_actuals')

/** Goals with their targets and results, and the strategies for them. */
export const planningCalls: Calls = {
  'GET validate_objective/:name/:entity_id': check('objectives'),
  'GET validate_objective/:name/:id/:entity_id': check('objectives'),
  'GET validate_strategy/:name/:entity_id': check('strategys'),
  'GET validate_strategy/:name/:id/:entity_id': check('strategys'),
  'POST objectives': addWithId('objectives'),
  'POST strategys': addWithId('strategys'),

  'GET buisness_plan': list('buisness_plan', { proposed: 'uom_id kpi_type_id' }),
  'GET buisness_plan_filter': list('buisness_plan', {
    proposed: 'uom_id kpi_type_id',
    where: { active: true },
    by: 'goal=id kpi=kpi_type_id dept=department_id entity_id',
  }),
  'GET strategy_filter': list('set_strategys', {
    where: { active: true },
    by: 'goal=goal_ids strategy=strategys_id objective=objectives_id entity_id',
  }),

  'GET get_business_target_dataset': ofGoal(targets),
  'GET get_business_actual_dataset': ofGoal(actuals),
  'POST business_targets_multiple_insert': addPeriods(targets),
  'POST business_actuals_multiple_insert': addPeriods(actuals),
  'PUT bulk_update_business_actual': (call) => ({
    data: sentRows(actuals, call.body).map((sent) =>
      present(call.records, actuals, changeRow(call, actuals, sent.id, sent)),
    ),
  }),

  'GET get_business_reports': (call) => {
    const { query, records } = call
    // A parameter that is absent or starts with "no_" becomes an empty string, which switches its
    // filter off: `no_dept` gives '' and `3` stays "3".
    const asked = (name: string) => {
      const word = query.one(name) ?? ''
      return word.startsWith('no_') ? '' : word
    }
    // The entity skips `asked`, so goals are compared with it in any case, and it also decides the
    // order of the months.
    const entity = query.one('entity')
    const months = monthsOfYear(records, entity)
    return {
      data: visibleRows(call, goals)
        .filter(
          (goal) =>
            goal.active &&
            same(goal.entity_id, entity) &&
            (!asked('dept') || same(goal.department_id, asked('dept'))) &&
            (!asked('goal') || same(goal.id, asked('goal'))),
        )
        .flatMap((goal) => reported(call, goal, months, asked('year'))),
    }
  },
}

/** Returns the call for the values of a goal, sorted by year and month. */
function ofGoal(table: Table): Handler {
  return (call) => {
    // The months come from the entity of the goal itself, since this query names only the goal.
    const { id, entity_id } = visibleRow(call, goals, call.query.one('id'))
    const months = monthsOfYear(call.records, entity_id)
    const rows = call.records
      .holding(table.name, 'goal_id', id)
      .filter(({ active }) => active)
      .filter(visibility(call, table))
      .sort(
        (one, other) =>
          String(one.year).localeCompare(String(other.year)) || place(one, months) - place(other, months),
      )
    return { data: rows.map(presenter(call.records, table)) }
  }
}

/** Returns the position of a month or period in its year, to sort by. */
const place = ({ month }: Row, months: readonly Month[]) => {
  // Months rank by their index, other codes by the number after their first letter, so Q3 gives 3
  // and H2 gives 2. A code has to be one letter followed by digits for this to work.
  const index = months.findIndex(({ monthname }) => monthname === month)
  return index < 0 ? Number(String(month).slice(1)) : index
}

/**
 * Zero is not empty, so a result of 0 is still reported.
 */
const isEmpty = (value: unknown) => value === null || value === undefined || value === ''

/** Returns the call that adds values of goals, also for periods that already have some. */
function addPeriods(table: Table): Handler {
  return (call) => {
    // The right is checked before the body is read, so a user without it is refused whatever the
    // rows contain.
    checkRight(call, table, 'add_screen')
    const stored = sentRows(table, call.body).map((sent) => {
      // The result is not used; the call is there to stop rows for goals that the user can't see.
      visibleRow(call, goals, sent.goal_id)
      return addRow(call, table, sent)
    })
    return { data: stored.map((row) => present(call.records, table, row)) }
  }
}

/**
 * "Monthly" is left out on purpose of the lookup in `reported`: a period that is not a key here is
 * reported by month.
 */
const PERIODS: Record<string, string[]> = {
  Quarterly: ['Q1', 'Q2', 'Q3', 'Q4'],
  'Half-yearly': ['H1', 'H2'],
  Annual: ['Y1'],
}

/** Returns a line for each month or period of a goal, such as "Apr-Target-100" and "Apr-Actual-80". */
function reported(call: Call, goal: Row, months: readonly Month[], asked: string) {
  const { records, now } = call
  // The order of the tables matters, because the result is later taken apart as targets first and
  // actuals second.
  const ofYears = [targets, actuals].map((table) =>
    records
      .holding(table.name, 'goal_id', goal.id)
      .filter(({ active }) => active)
      .filter(visibility(call, table)),
  )
  const years = ofYears.flat().map(({ year }) => String(year))
  const current = yearOf(now, months)
  // A year that was asked for wins, then the current year if it has rows, then the latest one with
  // rows. With rows for 2023-24 and 2024-25 only, a request in 2025-26 reports 2024-25. Labels of
  // this form sort correctly as text.
  const year = asked || (years.includes(current) ? current : years.sort().at(-1))
  const [planned = [], reached = []] = ofYears.map((rows) => rows.filter((row) => row.year === year))

  // The first row decides, with targets before actuals, and the period of the goal counts only if
  // that row has no `monthly` flag or there are no rows.
  const byMonth = [...planned, ...reached][0]?.monthly ?? !PERIODS[String(goal.period)]
  const codes = [...planned, ...reached].map(({ month }) => String(month))
  // The first stored code picks the set, so a goal with a row for Q2 gets Q1 to Q4 even if its own
  // period says Annual. Without rows the period of the goal decides, and an unknown one gives no
  // lines.
  const periods = byMonth
    ? months.map(({ monthname }) => monthname)
    : (Object.values(PERIODS).find((one) => one.includes(codes[0] ?? '')) ??
      PERIODS[String(goal.period)] ??
      [])
  // Several rows may exist for one month. The last one with a value counts, so 20 followed by an
  // empty row still reports 20.
  const valueOf = (rows: Row[], month: string, field: string) =>
    String(rows.findLast((row) => row.month === month && !isEmpty(row[field]))?.[field] ?? '')
  // Periods without values get a line as well, such as "Apr-Target-", so a monthly goal has a line
  // for each month.
  return periods.map((month) => ({
    goal_id: goal.id,
    goal: goal.goal,
    result1: `${month}-Target-${valueOf(planned, month, 'value')}`,
    result2: `${month}-Actual-${valueOf(reached, month, 'actual_value')}`,
  }))
}
