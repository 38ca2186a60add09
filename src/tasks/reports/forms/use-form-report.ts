import { computed, reactive, ref, watch } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { useActiveRecords } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { asFormer } from '@/frame/people/former'
import { useTeam } from '@/frame/people/use-team'
import { derivedList, inOwnOrder, useListedRows } from '@/kit/lists/listed-rows'
import { useVisitState } from '@/kit/lists/visit-state'
import { isLong, isLongWhole } from '@/kit/requests/batches'
import { readInBatches, joinedById } from '@/kit/requests/read-in-batches'
import { listOf } from '@/kit/requests/list-of'
import { today } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { readPeopleOf, usePeopleOf } from '@/people/by-department/people-of'
import type { TaskForm } from '../task-form'
import type { PersonRow } from './person-columns'
import { firstFilters, reportQueries, type ReportFilters } from './report-query'
import { taskRows } from './task-rows'

/** Loads the three lists of the report and holds its filters. It can start with a single person. */
export function useFormReport(person: Id | null) {
  const entity = session.text('ENTITY_ID')
  const filters = useVisitState<ReportFilters>('filters', () => ({
    ...firstFilters(today()),
    users: person === null ? [] : [person],
  }))
  const applied = ref({ ...filters.value })

  const team = useTeam({ withFormer: true })

  /** Returns who is covered if no one is chosen: the team, or its members in the chosen departments. */
  async function peopleOf({ departments, users }: ReportFilters) {
    await team.read()
    const ids = team.ids.value
    if (users.length || !departments.length) return ids
    const members = new Set((await readPeopleOf(departments)).map(Number))
    return ids.filter((id) => members.has(id))
  }

  function useSection<Row extends object>(
    section: keyof ReturnType<typeof reportQueries>,
    address: string,
    toRows: (answers: readonly { data: unknown }[]) => Row[],
  ) {
    const { show, ...listed } = useListedRows<Row>(address)
    async function ask(people: Promise<number[]>) {
      const params = reportQueries(applied.value, await people, entity)[section]
      const get = (params: object) => $tenant.get(address, { params })
      if (!('user_id' in params)) return { data: { data: toRows([await get(params)]) } }
      // Without people there is no work to load. An empty list would request everyone's.
      if (!params.user_id.length) return { data: { data: [] } }
      const answers = await readInBatches(params.user_id, (user_id) => get({ ...params, user_id }))
      return { data: { data: toRows(answers) } }
    }
    const read = (people: Promise<number[]>) => show(ask(people))
    return reactive({ ...listed, read, readAgain: () => read(peopleOf(applied.value)) })
  }
  const tasks = useSection('tasks', 'assigned_tasks_get_all_report/filter', taskRows)
  const people = useSection('people', 'assigned_tasks_employee_performance_report/filter', (answers) =>
    joinedById(
      answers.map((answer) => listOf<PersonRow>(answer)),
      'assignedId',
    ),
  )
  const forms = useSection('forms', 'form_maintenance_get_filter', ([answer]) => listOf<TaskForm>(answer!))

  const checklists = useActiveRecords('chcklistmasters')
  function apply() {
    const { checklists: chosen } = filters.value
    applied.value = { ...filters.value, checklists: isLongWhole(chosen, checklists.rows) ? [] : chosen }
    const asked = peopleOf(applied.value)
    for (const section of [tasks, people, forms]) void section.read(asked)
  }
  // A long choice from an earlier visit may be the whole list, which has to be loaded first.
  if (isLong(filters.value.checklists)) watch(() => checklists.reading, apply, { once: true })
  else apply()

  const departments = useActiveRecords('department')
  const chosenDepartments = computed(() => filters.value.departments)
  const members = usePeopleOf(chosenDepartments)
  watch(chosenDepartments, () => members.readAgain())
  /** Former employees are no longer members of a department, but have worked there. */
  const former = computed(() => {
    const isChosen = ({ id }: { id: Id }) => chosenDepartments.value.some((one) => sameId(one, id))
    const names = new Set(departments.rows.filter(isChosen).map(({ name }) => name))
    return team.former.value.filter(({ department_name }) => names.has(department_name ?? '')).map(asFormer)
  })
  if (person !== null && chosenDepartments.value.length === 0) {
    const chooseAll = () => (filters.value.departments = departments.rows.map(({ id }) => id))
    watch(() => departments.rows, chooseAll, { once: true })
  }

  return reactive({
    filters,
    apply,
    tasks,
    people,
    forms,
    departments,
    members: inOwnOrder(derivedList(() => [...members.rows, ...former.value], members)),
    /** Members of the departments who do not report to the user. */
    strangers: computed(() =>
      members.rows.map(({ id }) => id).filter((id) => !team.ids.value.includes(Number(id))),
    ),
    checklists,
  })
}
