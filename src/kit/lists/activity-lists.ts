import { computed } from 'vue'
import { derivedList, type ListedRows } from './listed-rows'
import { useVisitState } from './visit-state'

interface Options<Row> {
  /** The name of the second tab. */
  inactive?: string
  /** Returns the rows to show out of those loaded. */
  narrow?(rows: Row[], active: boolean): Row[]
}

/** Returns the active and the inactive records, each in a tab of the same page. */
export function useActivityLists<Row>(
  recordsThatAre: (active: boolean) => ListedRows<Row>,
  { inactive = 'Inactive', narrow }: Options<Row> = {},
) {
  const read = { active: recordsThatAre(true), inactive: recordsThatAre(false) }
  const shown = (list: ListedRows<Row>, active: boolean) =>
    narrow ? derivedList(() => narrow(list.rows, active), list) : list
  const lists = { active: shown(read.active, true), inactive: shown(read.inactive, false) }
  const tab = useVisitState<keyof typeof lists>('tab', () => 'active')
  const tabs = computed(() => [
    { value: 'active', text: 'Active', count: lists.active.count },
    { value: 'inactive', text: inactive, count: lists.inactive.count },
  ])
  /** Both tabs may use the same list, which is then loaded once. */
  const readBoth = () => Promise.all([...new Set(Object.values(read))].map((list) => list.readAgain()))
  return { lists, tab, tabs, readBoth }
}
