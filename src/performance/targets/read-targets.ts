import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { listOf } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import { inPortions } from '../portions'
import type { AssignedTarget } from './target-record'
import type { TargetKind } from './target-kinds'

export interface Pair {
  employee_id: Id
  kpi_id: Id
}

/** Ids of employees and KPIs travel as two lists: pairs that nobody has chosen come back too and are dropped. */
export const onlyPairs = <Row extends Pair>(rows: readonly Row[], pairs: readonly Pair[]): Row[] => {
  const keyOf = ({ employee_id, kpi_id }: Pair) => `${employee_id} ${kpi_id}`
  const wanted = new Set(pairs.map(keyOf))
  return rows.filter((row) => wanted.has(keyOf(row)))
}

const once = (ids: readonly Id[]) => [...new Set(ids)]

/** The employee KPIs of a grid with their current targets. */
export async function readTargets(
  kind: TargetKind,
  pairs: readonly Pair[],
  year: string,
): Promise<AssignedTarget[]> {
  const portions = kind.read === 'many' ? [pairs] : inPortions(pairs)
  return (await Promise.all(portions.map((portion) => readPortion(kind, portion, year)))).flat()
}

async function readPortion(
  kind: TargetKind,
  pairs: readonly Pair[],
  year: string,
): Promise<AssignedTarget[]> {
  const question = {
    department_id: 'no_department_id',
    subdepartment_id: 'no_subdepartment_id',
    employee_id: once(pairs.map(({ employee_id }) => employee_id)),
    kpi_id: once(pairs.map(({ kpi_id }) => kpi_id)),
    checked: true,
    effective_to: 'isNull',
    selected_finyear: year,
    entity_id: session.text('ENTITY_ID'),
  }
  const answer =
    kind.read === 'whole year'
      ? await $tenant.get('employee_kpis_multi_filter_kpi', {
          params: {
            department_id: 'no_department_id',
            subdepartment_id: 'null_subdepartment_id',
            employee_id: question.employee_id,
            kpi_id: question.kpi_id,
            checked: true,
            ...(kind.choice === 'frequency' ? { entity_id: question.entity_id } : {}),
          },
        })
      : kind.read === 'many'
        ? await $tenant.post('employee_target_filter_kpi_year_multi', question)
        : kind.read === 'edit'
          ? await $tenant.get('multiple_employee_target_filter_kpi_year_edit', {
              params: { ...question, frequency_list: kind.frequency_list, is_load_target: 'true' },
            })
          : await $tenant.get('employee_target_filter_kpi_year', { params: question })
  const rows = onlyPairs(listOf<AssignedTarget>(answer), pairs)
  if (!kind.firstOfEmployee) return rows
  const seen = new Set<string>()
  return rows.filter(({ employee_id }) => !seen.has(String(employee_id)) && seen.add(String(employee_id)))
}
