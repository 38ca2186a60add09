import { reactive, watch } from 'vue'
import { $tenant } from '@/frame/requests/http'
import type { NamedRecord } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { useTeam } from '@/frame/people/use-team'
import type { HeatMap } from '@/kit/charts/heat-options'
import { useListedRows, type ListedRows } from '@/kit/lists/listed-rows'
import { rowsOrNone } from '@/kit/requests/list-of'
import { readInBatches } from '@/kit/requests/read-in-batches'
import { readOnce } from '@/kit/requests/read-once'
import { latestOnly } from '@/kit/requests/latest-only'
import type { Id } from '@/kit/values/ids'
import { useAnsweredRows } from '@/kit/lists/answered-rows'
import { derivedList } from '@/kit/lists/listed-rows'
import { cardCounts, type Counts, type View } from './count-cards'
import { peopleAsked } from './people-asked'
import { monthsOf, scoreMap, type ScoreRow } from './score-map'

export interface LineRow {
  mnth: string
  compliance_percentage: number | string | null
  completed_percentage: number | string | null
}

const TASK_SCORES = 'assigned_tasks_employee_performance_report'
const TICKET_SCORES = 'ticket_employee_performance_report'

/** The addresses of the counts, in the order in which they are loaded. */
const TASKS = {
  total: 'assigned_tasks_Assigned_count',
  completed: 'assigned_tasks_completed_count',
  delayed: 'assigned_tasks_Delayed_count',
  pending: 'assigned_tasks_pending_count',
}
const TICKETS = {
  total: 'get_Total_ticket',
  completed: 'getTotal_Tickets_completed',
  pending: 'getTickets_pending',
  delayed: 'getTickets_delayed',
}

const thisYear = (year = new Date().getFullYear()) => ({ start: `${year}-01-01`, end: `${year}-12-31` })
const idsOf = (people: readonly { id: Id }[]) => people.map(({ id }) => id)

