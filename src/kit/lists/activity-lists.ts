import { computed } from 'vue'
import type { ListedRows } from './listed-rows'
import { useVisitState } from './visit-state'

/** The records in use and those out of it, each in a tab of one page. */
export function useActivityLists<Row>(
  recordsThatAre: (active: boolean) => ListedRows<Row>,
  { inactive = 'Inactive' } = {},
) {
  const lists = { active: recordsThatAre(true), inactive: recordsThatAre(false) }
  const tab = useVisitState<keyof typeof lists>('tab', () => 'active')
  const tabs = computed(() => [
    { value: 'active', text: 'Active', count: lists.active.count },
    { value: 'inactive', text: inactive, count: lists.inactive.count },
  ])
  const readBoth = () => Promise.all([lists.active.readAgain(), lists.inactive.readAgain()])
  return { lists, tab, tabs, readBoth }
}
