import { computed, reactive, ref, shallowReactive, shallowRef } from 'vue'
import { $http } from '@/frame/http'
import { session } from '@/frame/session'
import { logFailure } from '@/kit/requests/log'
import { firstQuery } from '@/kit/lists/record-rows'
import { latestOnly } from '@/kit/requests/requests'
import { employeeQuery, noFilters, offeredPeople } from './employee-filters'
import {
  employeeRow,
  inactiveRow,
  incompleteRow,
  type EmployeeRow,
  type ListedEmployee,
} from './employee-row'

interface Page {
  count?: number
  data?: ListedEmployee[]
  /** The employees of all pages. */
  total_data?: ListedEmployee[]
}

const keepListed = (ticked: readonly EmployeeRow[], rows: readonly EmployeeRow[]) => {
  const ids = new Set(ticked.map(({ id }) => id))
  return rows.filter(({ id }) => ids.has(id))
}

/** The employees of the entity: the active ones page by page, the others as a whole. */
export function useEmployees() {
  const entity_id = session.text('ENTITY_ID')
  const latest = {
    active: latestOnly(),
    all: latestOnly(),
    inactive: latestOnly(),
    incomplete: latestOnly(),
    awaiting: latestOnly(),
  }

  const rows = shallowReactive({
    active: [] as EmployeeRow[],
    inactive: [] as EmployeeRow[],
    incomplete: [] as EmployeeRow[],
  })
  /** Those of other pages included. */
  const ticked = shallowReactive({ active: [] as EmployeeRow[], incomplete: [] as EmployeeRow[] })

  const filters = reactive(noFilters())
  const query = shallowRef(firstQuery())
  /** Number of active employees found. */
  const total = ref(0)
  /** What a workbook gets: all active employees, after a search those of the page found. */
  const exported = shallowRef<readonly ListedEmployee[]>([])

  /** The active employees as the last read without filters gave them: all, and those of its page. */
  const listed = shallowRef<{ all: readonly ListedEmployee[]; page: readonly EmployeeRow[] }>({
    all: [],
    page: [],
  })
  const incomplete = shallowRef<readonly ListedEmployee[]>([])
  const everybody = computed(() => [...listed.value.all, ...incomplete.value])
  const offers = computed(() => offeredPeople(everybody.value))

  const awaiting = ref(0)
  const state = computed(() => ({
    ticked: ticked.active.length,
    incomplete: rows.incomplete.length,
    awaiting: awaiting.value,
    active: listed.value.all.length,
    onPage: listed.value.page.length,
    // A new top may lack a department still.
    hasTop: everybody.value.some(({ higher_position }) => Boolean(higher_position)),
  }))

  /** A failed read leaves what was shown before. */
  async function attempt(what: string, read: () => Promise<void>) {
    try {
      await read()
    } catch (error) {
      logFailure(what, error)
    }
  }

  async function readPage(filtered: boolean): Promise<Page> {
    const { page, size, search } = query.value
    const asked = filtered
      ? employeeQuery(filters, page, size, search)
      : employeeQuery(noFilters(), page, size, '')
    const { data } = await $http.get<Page>('get_employee_list_nmt_dept_desig', {
      params: { entity_id, ...asked },
    })
    return data
  }

  function show({ count, data }: Page) {
    total.value = count ?? total.value
    rows.active = data?.map(employeeRow) ?? rows.active
  }

  /** Reads the page of active employees that the filters and the text searched for let through. */
  const search = () =>
    attempt('Active employees', async () => {
      const page = await latest.active(readPage(true))
      if (!page) return
      show(page)
      exported.value = page.data ?? []
    })

  const readActive = () =>
    attempt('Active employees', async () => {
      const asked = readPage(false)
      // A search may overtake the page; what follows from all employees counts all the same.
      const [page, whole] = await Promise.all([latest.active(asked), latest.all(asked)])
      if (page) {
        show(page)
        exported.value = page.total_data ?? []
      }
      if (!whole?.total_data) return
      listed.value = { all: whole.total_data, page: whole.data?.map(employeeRow) ?? [] }
      ticked.active = keepListed(ticked.active, whole.total_data.map(employeeRow))
    })

  async function readList(name: 'inactive' | 'incomplete' | 'awaiting', address: string, params?: object) {
    const answer = await latest[name](
      $http.get<{ data: ListedEmployee[] }>(address, { params: { ...params, entity_id } }),
    )
    return answer?.data.data
  }

  const readIncomplete = () =>
    attempt('Incomplete employees', async () => {
      const found = await readList('incomplete', 'get_employee_list_empty_dept_desig')
      if (!found) return
      incomplete.value = found
      rows.incomplete = found.map(incompleteRow)
      ticked.incomplete = keepListed(ticked.incomplete, rows.incomplete)
    })

  const readInactive = () =>
    attempt('Inactive employees', async () => {
      const found = await readList('inactive', 'employee', { active: false })
      if (found) rows.inactive = found.map(inactiveRow)
    })

  const readAwaiting = () =>
    attempt('Employees without a reporting head', async () => {
      awaiting.value = (await readList('awaiting', 'get_reporting_employee'))?.length ?? awaiting.value
    })

  /** Reads all lists anew. The filters and the text searched for stay, and count again with the next search. */
  const readAll = () => Promise.all([readActive(), readIncomplete(), readInactive(), readAwaiting()])
  readAll()

  return { rows, ticked, filters, query, total, exported, listed, offers, state, latest, search, readAll }
}
