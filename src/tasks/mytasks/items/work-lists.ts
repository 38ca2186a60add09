import { computed, reactive, ref } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { EvidenceFile } from '@/kit/answers/use-evidence'
import { emptyIfMissing, useListedRows, type ListAnswer } from '@/kit/lists/listed-rows'
import type { ReadTicket } from '@/helpdesk/tickets/ticket'
import { askBeforeLeaving } from '@/kit/forms/leaving'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { today } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import type { Occurrence } from '../../plan/occurrence'
import { mayClose, type ClassedCaseTask } from '../due-class'
import { leftUnfinished } from '../closing/unfinished'
import { hasNotes, notesStored, type Noted } from './notes'
import { toTaskItem, type TaskItem } from './task-item'

/** A task of a case. When it is due depends on the case, and other tasks may have to be done first. */
export interface CaseItem extends ClassedCaseTask {
  id: Id
  casebased_id: Id
  checklist_id: Id
  checklist_name: string | null
  checklist_tasks_id: Id
  task_name: string
  subtask_name: string | null
  case_particulars_name: string | null
  case_initial_date: string | null
  assignes_list: string[] | null
  status: string
  remarks: string | null
  file_details: EvidenceFile[] | null
  form_name: string | null
  form_data: unknown
  completed_form_data: unknown
  project_flag: 'CHCK'
  project_type: 'CaseBased'
  /** Whether everything that the task depends on is done. */
  toBeOpenforCLose: boolean
}

export interface TicketItem extends ReadTicket {
  project_flag: 'TKT'
}

export interface VisitItem extends Record<string, unknown> {
  id: Id
  sat_date: string | null
  project_flag: 'VST'
}

export type WorkItem = TaskItem | CaseItem | TicketItem | VisitItem

/** What a screen lists besides tasks. */
interface Scope {
  tickets?: boolean
  cases?: boolean
  /** Visits to customers. */
  visits?: boolean
}

interface Whose {
  user: Id
  /** First day of the lists ("YYYY-MM-DD"). Null lists all work ever assigned, including closed tickets. */
  from: string | null
}

/** How long loaded lists count as recent, in milliseconds. */
const FRESH = 60_000

const toCaseItem = (row: CaseItem): CaseItem => ({
  ...row,
  toBeOpenforCLose: mayClose(row),
  project_flag: 'CHCK',
  project_type: 'CaseBased',
})

interface Lasting {
  id: Id
  chip_select?: string | null
  completed_form_data?: unknown
}

const hasAnswers = ({ completed_form_data }: Lasting) => [completed_form_data ?? []].flat().length > 0

/**
 * Returns a function that turns rows into items. An item stays the same object when it is reloaded, so that
 * cards, panes and dialogs keep what the user has entered until it is saved.
 */
function lasting<Stored, Item extends Noted & Lasting>(toItem: (row: Stored, index: number) => Item) {
  const known = new Map<string, Item>()
  return (row: Stored, index: number): Item => {
    const read = toItem(row, index)
    const item = known.get(String(read.id)) ?? (reactive(read) as Item)
    const { remarks, file_details, chip_select = null, completed_form_data } = item
    const notes = hasNotes(item) && { remarks, file_details }
    const answers = hasAnswers(item) && !hasAnswers(read) && { completed_form_data }
    Object.assign(item, read)
    notesStored(item)
    Object.assign(item, notes, answers, chip_select && { chip_select })
    known.set(String(read.id), item)
    return item
  }
}

/**
 * Loads the work of one user, and shows it as soon as the tasks are there. Each list reports its own failure.
 * Responses to an earlier load are ignored, and the work of two users is never mixed.
 */
