/*
 * Reads and changes the targets of employees on their KPIs, and reads targets next to results by
 * month or by day. The lists start from assigned KPIs: `withTargets` finds the targets of each one
 * and `withTarget` writes them into the row, with their levels unless a bare list is asked for.
 * `withActuals` and `daysWithActuals` instead show the base level beside what was achieved. A
 * target without `effective_to` is the current one throughout, and rows are replaced by setting
 * `active` to false, not by deleting them.
 */
import type { Call, Calls } from '../../engine/call'
import { fullName } from '../../engine/people'
import type { Records } from '../../engine/records'
import { visibility, visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toIds, words } from '../../engine/values'
import { monthField, monthsOfYear } from '../../mechanisms/performance/appraisal-year'
import { bulk } from '../../mechanisms/bulk'
import { change } from '../../mechanisms/change'
import { list, question } from '../../mechanisms/list'
import { addRow, sentRows } from '../../mechanisms/write'
import { findTable } from '../../tables'

const headers = findTable('set_target')
const expected = findTable('expected_target')

const ASSIGNED = `department_id subdepartment_id employee_id kpi_id effective_from employee_no emp_full_name
  department_name subdepartment_name kpi_name_with_code kpi_uom_name`
const OF_TARGET = `emp_id employee_name employee_ref_no vr_set_target_id vr_set_target_frequency
  vr_set_target_effective_from vr_set_target_effective_to vr_set_target_last_date vr_set_target_year
  vr_set_actual_last_date custom_month vr_monthly_target_dataset vr_daily_target_dataset`

/**
 * Both readers share the table, the condition and the filters, and differ just in the fields they
 * answer with.
 */
const assigned = (answers: string) =>
  list('employee_kpis', {
    where: { active: true },
    by: 'department_id subdepartment_id employee_id kpi_id checked entity_id',
    answers,
  })
const readAssigned = assigned(ASSIGNED)
/** Reads assigned KPIs with empty fields for their targets, which `withTarget` fills in. */
const readForTargets = assigned(`${ASSIGNED} ${OF_TARGET}`)

