import { computed } from 'vue'
import { derivedList, type ListedRows } from './listed-rows'
import { useVisitState } from './visit-state'

interface Options<Row> {
  /** Name of the second tab. */
  inactive?: string
  /** The rows that are shown of those read. */
  narrow?(rows: Row[], active: boolean): Row[]
}

/** The records in use and those out of it, each in a tab of one page. */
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
  /** One list can hold both. */
  const readBoth = () => Promise.all([...new Set(Object.values(read))].map((list) => list.readAgain()))
  return { lists, tab, tabs, readBoth }
}
