import { session } from '@/frame/session/session'
import { sameId, type Id } from '@/kit/values/ids'
import type { RatingLevel } from '../scorecard/rating-set'
import type { Frequency } from '../year/appraisal-year'
import { acceptsFrequency, buildDays } from './build-rows'
import { daysBetween } from './days'
import type { AssignedTarget, TargetRow } from './target-record'

/** The settings that are saved with the rows. */
export interface TargetChoice {
  frequency: Frequency
  year: string
  /** The day from which the new targets apply. */
  from: string
  roundOff: boolean
  /** The names of the selected months. */
  months: string[]
}

/** The differences between the kinds of targets that affect what is saved. */
export interface StoredKind {
  /** Whether the current target is replaced whatever its frequency, and the new one starts empty. */
  startsEmpty?: boolean
  stores: { owner(): object }
  /** Whether the values can be rounded. This is saved with the targets and the levels. */
  rounds?: boolean
  /** Returns the months of a target that applies only to some of them. */
  customMonths?(target: AssignedTarget, chosen: readonly string[]): readonly string[] | null
  /** Whether the request that ends the previous target contains its id twice. */
  closingId?: boolean
}

export interface CreatedTarget {
  id: Id
  kpi_id: Id
  emp_id: Id
}

const user = () => session.text('USER_ID')
const entity = () => session.text('ENTITY_ID')

const placeOf = ({ kpi_id, employee_id, department_id, subdepartment_id }: AssignedTarget) => ({
  kpi_id,
  emp_id: employee_id,
  dept_id: department_id,
  sub_debpt_id: subdepartment_id,
})

/** Returns the new targets, the targets that they replace, and the changes that end these. */
export function headersAndClosings(
  loaded: readonly AssignedTarget[],
  kind: StoredKind,
  choice: TargetChoice,
) {
  const { frequency, year, from, roundOff } = choice
  const replaced = loaded.filter((target) => kind.startsEmpty || acceptsFrequency(target, frequency))
  const headers = replaced.map((target) => ({
    ...placeOf(target),
    effective_from: from,
    effective_to: null,
    frequency,
    year,
    created_by: user(),
    vr_set_target_id: target.vr_set_target_id || null,
    ...kind.stores.owner(),
    ...(kind.rounds && { round_off: roundOff }),
    ...(kind.customMonths && { custom_month: kind.customMonths(target, choice.months) }),
  }))
  const closings = replaced.flatMap(({ vr_set_target_id: id }) =>
    id ? [{ effective_to: from, vr_set_target_id: id, ...(kind.closingId ? { id } : {}) }] : [],
  )
  return { headers, replaced, closings }
}

const rowsOf = (rows: readonly TargetRow[], created: CreatedTarget) =>
  rows.filter(
    ({ target }) => sameId(target.kpi_id, created.kpi_id) && sameId(target.employee_id, created.emp_id),
  )

/** Returns a record for each new target and level, with a field for each period. */
export const levelRows = (
  created: readonly CreatedTarget[],
  rows: readonly TargetRow[],
  levels: readonly RatingLevel[],
  kind: StoredKind,
  { frequency, year, roundOff }: TargetChoice,
) =>
  created.flatMap((header) => {
    const own = rowsOf(rows, header)
    const last = own.at(-1)
    if (!last) return []
    return levels.map((level, index) => ({
      ...Object.fromEntries(own.map((row) => [row.column, row.levels[index] ?? null])),
      ...placeOf(last.target),
      base_target_toggle: last.base_target_toggle,
      set_target_id: header.id,
      year,
      rating_id: level.id,
      created_by: user(),
      calculation_frequency: frequency,
      ...kind.stores.owner(),
      ...(kind.rounds && { round_off: roundOff }),
    }))
  })

/** Returns rows for the days of the current target that are not in the grid, with their saved values. */
function otherDays(rows: readonly TargetRow[], levels: readonly RatingLevel[]): TargetRow[] {
  if (!rows[0]) return []
  const { target } = rows[0]
  const edited = new Set(rows.map(({ date }) => date))
  const stored = new Set((target.vr_daily_target_dataset ?? []).map(({ freq_date }) => freq_date))
  const days = [...stored].filter((date) => !edited.has(date)).flatMap((date) => daysBetween(date, date))
  return buildDays([target], days, levels)
}

/** Returns a record for each new target, day and level. The target also keeps the days that are not edited. */
export const dailyRows = (
  created: readonly CreatedTarget[],
  rows: readonly TargetRow[],
  levels: readonly RatingLevel[],
  { year }: TargetChoice,
) =>
  created.flatMap((header) => {
    const own = rowsOf(rows, header)
    return [...own, ...otherDays(own, levels)].flatMap((row) =>
      levels.map((level, index) => ({
        rating_id: level.id,
        freq_value: row.levels[index] ?? null,
        freq_month: row.period,
        freq_date: row.date,
        ...placeOf(row.target),
        base_target_toggle: row.base_target_toggle,
        set_target_id: header.id,
        year,
        created_by: user(),
        calculation_frequency: 'Daily',
        entity: entity(),
      })),
    )
  })

/** Returns the changes as they were entered, so that the next edit can show them. */
export const expectedRows = (rows: readonly TargetRow[], { year }: TargetChoice) =>
  rows.map((row) => ({
    emp_id: row.target.employee_id,
    entity: entity(),
    kpi_id: row.target.kpi_id,
    period: row.column,
    value: row.expected_change,
    base_target_toggle: row.base_target_toggle,
    created_by: user(),
    year,
  }))

/** Returns the value of each level in each visible period. */
export const dynamicRows = (
  created: readonly CreatedTarget[],
  rows: readonly TargetRow[],
  levels: readonly RatingLevel[],
) =>
  created.flatMap((header) =>
    rowsOf(rows, header)
      .filter(({ shown }) => shown)
      .flatMap((row) =>
        levels.map((level, index) => ({
          set_target_id: header.id,
          rating_id: level.id,
          period: row.period,
          value: Number(row.levels[index] ?? 0),
          created_by: Number(user()),
        })),
      ),
  )