/** Targets and results of employees on their KPIs. */
export const targetCalls: Calls = {
  // The landing page lists all targets without their levels, which are only read when a target is opened.
  'GET set_target_filter_kpi_year_landing': (call) => withTargets(call, true),
  'GET employee_target_filter_kpi_year': (call) => withTargets(call),
  'POST employee_target_filter_kpi_year_multi': (call) => withTargets(call),
  'GET multiple_employee_target_filter_kpi_year_edit': (call) => withTargets(call),
  'GET employee_kpis_multi_filter_kpi': (call) => withTargets(call),
  'POST employee_kpis_multi_filter_kpi_target': readAssigned,

  'POST set_target': (call) => ({ data: addRow(call, headers, call.body) }),
  'POST set_target_multiple_insert': (call) => ({
    data: sentRows(headers, call.body).map((header) => addRow(call, headers, header)),
  }),
  // These changes replace earlier ones for the same employee, KPI and year.
  'POST expected_target_multiple_insert': (call) => {
    const rows = sentRows(expected, call.body)
    // Joining the values as text makes an id sent as "7" match a stored 7: both give a key such as
    // "7 2 2025-26".
    const keyOf = (row: Record<string, unknown>) => `${row.emp_id} ${row.kpi_id} ${row.year}`
    const sent = new Set(rows.map(keyOf))
    // Earlier changes are switched off before the new rows are added. The other way round, the new
    // rows would match their own keys and be switched off too. Several sent rows with one key,
    // such as one per period, all stay active.
    for (const row of call.records.all('expected_target'))
      if (row.active && sent.has(keyOf(row)))
        call.records.update('expected_target', row.id, { active: false })
    return { data: rows.map((row) => ({ id: addRow(call, expected, row).id })) }
  },

  'GET get_load_targets_actuals': (call) => {
    const { records, query } = call
    const year = query.one('active_year')
    const people = toIds([...query.list('props_employeeId'), ...query.list('emp_id')])
    // No KPIs in the request means all KPIs of these people, whereas no people means no rows.
    const kpis = toIds(query.list('props_kpiId'))
    const rows = visibleRows(call, findTable('employee_kpis')).filter(
      (row) =>
        row.active &&
        row.checked &&
        people.includes(Number(row.employee_id)) &&
        (!kpis.length || kpis.includes(Number(row.kpi_id))) &&
        same(row.entity_id, query.one('entity_id')),
    )
    // The reply depends on how the request names people: with `emp_id` the fields for several
    // employees are left out, otherwise the field for one. With proposals switched on, nothing is
    // left out.
    const unsent = call.withProposals ? [] : query.one('emp_id') ? ONLY_FOR_SEVERAL : ONLY_FOR_ONE
    // `self_rating` does not carry the ratings themselves. It lists the employee, KPI and period
    // for which one has been entered.
    return {
      data: rows.map((row) => without(unsent, withActuals(call, row, year))),
      self_rating: records
        .where('emp_appraisal_details', { year, active: true })
        .filter(visibility(call, findTable('emp_appraisal_details')))
        .filter(({ emp_id, self_rating }) => people.includes(Number(emp_id)) && self_rating)
        .map(({ emp_id, kpi_id, app_flag }) => ({ emp_id, kpi_id, app_flag })),
    }
  },
  'GET get_load_Daily_targets_actuals': (call) => ({ daily_target: daysWithActuals(call) }),
  'GET updatefalse_daily_actual_multiple': (call) => {
    const { query, records } = call
    const [from, to] = [query.one('from_date') ?? '', query.one('to_date') ?? '']
    const [people, kpis] = [toIds(query.list('emp_id')), toIds(query.list('kpi_id'))]
    // Reading this call changes data: visible results that match the employee, KPI, year and range
    // become inactive. Days are compared as text, which follows the calendar for dates written as
    // 2020-04-01, and both ends of the range are included.
    for (const row of visibleRows(call, findTable('daily_actual'))) {
      const day = String(row.freq_date)
      const isMeant = people.includes(Number(row.emp_id)) && kpis.includes(Number(row.kpi_id))
      if (isMeant && same(row.year, query.one('year')) && day >= from && day <= to)
        records.update('daily_actual', row.id, { active: false })
    }
    return { data: [] }
  },
  'GET updatefalse_daily_target_multiple': change('daily_target', {
    by: 'set_target_id',
    where: { active: true },
    set: { active: false },
  }),
  'POST daily_target_multiple_insert': bulk('daily_target'),
}

/**
 * Returns the assigned KPIs, each with its current target of the year. If the request asks for ended targets,
 * each of those has a row.
 */
function withTargets(call: Call, isLanding = false) {
  const { records } = call
  const asked = question(call)
  const year = asked.one('selected_finyear')
  const wantsEnded = asked.one('effective_to') === 'isNotNull'
  // Entries that end in `_frequency_list` are not used as frequencies. If nothing else is left,
  // targets of every frequency are listed.
  const wanted = asked.list('frequency_list').filter((word) => !word.endsWith('_frequency_list'))
  // A bare list leaves the monthly and daily levels empty, which saves looking them up for each
  // row.
  const isBare = asked.one('is_load_target') === 'false' || isLanding
  const { data } = readForTargets(call) as { data: Row[] }
  // One assigned KPI can become no row, one row or several, depending on the targets found.
  // Targets without a frequency are passed over, and without a year in the request those of all
  // years are considered.
  const rows = data.flatMap((row) => {
    const targets = records
      .holding('set_target', 'emp_id', row.employee_id)
      .filter(
        (target) =>
          target.active &&
          same(target.kpi_id, row.kpi_id) &&
          (!year || target.year === year) &&
          target.frequency,
      )
    const ended = targets.filter(({ effective_to }) => effective_to)
    // Each ended target needs its own copy, because `withTarget` writes into the row it gets.
    // Without the copy, all entries would be the same object and show the last target.
    if (wantsEnded) return ended.map((target) => withTarget(records, { ...row }, target, isBare))
    // A KPI without a current target still gives a row, with its target fields null, so that a
    // target can be set for it. Asking for certain frequencies removes such rows.
    const current = targets.findLast(({ effective_to }) => !effective_to)
    return wanted.length && !wanted.includes(String(current?.frequency ?? ''))
      ? []
      : [withTarget(records, row, current, isBare)]
  })
  return { data: rows }
}