export function useWorkLists(scope: Scope) {
  const entity_id = session.text('ENTITY_ID')
  const tasks = useListedRows<Occurrence, TaskItem>(
    'Tasks',
    lasting((row, index) => toTaskItem(row, index, last?.from ?? undefined)),
  )
  const cases = useListedRows<CaseItem>('Tasks of cases', lasting(toCaseItem))
  const tickets = useListedRows<TicketItem>('Tickets', (row) => ({ ...row, project_flag: 'TKT' }))
  const visits = useListedRows<VisitItem>('Visits', (row) => ({ ...row, project_flag: 'VST' }))
  const others = [cases, tickets, visits]
  /** The user whose tasks are listed. */
  const listedUser = ref<Id>()
  let newest = 0
  askBeforeLeaving(() => [...tasks.rows.value, ...cases.rows.value].some(hasNotes))

  let last: Whose | undefined
  let lastAt = 0

  async function load(whose: Whose) {
    const { user, from } = (last = whose)
    lastAt = Date.now()
    const mine = ++newest
    const ask = <Row>(address: string, params: object) =>
      emptyIfMissing(
        $tenant.get<{ data: Row[] }>(address, { params: { user_id: user, ...params, entity_id } }),
      )
    const asked = {
      tasks: emptyIfMissing(
        $tenant.get<{ data: Occurrence[] }>(path`tasks_assigned/${user}/show/${from ?? 'noDate'}`, {
          params: { entity_id },
        }),
      ),
      tickets:
        scope.tickets &&
        (from
          ? ask<TicketItem>('/gettickets/getAssignedTickets', { from_date: `${from} 00:00:00` }).then(
              only(waitingFor(user)),
            )
          : ask<TicketItem>('/gettickets/getAllTickets', {})),
      cases:
        scope.cases &&
        ask<CaseItem>('/get_casebased_for_showlist', { status: ['assigned'], from_date: from ?? 'fromDate' }),
      visits: scope.visits && ask<VisitItem>('getclientvisits_summary', {}),
    }
    // The other lists report their failures once the tasks are there.
    for (const other of [asked.tickets, asked.cases, asked.visits]) if (other) other.catch(() => {})
    await tasks.show(asked.tasks)
    if (mine !== newest || tasks.failed.value) return
    void finishLeft()
    if (listedUser.value !== user) {
      for (const list of others) {
        list.rows.value = []
        list.count.value = undefined
      }
    }
    listedUser.value = user
    await Promise.all([
      asked.tickets && tickets.show(asked.tickets),
      asked.cases && cases.show(asked.cases),
      asked.visits && visits.show(asked.visits),
    ])
  }

  /** Creates the next dates that an earlier page could not create. */
  async function finishLeft() {
    if (!leftUnfinished().length) return
    const work = await import('../closing/finish-left')
    if (await work.finishLeft()) await loadAgain()
  }

  /** Reloads the lists, with everything that was done elsewhere. */
  const loadAgain = () => last && load(last)

  /** Reloads the lists when the user returns, unless they are recent: they can contain years of work. */
  function refresh(reload: () => unknown = loadAgain) {
    const isRead = [tasks, ...others].every(({ failed }) => !failed.value)
    if (!isRead || Date.now() - lastAt >= FRESH) void reload()
  }

  return {
    tasks: reactive(tasks),
    cases: reactive(cases),
    tickets: reactive(tickets),
    /** Today's visits. */
    visits: reactive({ ...visits, rows: computed(() => visits.rows.value.filter(isOfToday)) }),
    /** The number of visits on earlier days that have been neither attended nor cancelled. */
    leftVisits: computed(() => visits.rows.value.filter(isLeft).length),
    listedUser,
    load,
    refresh,
  }
}

/** Returns a function that removes the other rows from a response. */
const only =
  <Row>(isShown: (row: Row) => boolean) =>
  (answer: ListAnswer<Row>): ListAnswer<Row> => ({ data: { data: listOf<Row>(answer).filter(isShown) } })

const isOfToday = ({ sat_date }: VisitItem) => sat_date === today()

/** Whether a visit has been neither attended nor cancelled. */
export const isOpenVisit = ({ status }: VisitItem) => status === 'Scheduled'

const isLeft = (visit: VisitItem) =>
  isOpenVisit(visit) && Boolean(visit.sat_date) && visit.sat_date! < today()

/** Whether the user has to act on a ticket. Once its work is done, the user who raised it has to respond. */
const waitingFor =
  (user: Id) =>
  ({ ticket_status, raised_by }: TicketItem) =>
    ticket_status === 'Awaiting response'
      ? sameId(raised_by, user)
      : ticket_status !== 'Closed' && ticket_status !== 'Cancelled'
