import type { Filters, Words } from '@/frame/filters/filter-levels'
import { $tenant } from '@/frame/requests/http'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { ref } from 'vue'
import { inPortions } from '../portions'
import { readWeightages } from '../weightage/weightage'
import type { Assignment } from './assignment'

/** The assignments that the filters let through, once somebody has searched for them. */
export function useAssignments(filters: Filters) {
  const entity_id = session.text('ENTITY_ID')
  /** What was searched for last; a filter that is still being chosen changes nothing. */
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
      asked.value = { ...filters.words }
      return readAgain()
    },
  }
}

interface Pair {
  employee_id: Assignment['employee_id']
  kpi_id: Assignment['kpi_id']
}

/** Whether a weightage or a target rests on one of the assignments. */
export async function isNeeded(pairs: readonly Pair[]): Promise<boolean> {
  return (await Promise.all(inPortions(pairs).map(isOneNeeded))).includes(true)
}

async function isOneNeeded(pairs: Pair[]): Promise<boolean> {
  const { data } = await $tenant.get<{ employee_weight: boolean }>('checkIfTargetOrweightagesSetOrNot', {
    params: {
      entity_id: session.text('ENTITY_ID'),
      emp_id: pairs.map(({ employee_id }) => employee_id),
      kpi_id: pairs.map(({ kpi_id }) => kpi_id),
    },
  })
  return data.employee_weight
}

/** Whether a weightage has been given to one assignment, perhaps since the first question. */
export const hasWeightage = async ({ employee_id, kpi_id }: Pair) =>
  (await readWeightages({ employee_id, kpi_id })).length > 0
