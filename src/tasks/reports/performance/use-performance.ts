import { computed, reactive, ref } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { emptyIfMissing, useListedRows, type ListAnswer, type ListedRows } from '@/kit/lists/listed-rows'
import { useVisitState } from '@/kit/lists/visit-state'
import { global_push_toast } from '@/kit/messages/toast'
import { fitsOneAddress } from '@/kit/requests/batches'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { readInBatches } from '@/kit/requests/read-in-batches'
import { readOnce } from '@/kit/requests/read-once'
import { latestOnly } from '@/kit/requests/latest-only'
import type { Id } from '@/kit/values/ids'
import type { EmployeeRow, MonthRow, TaskRow } from './performance-rows'
import { membersOf, usePeople } from './use-people'

interface Filters {
  start: string | null
  end: string | null
  departments: Id[]
  people: Id[]
  statuses: string[]
}

const firstFilters = (): Filters => ({
  start: '2022-01-01',
  end: '2022-12-31',
  departments: [],
  people: [],
  statuses: [],
})

interface Question {
  people(): Promise<Id[]>
  period: { start_dt: string; end_dt: string }
  status: string | string[]
}

interface PartOptions<Row> {
  byStatus?: boolean
  /**
   * Joins the rows for different people. An address has no room for hundreds of ids, so they are then loaded in
   * several requests. Percentages of all people cannot be joined.
   */
  join?(lists: Row[][]): Row[]
}

/** Loads one part of the report, and remembers the parameters to load it again. */
function usePart<Row>(address: string, { byStatus, join }: PartOptions<Row> = {}) {
  const { show, ...listed } = useListedRows<Row>(address)
  let question: Question

  async function answer(): Promise<ListAnswer<Row>> {
    const { people, period, status } = question
    const ask = (user_id: readonly Id[]): Promise<ListAnswer<Row>> => {
      const params = { user_id, ...period, ...(byStatus && { status }) }
      return emptyIfMissing($tenant.get(address, { params }))
    }
    const user_id = await people()
    if (!join || fitsOneAddress(user_id)) return ask(user_id)
    const answers = await readInBatches(user_id, ask)
    return { data: { data: join(answers.map((answer) => listOf<Row>(answer))) } }
  }
  const readAgain = () => show(answer())
  function ask(next: Question) {
    question = next
    return readAgain()
  }
  return reactive({ ...listed, readAgain, ask }) as ListedRows<Row> & { ask: typeof ask }
}

/** Returns the sum of counts, each in a list of its own. */
const total = (lists: number[][]) => [lists.reduce((sum, [count]) => sum + Number(count ?? 0), 0)]

/** Loads the task performance of the user's team, or of the chosen people, for a period. */
export function usePerformance() {
  const filters = useVisitState('filters', firstFilters)
  const people = usePeople(computed(() => filters.value.departments))

  const counts = {
    completed: usePart('assigned_tasks_completed_count', { join: total }),
    assigned: usePart('assigned_tasks_Assigned_count', { join: total }),
    delayed: usePart('assigned_tasks_Delayed_count', { join: total }),
  }
  const employees = usePart<EmployeeRow>('assigned_tasks_employee_performance_report/filter', {
    byStatus: true,
    join: (lists) => lists.flat(),
  })
  const months = usePart<MonthRow>('assigned_tasks_employee_performance_report', { byStatus: true })
  const tasks = usePart<TaskRow>('assigned_tasks_employee_performance_task', { byStatus: true })
  const narrowed = [...Object.values(counts), months, tasks]

  /** The employee or department shown in the counts and charts. Empty if everyone is included. */
  const subject = ref('')
  const latest = latestOnly()

  function question(people: Question['people']): Question {
    const { start, end, statuses } = filters.value
    return {
      people: readOnce(people),
      period: { start_dt: start ?? 'Start_date', end_dt: end ?? 'End_date' },
      status: statuses.length ? [...statuses] : 'Status',
    }
  }

  function chosenPeople(): Question['people'] {
    const { people: chosen, departments } = filters.value
    if (chosen.length) return () => Promise.resolve(chosen)
    return departments.length ? people.membersOfChosen() : people.readTeam
  }

  function apply() {
    latest.drop()
    subject.value = ''
    const asked = question(chosenPeople())
    for (const part of [...narrowed, employees]) void part.ask(asked)
  }

  function narrow(name: string, ids: Id[]) {
    subject.value = name
    const asked = question(() => Promise.resolve(ids))
    for (const part of narrowed) void part.ask(asked)
  }

  function showEmployee({ assignedId, assignedto }: EmployeeRow) {
    latest.drop()
    narrow(assignedto, [assignedId])
  }

  async function showDepartment({ id, name }: { id: Id; name: string }) {
    try {
      const ids = await latest(membersOf(id))
      if (ids?.length) narrow(name, ids)
    } catch (error) {
      logFailure(name, error)
      global_push_toast('error', `The people of ${name} could not be loaded`)
    }
  }

  function chooseDepartments(ids: Id[]) {
    Object.assign(filters.value, { departments: ids, people: [] })
    void people.members.readAgain()
  }

  // Needed for the choice of people. If it fails, the parts that depend on it show the error.
  people.readTeam().catch(() => undefined)
  apply()
  return {
    filters,
    people,
    counts,
    employees,
    months,
    tasks,
    subject,
    apply,
    showEmployee,
    showDepartment,
    chooseDepartments,
  }
}
