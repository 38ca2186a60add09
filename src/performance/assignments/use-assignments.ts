import { ref } from 'vue'
import type { Filters, Words } from '@/frame/filters/filter-levels'
import { $tenant } from '@/frame/requests/http'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { logFailure } from '@/kit/requests/log'
import { inBatches } from '@/kit/requests/batches'
import { sameId } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import { assignmentWords } from '../filter-levels'
import { targetsOfAllYears } from '../targets/read-targets'
import { readWeightages } from '../weightage/weightage'
import type { Assignment } from './assignment'

/** Lists the assignments that match the filters. Nothing is loaded before the first search. */
export function useAssignments(filters: Filters) {
  const entity_id = session.text('ENTITY_ID')
  /** The filters of the last search. Later changes apply only to the next search. */
  const asked = ref<Words | null>(null)
  const read = (checked: boolean) =>
    useRecordList<Assignment>(() => (asked.value ? 'multi_employee_kpi_filter' : ''), {
      params: () => ({ ...asked.value, checked, entity_id }),
    })
  const lists = { assigned: read(true), unassigned: read(false) }
  const readAgain = () => Promise.all([lists.assigned.readAgain(), lists.unassigned.readAgain()])

  return {
    lists,
    asked,
    readAgain,
    searchKPI() {
      asked.value = assignmentWords(filters.words)
      return readAgain()
    },
  }
}

interface Pair {
  employee_id: Assignment['employee_id']
  kpi_id: Assignment['kpi_id']
}

/** Whether one of these assignments has a weightage or a target. */
export async function isNeeded(pairs: readonly Pair[]): Promise<boolean> {
  return (await Promise.all(inBatches(pairs).map(isOneNeeded))).includes(true)
}

async function isOneNeeded(pairs: Pair[]): Promise<boolean> {
  const { data } = await $tenant.get<{ employee_weight: unknown }>('checkIfTargetOrweightagesSetOrNot', {
    params: {
      entity_id: session.text('ENTITY_ID'),
      emp_id: pairs.map(({ employee_id }) => employee_id),
      kpi_id: pairs.map(({ kpi_id }) => kpi_id),
    },
  })
  return isOn(data.employee_weight)
}

/** Returns a line for each assignment that has a weightage or a target, or none if this cannot be loaded. */
export async function whatNeeds(rows: readonly Assignment[]): Promise<string[]> {
  const [one] = rows
  const asked = rows.length === 1 ? { employee_id: one!.employee_id, kpi_id: one!.kpi_id } : EVERYBODY
  const [weights, targets] = await Promise.all([readWeightages(asked), targetsOfAllYears()(rows, '')]).catch(
    (error) => {
      logFailure('What rests on assignments', error)
      return [[], []]
    },
  )
  return rows.flatMap((row) => {
    const isOwn = (other: Pair) =>
      sameId(other.employee_id, row.employee_id) && sameId(other.kpi_id, row.kpi_id)
    const found = [
      weights.some(isOwn) && 'a weightage',
      targets.some((target) => target.vr_set_target_id && isOwn(target)) && 'a target',
    ].filter(Boolean)
    if (!found.length) return []
    const needed = `${row.emp_full_name} has ${found.join(' and ')} for ${row.kpi_name_with_code}.`
    return found.includes('a weightage')
      ? needed
      : `${needed} Without a weightage, the KPI does not count in ratings.`
  })
}
const EVERYBODY = { employee_id: 'no_employee_id', kpi_id: 'no_kpi_id' }

/** Checks again whether an assignment has a weightage, which someone may have set in the meantime. */
export const hasWeightage = async ({ employee_id, kpi_id }: Pair) =>
  (await readWeightages({ employee_id, kpi_id })).length > 0
