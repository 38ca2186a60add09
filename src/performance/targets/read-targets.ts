import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { inBatches } from '@/kit/requests/batches'
import type { Id } from '@/kit/values/ids'
import type { AssignedTarget } from './target-record'

export interface Pair {
  employee_id: Id
  kpi_id: Id
}

/** Loads employee KPIs with their current targets. */
export type TargetReader = (pairs: readonly Pair[], year: string) => Promise<AssignedTarget[]>

const pairKey = ({ employee_id, kpi_id }: Pair) => `${employee_id} ${kpi_id}`

/** Returns the first row with each key. */
export function firstBy<Row>(rows: readonly Row[], keyOf: (row: Row) => string): Row[] {
  const seen = new Set<string>()
  return rows.filter((row) => !seen.has(keyOf(row)) && seen.add(keyOf(row)))
}

/**
 * Returns one row for each requested pair. The server gets the employees and the KPIs as two lists, so it
 * returns all combinations. Someone who has a KPI in two departments has only one target for it.
 */
export const onlyPairs = <Row extends Pair>(rows: readonly Row[], pairs: readonly Pair[]): Row[] => {
  const wanted = new Set(pairs.map(pairKey))
  return firstBy(rows, pairKey).filter((row) => wanted.has(pairKey(row)))
}

const once = (ids: readonly Id[]) => [...new Set(ids)]
const chosenIn = (pairs: readonly Pair[]) => ({
  employee_id: once(pairs.map(({ employee_id }) => employee_id)),
  kpi_id: once(pairs.map(({ kpi_id }) => kpi_id)),
  checked: true,
})
const questionOf = (pairs: readonly Pair[], year: string) => ({
  department_id: 'no_department_id',
  subdepartment_id: 'no_subdepartment_id',
  ...chosenIn(pairs),
  effective_to: 'isNull',
  selected_finyear: year,
  entity_id: session.text('ENTITY_ID'),
})

type Answer = Parameters<typeof listOf>[0]
const reader =
  (ask: (pairs: readonly Pair[], year: string) => Promise<Answer>): TargetReader =>
  async (pairs, year) =>
    onlyPairs(listOf<AssignedTarget>(await ask(pairs, year)), pairs)

/** Splits the request, because an address has no room for the ids of hundreds of employees. */
const inParts =
  (read: TargetReader): TargetReader =>
  async (pairs, year) => {
    const answers = await Promise.all(inBatches(pairs).map((portion) => read(portion, year)))
    // The same pair can be in several portions.
    return firstBy(answers.flat(), pairKey)
  }

export const manyTargets = reader((pairs, year) =>
  $tenant.post('employee_target_filter_kpi_year_multi', questionOf(pairs, year), { savesNothing: true }),
)

export const targetsOfYear = inParts(
  reader((pairs, year) =>
    $tenant.get('employee_target_filter_kpi_year', { params: questionOf(pairs, year) }),
  ),
)

export const targetsToEdit = (...frequency_list: string[]) =>
  inParts(
    reader((pairs, year) =>
      $tenant.get('multiple_employee_target_filter_kpi_year_edit', {
        params: { ...questionOf(pairs, year), frequency_list, is_load_target: 'true' },
      }),
    ),
  )

/** Loads the targets of all years. `more` returns further parameters. */
export const targetsOfAllYears = (more: () => object = () => ({})) =>
  inParts(
    reader((pairs) =>
      $tenant.get('employee_kpis_multi_filter_kpi', {
        params: {
          department_id: 'no_department_id',
          subdepartment_id: 'null_subdepartment_id',
          ...chosenIn(pairs),
          ...more(),
        },
      }),
    ),
  )

/** Keeps only the first target of each employee. */
export const firstOfEach =
  (read: TargetReader): TargetReader =>
  async (pairs, year) =>
    firstBy(await read(pairs, year), ({ employee_id }) => String(employee_id))