/** Fills in the fields of the target. Changes the row itself, because copying thousands of rows is slow. */
function withTarget(records: Records, row: Row, target: Row | undefined, isBare: boolean) {
  const employee = records.get('employee', row.employee_id)
  // Daily targets have their results in a table of their own. A missing target or any other
  // frequency looks in the monthly one.
  const last = records
    .holding(target?.frequency === 'Daily' ? 'daily_actual' : 'monthly_actual', 'emp_id', row.employee_id)
    .findLast(({ kpi_id }) => same(kpi_id, row.kpi_id))
  // The first ten characters of a timestamp are its date, so "2025-04-01T09:30" gives
  // "2025-04-01". A missing timestamp becomes empty text, which `||` turns into null.
  return Object.assign(row, {
    emp_id: row.employee_id,
    employee_name: employee?.name ?? null,
    employee_ref_no: employee?.refno ?? null,
    vr_set_target_id: target?.id ?? null,
    vr_set_target_frequency: target?.frequency ?? null,
    vr_set_target_effective_from: target?.effective_from ?? null,
    vr_set_target_effective_to: target?.effective_to ?? null,
    vr_set_target_last_date: String(target?.updated_at ?? '').slice(0, 10) || null,
    vr_set_target_year: target?.year ?? null,
    vr_set_actual_last_date: String(last?.updated_at ?? '').slice(0, 10) || null,
    custom_month: target?.custom_month ?? NONE,
    vr_monthly_target_dataset: target && !isBare ? levelsOf(records, 'monthly_target', target) : NONE,
    vr_daily_target_dataset: target && !isBare ? levelsOf(records, 'daily_target', target) : NONE,
  })
}

/**
 * All rows without levels or custom months share this one array, so it must not be changed: an
 * entry added through one row would appear in the others.
 */
const NONE: Row[] = []

/** Returns the levels of a target from the highest down, with the changes that users have entered. */
function levelsOf(records: Records, table: string, target: Row) {
  const { emp_id, kpi_id, year } = target
  // A change for a period becomes a field named after it, with `_exp_val` at the end. If a period
  // occurs twice, the later row wins.
  const changes = Object.fromEntries(
    records
      .where('expected_target', { emp_id, kpi_id, year, active: true })
      .map(({ period, value }) => [`${String(period)}_exp_val`, value]),
  )
  // A level's height is its position in the table of ratings, not the size of its id. With ids in
  // the order 4, 9, 6, the rows come out as 6, 9, 4. A level that is not in the table has position
  // -1 and comes last.
  const order = records.all('performance_rating').map(({ id }) => id)
  return records
    .holding(table, 'set_target_id', target.id)
    .filter(({ active }) => active)
    .sort((one, other) => order.indexOf(Number(other.rating_id)) - order.indexOf(Number(one.rating_id)))
    .map((row) => {
      const level = records.get('performance_rating', row.rating_id)
      // The changes belong to the employee, KPI and year and not to a level, so each monthly level
      // carries the same ones. Daily levels go without them.
      return {
        ...row,
        emp_id,
        rating_description: level?.description ?? null,
        rating_changeflag: level?.changeflag ?? null,
        ...(table === 'monthly_target' ? changes : {}),
      }
    })
}

/**
 * Finds the level whose targets are shown next to results: the first active one of the entity with
 * the change flag. Without such a level the result is undefined.
 */
const baseOf = (records: Records, entity_id: unknown) =>
  records.where('performance_rating', { changeflag: 'Y', active: true, entity_id })[0]?.id

/** Returns the unit of a KPI, which is not promised with its actuals. */
const unitOf = ({ records, withProposals }: Call, kpi: Row | undefined) =>
  withProposals ? { kpi_uom_name: records.get('uom', kpi?.uom_id)?.name ?? null } : {}

/** Fields of actuals that are only promised to requests for several employees, or only to those for one. */
const ONLY_FOR_SEVERAL = words(
  'origin_emp_id origin_kpi_id emp_full_name mappping_from target_mode_of_updation round_off custom_month',
)
const ONLY_FOR_ONE = ['target_kpi_id']

/**
 * Builds a new object, so the row passed in keeps all its fields.
 */