/** Loads the figures on tasks and tickets for the user's team, or for the people who were chosen. */
export function usePerformanceDashboard() {
  const entity_id = session.text('ENTITY_ID')
  const filters = reactive({
    view: 'all' as View,
    ...(thisYear() as { start: string | null; end: string | null }),
    departments: [] as Id[],
    users: [] as Id[],
  })
  const read = <Row>(address: string, params: object = {}) =>
    rowsOrNone<Row>($tenant.get(address, { params: { ...params, entity_id } }))

  const departments = useAnsweredRows<NamedRecord>('Departments')
  /** All active users of the chosen departments. */
  const members = useAnsweredRows<NamedRecord>('Members of the departments')
  const group = useAnsweredRows<Id>('Reporting group')
  /** The figures wait for these requests, because a list that is still loading may look empty. */
  let membersRead = Promise.resolve()
  let groupRead = Promise.resolve()

  const offered = derivedList(() => {
    const known = new Set(group.rows.map(String))
    return members.rows.filter(({ id }) => known.has(String(id)))
  }, members)

  watch(
    () => members.rows,
    (rows) => (filters.users = idsOf(rows)),
  )

  function chooseDepartments(ids: Id[]) {
    filters.departments = ids
    members.rows = []
    const question = { dept_id: ids }
    membersRead = members.ask(async () =>
      ids.length ? read<NamedRecord>('users_gets/department?active=true', question) : [],
    )
    return membersRead
  }

  /** Whether "Select All" was clicked. It selects exactly the users on offer, even if others are selected. */
  let isForAll = false
  const toggleUsers = () => (isForAll = true)
  function chooseUsers(ids: Id[]) {
    const isWhole = filters.users.length === offered.rows.length
    filters.users = !isForAll ? ids : isWhole ? [] : idsOf(offered.rows)
    isForAll = false
  }

  async function readDepartments() {
    await departments.ask(() => read('department?active=true'))
    if (!departments.failed) await chooseDepartments(idsOf(departments.rows))
  }

  const team = useTeam()
  const readGroup = () => (groupRead = group.ask(team.read))

  /** Returns the reporting group. If it could not be loaded before, loads it again. */
  async function findGroup() {
    await groupRead
    if (group.failed) await readGroup()
    if (group.failed) throw new Error('The reporting group could not be read')
    return group.rows
  }

  /** Returns the users that the filters select. */
  async function findPeople() {
    await membersRead
    if (!filters.users.length && members.failed) await members.readAgain()
    if (members.failed) throw new Error('The members of the departments could not be read')
    return peopleAsked({ ...filters, members: idsOf(members.rows) }) ?? findGroup()
  }

  const cards = usePart<Counts>('Counts')
  const months = usePart<LineRow>('Compliance by month')
  const scores = usePart<HeatMap>('Scores')
  const counting = latestOnly()

  function usePart<Row>(name: string) {
    const { show, ...listed } = useListedRows<Row>(name)
    return {
      show: (answer: Promise<Row[]>) => void show(answer.then((data) => ({ data: { data } }))),
      list: reactive({ ...listed, readAgain: async () => compute() }) as ListedRows<Row>,
    }
  }

  let question: { view: View; people: () => Promise<readonly Id[]>; period: object }

  /** Loads the figures for the current filters. */
  function applyFilter(find: typeof question.people = findPeople) {
    const { view, start, end } = filters
    const period = { start_dt: start || 'Start_date', end_dt: end || 'End_date' }
    question = { view, people: readOnce(find), period }
    compute()
  }

  function compute() {
    const asked = question
    /** Returns the people in question. Throws if newer filters have been applied since. */
    async function people() {
      const user_id = await asked.people()
      if (asked !== question) throw new Error('A newer question was asked')
      return user_id
    }
    const readFor = <Row>(user_id: readonly Id[], address: string, more: object = {}) =>
      read<Row>(address, { user_id, ...more, ...asked.period })
    /** Loads figures that can be joined. An address has no room for the ids of hundreds of people. */
    const ask = async <Row>(address: string, more?: object) =>
      readInBatches(await people(), (portion) => readFor<Row>(portion, address, more))
    const askScores = async (address: string, more?: object) => (await ask<ScoreRow>(address, more)).flat()

    async function count(addresses: typeof TASKS, countOf: (first: never) => unknown) {
      const counts = { total: 0, completed: 0, pending: 0, delayed: 0 }
      for (const [member, address] of Object.entries(addresses)) {
        for (const [first] of await ask<never>(address))
          counts[member as keyof Counts] += first === undefined ? 0 : Number(countOf(first)) || 0
      }
      return counts
    }

    const tasks = count(TASKS, (first) => first)
    const tickets = tasks.then(() => count(TICKETS, ({ count }: { count: unknown }) => count))
    const taskScores = tasks.then(() => askScores(TASK_SCORES, { status: 'Status' }))
    const ticketScores = taskScores.then(() => askScores(TICKET_SCORES))
    const drawn = (rows: ScoreRow[], labels = monthsOf(rows)) => (rows.length ? [scoreMap(rows, labels)] : [])
    // These are percentages of all people, so they cannot be joined.
    const readMonths = async () => readFor<LineRow>(await people(), 'assigned_tasks_empl_perform_line_chart')

    // The cards show this error.
    counting(tasks).catch(() => undefined)
    cards.show(Promise.all([tasks, tickets]).then((counts) => [cardCounts(asked.view, ...counts)]))
    months.show(taskScores.then(readMonths))
    scores.show(Promise.all([taskScores, ticketScores]).then((rows) => drawn(rows.flat())))
    if (asked.view !== 'all') tickets.then(drawAlone, () => undefined)

    /** Replaces the scores if only tasks or only tickets are shown. */
    function drawAlone() {
      if (asked !== question) return
      if (asked.view === 'tsk') {
        const own = askScores(TASK_SCORES, { status: 'status' })
        months.show(own.then(readMonths))
        scores.show(own.then((rows) => drawn(rows)))
      } else {
        const own = askScores(TICKET_SCORES)
        const others = taskScores.catch(() => [])
        scores.show(
          Promise.all([own, others]).then(([rows, more]) => drawn(rows, monthsOf([...more, ...rows]))),
        )
      }
    }
  }

  /** Loads everything again. The first figures are those of the reporting group. */
  function load() {
    Object.assign(filters, thisYear())
    void readDepartments()
    void readGroup()
    applyFilter(findGroup)
  }
  load()

  return {
    filters,
    departments,
    offered,
    members,
    counting,
    cards: cards.list,
    months: months.list,
    scores: scores.list,
    load,
    chooseDepartments,
    chooseUsers,
    toggleUsers,
    applyFilter,
  }
}
