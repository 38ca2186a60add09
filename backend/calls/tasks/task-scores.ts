import type { Calls, Handler } from '../../engine/call'
import { isOpen } from '../../mechanisms/tasks/first-work'
import { list, type ListOptions } from '../../mechanisms/list'

const SCORE = 'slab_flag with_slab without_slab'
const closed = { active: true, status: 'completed' }

/** Returns the call for the scores of closed work, whenever it was closed. */
const scores = (name: string) => list(name, { where: closed, by: 'entity_id', answers: SCORE })

/** Returns the call for the closed work of a period, with when it was due and how late it was. */
const closedWork = (name: string, date: string, answers: string) =>
  list(name, {
    where: closed,
    by: 'entity_id',
    date,
    answers: `${answers} ${date} time_taken_to_close ${SCORE}`,
  })

/** Returns the call for the amount of open work. */
const openCount = (name: string, only: ListOptions['only']): Handler => {
  const read = list(name, { where: { active: true }, only, by: 'entity_id', answers: '' })
  return (call) => ({ data: [(read(call) as { data: unknown[] }).data.length] })
}

/** Calls for the scores and delays of closed work, and for the amount of open work. */
export const taskScoreCalls: Calls = {
  'GET assigned_tasks_completed': scores('assigned_tasks'),
  'GET completed_casebased_tasks': scores('casebased_tasks'),
  'GET get_ticketScore/ticket_allocation': scores('ticket_allocation'),

  'GET employee_assigned_count': openCount('assigned_tasks', isOpen),
  'GET assigned_casebased_tasks_count': openCount('casebased_tasks', isOpen),
  'GET all_assignedtickets_count': openCount('ticket_allocation', ({ status }) => status !== 'completed'),

  'GET assigned_tasks_completed_filter': closedWork(
    'assigned_tasks',
    'completion_date',
    'task_name start_date end_time user_name',
  ),
  'GET completed_casebased_tasks_filter': closedWork(
    'casebased_tasks',
    'completion_date',
    'task_name expected_date expected_time user_name',
  ),
  'GET get_ticketScore/ticket_allocation/filter': closedWork(
    'ticket_allocation',
    'closed_date',
    'ticket_no ticket_expected_close_date assigned_to_name',
  ),
}
