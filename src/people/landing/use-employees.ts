import { computed, shallowRef, watch } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { useFilteredList } from '@/kit/lists/filtered-list'
import type { ListAnswer } from '@/kit/lists/listed-rows'
import { latestOnly } from '@/kit/requests/latest-only'
import { listOf } from '@/kit/requests/list-of'
import { ifFound } from '@/kit/requests/rejections'
import type { Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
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
    /** The employees on all pages. */
    total_data?: ListedEmployee[]
  }
}

const NO_ONE: EmployeeAnswer = { data: { data: [], total_data: [], count: 0 } }

/** Returns the latest rows of the ticked employees, without those that are no longer listed. */
function stillTicked<Person extends { id: Id }>(ticked: readonly { id: Id }[], people: readonly Person[]) {
  const ids = new Set(ticked.map(({ id }) => id))
  return people.filter(({ id }) => ids.has(id))
}

/** Loads the employees of the entity: the active ones page by page, the others all at once. */
export function useEmployees() {
  const params = { entity_id: session.text('ENTITY_ID') }

  /** The active employees as last loaded without filters: all of them, and those on the page. */
  const listed = shallowRef<{ all: readonly ListedEmployee[]; page: readonly ListedEmployee[] }>()
  const latest = latestOnly()

  const active = useFilteredList<ListedEmployee, EmployeeRow>({
    name: 'Active employees',
    ask({ page, size, words, filtered }) {
      const answer = $tenant.get<EmployeeAnswer['data']>('get_employee_list_nmt_dept_desig', {
        params: { ...params, page, size, ...words },
      })
      const asked = ifFound<EmployeeAnswer>(answer).then((found) => found ?? NO_ONE)
      if (!filtered) takeAll(asked)
      return asked
    },
    filters: employeeFilters,
    text: { key: 'search_Text_value', none: 'no_search_Text_value' },
    toRow: employeeRow,
  })

  /** Remembers all employees from an unfiltered response, even if a search has replaced the page since. */
  async function takeAll(asked: Promise<EmployeeAnswer>) {
    const found = asked.then((answer) => ({
      all: listOf<ListedEmployee>(answer, 'total_data'),
      page: listOf<ListedEmployee>(answer),
    }))
    // The list itself shows that loading has failed.
    const loaded = await latest(found).catch(() => undefined)
    if (!loaded) return
    listed.value = loaded
    active.ticked = stillTicked(active.ticked, loaded.all).map(employeeRow)
  }

  const inactive = useRecordList('employee', { params: { active: false, ...params }, toRow: inactiveRow })
  const unplaced = useRecordList<ListedEmployee>('get_employee_list_empty_dept_desig', { params })
  const awaiting = useRecordList<ListedEmployee>('get_reporting_employee', { params })

  const incompleteRows = computed(() => unplaced.rows.map(incompleteRow))
  const incomplete = computed(() => ({ ...unplaced, rows: incompleteRows.value }))
  const tickedIncomplete = shallowRef<EmployeeRow[]>([])
  watch(incompleteRows, (rows) => (tickedIncomplete.value = stillTicked(tickedIncomplete.value, rows)))

  const everybody = computed(() => [...(listed.value?.all ?? []), ...unplaced.rows])
  /**
   * People offered in the filters. Calculated only when a filter is opened, because thousands take a moment.
   */
  const people = computed(() => offeredPeople(everybody.value))

  const state = computed(() => ({
    ticked: active.ticked.length,
    incomplete: unplaced.rows.length,
    awaiting: awaiting.rows.length,
    active: listed.value?.all.length ?? 0,
    onPage: listed.value?.page.length ?? 0,
    // A new head of the organisation may still lack a department.
    hasTop: everybody.value.some(({ higher_position }) => isOn(higher_position)),
  }))

  /** Returns the active employees to export: all of them, or after a search those on the page. */
  async function exported() {
    await active.loaded()
    return active.filtered ? active.rows : (listed.value?.all ?? []).map(employeeRow)
  }

  /** Reloads all lists, the active employees with the filters that apply to them. */
  function readAll() {
    active.start()
    for (const list of [inactive, unplaced, awaiting]) void list.readAgain()
  }

  active.start()

  return { active, inactive, incomplete, tickedIncomplete, listed, people, state, exported, readAll }
}