const without = (unsent: readonly string[], row: Record<string, unknown>) =>
  Object.fromEntries(Object.entries(row).filter(([field]) => !unsent.includes(field)))

function withActuals(call: Call, row: Row, year: unknown) {
  const { records } = call
  const pair = { emp_id: row.employee_id, kpi_id: row.kpi_id, year, active: true }
  const target = records.where('set_target', pair).findLast(({ effective_to }) => !effective_to)
  const kpi = records.get('tbl_kpi_additions', row.kpi_id)
  // Levels hidden from the user are removed here, which leaves the monthly targets null. The
  // frequency and rounding of the target itself are still returned.
  const levels = target
    ? records
        .holding('monthly_target', 'set_target_id', target.id)
        .filter(visibility(call, findTable('monthly_target')))
    : []
  const base = levels.find((level) => level.active && same(level.rating_id, baseOf(records, row.entity_id)))
  const results = records.where('monthly_actual', pair).filter(visibility(call, findTable('monthly_actual')))
  const employee = records.get('employee', row.employee_id)
  // Every month of the entity's year gets its three fields, even without data, so rows have the
  // same columns. Month names of results are lowered to match the field names, and a result of 0
  // stays 0 and does not become null.
  const months = monthsOfYear(records, row.entity_id).flatMap((month) => {
    const field = monthField(month)
    const result = results.find((one) => String(one.month).toLowerCase() === field)
    return [
      [`${field}_target`, base?.[field] ?? null],
      [`${field}_actual`, result?.actual ?? null],
      [`${field}_actual_id`, result?.id ?? null],
    ]
  })
  return {
    target_calculation_frequency: target?.frequency ?? '',
    origin_emp_id: row.employee_id,
    origin_kpi_id: row.kpi_id,
    target_kpi_id: row.kpi_id,
    emp_full_name: fullName(employee),
    assigned_kpi: kpi?.kpi_name ?? null,
    ...unitOf(call, kpi),
    mappping_from: row.effective_from ?? null,
    target_mode_of_updation: kpi?.target_mode ?? null,
    round_off: target?.round_off ?? false,
    custom_month: target?.custom_month ?? [],
    ...Object.fromEntries(months),
  }
}

function daysWithActuals(call: Call) {
  const { records, query } = call
  const year = query.one('active_year')
  const [from, to] = [query.one('from_date') ?? '', query.one('to_date') ?? '']
  const kpis = toIds(query.list('props_kpiId'))
  query.passOver('entity_id')
  // Each employee is paired with each KPI asked for, so 2 employees and 3 KPIs mean 6 lookups. An
  // empty list on either side gives no days.
  return toIds(query.list('props_employeeId')).flatMap((emp_id) =>
    kpis.flatMap((kpi_id) => {
      const pair = { emp_id, kpi_id, year, active: true }
      const target = records.where('set_target', pair).findLast(({ effective_to }) => !effective_to)
      // Pairs without a current target, or with one of another frequency, add nothing to the list.
      if (target?.frequency !== 'Daily') return []
      const employee = records.get('employee', emp_id)
      const kpi = records.get('tbl_kpi_additions', kpi_id)
      const results = records.where('daily_actual', pair).filter(visibility(call, findTable('daily_actual')))
      // The days of the target lead: one without a result has null as its actual, and a result on
      // a day without a target is not listed. Sorting happens within a pair, so dates start again
      // with the next KPI or employee.
      return records
        .holding('daily_target', 'set_target_id', target.id)
        .filter(visibility(call, findTable('daily_target')))
        .filter((day) => day.active && same(day.rating_id, baseOf(records, target.entity_id)))
        .filter(({ freq_date }) => String(freq_date) >= from && String(freq_date) <= to)
        .toSorted((one, other) => String(one.freq_date).localeCompare(String(other.freq_date)))
        .map((day) => ({
          emp_full_name: fullName(employee),
          assigned_kpi: kpi?.kpi_name ?? null,
          ...unitOf(call, kpi),
          target_freq_month: day.freq_month,
          target_freq_date: day.freq_date,
          targets: day.freq_value,
          actuals: results.find(({ freq_date }) => freq_date === day.freq_date)?.actual ?? null,
          target_emp_id: emp_id,
          target_kpi_id: kpi_id,
        }))
    }),
  )
}
