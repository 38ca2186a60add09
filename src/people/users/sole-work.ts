import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { sameId, toIds, type Id } from '@/kit/values/ids'

interface CaseTask {
  task_name: string
  subtask_name?: string | null
  case_particulars_name?: string | null
  assignes_list?: string[] | null
  status: string
}

interface Ticket {
  tkt_id: string
  ticket_status: string | null
  hold_by?: Id | null
  raised_by?: Id | null
  assigned_to?: Id[] | null
}

/** A date before the first ticket. */
const EVER = '2000-01-01 00:00:00'

/** The statuses of tickets that their assignees are not working on. */
const RESTING = ['Hold', 'Awaiting response', 'Closed', 'Cancelled']

export interface SoleWork {
  /** Case tasks, and tickets that the user put on hold or must respond to. No one else can finish them. */
  unfinished: string[]
  /** Tickets without another assignee. Others may be able to reassign them. */
  tickets: string[]
}

/** Returns the open work that no one else has. */
export async function soleWork(user: Id, missed: (error: unknown) => void): Promise<SoleWork> {
  const entity_id = session.text('ENTITY_ID')
  async function ask<Row>(address: string, params: object): Promise<Row[]> {
    try {
      return listOf(await $tenant.get(address, { params: { user_id: user, ...params, entity_id } }))
    } catch (error) {
      missed(error)
      return []
    }
  }
  const [tasks, tickets] = await Promise.all([
    ask<CaseTask>('get_casebased_for_showlist', { status: ['assigned'], from_date: 'fromDate' }),
    ask<Ticket>('gettickets/getAssignedTickets', { from_date: EVER }),
  ])
  const unfinished = [
    ...tasks
      .filter(({ status, assignes_list }) => status === 'assigned' && assignes_list?.length === 1)
      .map((task) =>
        [task.subtask_name || task.task_name, task.case_particulars_name].filter(Boolean).join(' of '),
      ),
    ...tickets
      .filter(
        ({ ticket_status, hold_by, raised_by }) =>
          (ticket_status === 'Hold' && sameId(hold_by, user)) ||
          (ticket_status === 'Awaiting response' && sameId(raised_by, user)),
      )
      .map(({ tkt_id }) => `ticket ${tkt_id}`),
  ]
  const own = tickets.filter(({ ticket_status, assigned_to }) => {
    const [assignee, ...others] = toIds(assigned_to)
    return sameId(assignee, user) && others.length === 0 && !RESTING.includes(ticket_status ?? '')
  })
  return { unfinished, tickets: own.map(({ tkt_id }) => tkt_id) }
}
