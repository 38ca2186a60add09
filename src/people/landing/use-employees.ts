import { computed, shallowRef, watch } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { useFilteredList } from '@/kit/lists/filtered-list'
import type { ListAnswer } from '@/kit/lists/listed-rows'
import { latestOnly } from '@/kit/requests/latest-only'
import type { Id } from '@/kit/values/ids'
import { employeeFilters, offeredPeople } from './employee-filters'
import {
  employeeRow,
  inactiveRow,
  incompleteRow,
  type EmployeeRow,
  type ListedEmployee,
} from './employee-row'

interface EmployeeAnswer extends ListAnswer<ListedEmployee> {
  data: ListAnswer<ListedEmployee>['data'] & {
    /** The employees of all pages. */
    total_data?: ListedEmployee[]
  }
}

/** Those of the ticked that are still there, as they have been read now. */
function stillTicked<Person extends { id: Id }>(ticked: readonly { id: Id }[], people: readonly Person[]) {
  const ids = new Set(ticked.map(({ id }) => id))
  return people.filter(({ id }) => ids.has(id))
}

/** The employees of the entity: the active ones page by page, the others as a whole. */
export function useEmployees() {
  const params = { entity_id: session.text('ENTITY_ID') }

  /** The active employees as the last read without filters gave them: all, and the first of its page. */
  const listed = shallowRef<{ all: readonly ListedEmployee[]; page: readonly ListedEmployee[] }>()
  const latest = latestOnly()

  const active = useFilteredList<ListedEmployee, EmployeeRow>({
    name: 'Active employees',
    ask({ page, size, words, filtered }) {
      const asked = $tenant.get('get_employee_list_nmt_dept_desig', {
        params: { ...params, page, size, ...words },
      })
      if (!filtered) takeAll(asked)
      return asked
    },
    filters: employeeFilters,
    text: { key: 'search_Text_value', none: 'no_search_Text_value' },
    toRow: employeeRow,
  })

  /** A search may overtake the page; what follows from all employees counts all the same. */
  async function takeAll(asked: Promise<EmployeeAnswer>) {
    // The list itself says when the read has failed.
    const answer = await latest(asked).catch(() => undefined)
    const { total_data: all, data: page = [] } = answer?.data ?? {}
    if (!all) return
    listed.value = { all, page }
    active.ticked = stillTicked(active.ticked, all).map(employeeRow)
  }

  const inactive = useRecordList('employee', { params: { active: false, ...params }, toRow: inactiveRow })
  const unplaced = useRecordList<ListedEmployee>('get_employee_list_empty_dept_desig', { params })
  const awaiting = useRecordList<ListedEmployee>('get_reporting_employee', { params })

  const incompleteRows = computed(() => unplaced.rows.map(incompleteRow))
  const incomplete = computed(() => ({ ...unplaced, rows: incompleteRows.value }))
  const tickedIncomplete = shallowRef<EmployeeRow[]>([])
  watch(incompleteRows, (rows) => (tickedIncomplete.value = stillTicked(tickedIncomplete.value, rows)))

  const everybody = computed(() => [...(listed.value?.all ?? []), ...unplaced.rows])
  /** Worked out when a filter is opened: it takes a moment with thousands of people. */
  const people = computed(() => offeredPeople(everybody.value))

  const state = computed(() => ({
    ticked: active.ticked.length,
    incomplete: unplaced.rows.length,
    awaiting: awaiting.rows.length,
    active: listed.value?.all.length ?? 0,
    onPage: listed.value?.page.length ?? 0,
    // A new top may lack a department still.
    hasTop: everybody.value.some(({ higher_position }) => Boolean(higher_position)),
  }))

  /** What a workbook gets: all active employees, after a search those of the page found. */
  const exported = () => (active.searched ? active.rows : (listed.value?.all ?? []).map(employeeRow))

  /** Reads all lists anew. The filters and the text searched for stay, and count again with the next search. */
  const readAll = () =>
    Promise.all([active.readUnfiltered(), inactive.readAgain(), unplaced.readAgain(), awaiting.readAgain()])

  active.start()

  return { active, inactive, incomplete, tickedIncomplete, listed, people, state, exported, readAll }
}
