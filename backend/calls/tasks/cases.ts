import type { Call, Calls } from '../../engine/call'
import { toDay } from '../../engine/dates'
import { usersBelow } from '../../engine/people'
import { Refusal } from '../../engine/refusal'
import { isOneOf } from '../../engine/rules'
import { unguarded, visibleRow } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toIds } from '../../engine/values'
import { list } from '../../mechanisms/list'
import { plainCall } from '../../mechanisms/plain'
import { addRow, readFields, sentRows } from '../../mechanisms/write'
import { activeRoles } from '../../session/rights'
import { findTable } from '../../tables'

const cases = findTable('case_instance')
const caseTasks = findTable('casebased_tasks')

const INSTANCE = `
  active particulars description start_date start_time status completion_date expected_completion_date
  created_by updated_by completed_by owner total_record comp_record
`

const CASE_TASK = `
  case_instance_id checklist_case_id checklist_tasks_id checklist_subtasks_id task_name subtask_name assignes
  assignes_list user_name users_id status remarks dependent_on expected_date expected_time completion_date
  file_details form_name form_data completed_form_data active
`

/** Cases, each of which runs through a checklist once. */
export const caseCalls: Calls = {
  'POST case_instance': (call) => {
    const { id } = addRow(call, mayStart(call) ? unguarded(cases) : cases, call.body)
    call.records.update('case_instance', id, { status: FRESH })
    return { data: { id } }
  },
  // Those who work on a case can change its progress without further rights.
  'PUT case_instance/:id': (call) => {
    const row = visibleRow(call, cases, call.path.id)
    const changed = Object.entries(readFields(cases, call.body, row)).filter(
      ([field, value]) => !same(row[field], value),
    )
    const progress =
      concerns(call, row) && changed.every(([field]) => field === 'status' || field === 'completion_date')
    // Users can correct a case that they have started, until someone works on it.
    const isOwn = row.status === FRESH && same(row.created_by, call.user.id) && mayStart(call)
    return plainCall(call, progress || isOwn ? unguarded(cases) : cases, call.path.id)
  },
  // The client corrects a new case by replacing it, so users who have started one can also inactivate it.
  'PUT case_instance/:id/inactivate': (call) => {
    const { records, path } = call
    const { id, status, created_by } = visibleRow(call, cases, path.id)
    const isOwn = status === FRESH && same(created_by, call.user.id) && mayStart(call)
    const answer = plainCall(call, isOwn ? unguarded(cases) : cases, path.id, 'inactivate')
    for (const task of records.where('casebased_tasks', { case_instance_id: id, status: 'assigned' }))
      records.update('casebased_tasks', task.id, { active: false })
    for (const trigger of records.where('esclationtrigger', { case_instance_id: id, active: true }))
      records.update('esclationtrigger', trigger.id, { active: false, closed: true })
    return answer
  },
  'GET case_instance/:checklist_id/instance': list('case_instance', { answers: INSTANCE }),

  'POST casebased_tasks': (call) => ({ data: addTask(call, call.body) }),
  'POST casebased_tasks_multiple_insert': (call) => ({
    data: sentRows(caseTasks, call.body).map((row) => addTask(call, row)),
  }),
  // Only assignees and the people above them can close tasks and answer their forms.
  'PUT casebased_tasks/:id': (call) => {
    const row = visibleRow(call, caseTasks, call.path.id)
    const fields = readFields(caseTasks, call.body, row)
    const isOfLine = toIds(row.assignes).some((id) => usersBelow(call).has(id))
    if (!isOfLine && CLOSING.some((field) => field in fields && !same(row[field], fields[field])))
      throw new Refusal(403, 'This task is not assigned to you.')
    // Late work delays the tasks after it, so everyone involved in the case can postpone them.
    const isMoved = Object.keys(fields).every((field) => MOVING.includes(field))
    const instance = call.records.get('case_instance', row.case_instance_id)
    const moves = isMoved && instance && concerns(call, instance)
    return plainCall(call, moves ? unguarded(caseTasks) : caseTasks, call.path.id)
  },
  'GET casebased_tasks/:case_instance_id/casebse_id': list('casebased_tasks', {
    by: 'active',
    answers: CASE_TASK,
  }),
  'GET casebased_tasks/:checklist_case_id/checklist_id': list('casebased_tasks', {
    by: 'active',
    answers: `${CASE_TASK} case_initial_date case_particulars_name`,
  }),
  // Updates the status of a case from that of its tasks.
  'GET updated_by_casebasedtask': (call) => {
    const { records, now, query } = call
    const { id, status } = visibleRow(call, cases, query.one('casebased_id'))
    const tasks = records.where('casebased_tasks', { case_instance_id: id, active: true })
    const done = tasks.filter((task) => task.status === 'completed').length
    if (done && status !== 'Completed')
      records.update(
        'case_instance',
        id,
        done === tasks.length
          ? { status: 'Completed', completion_date: toDay(now) }
          : { status: 'In Progress' },
      )
    return { data: [] }
  },
}

const CLOSING = ['status', 'remarks', 'completion_date', 'file_details', 'completed_form_data']

const MOVING = ['expected_date', 'expected_time']

/** The status of a case that no one has worked on yet. */
const FRESH = 'Just Added'

/** Whether the user is involved in a case, or above someone who has a task in it. */
const concerns = (call: Call, row: Row) =>
  isOneOf(call, cases, row) ||
  call.records
    .holding('casebased_tasks', 'case_instance_id', row.id)
    .some(({ assignes }) => toIds(assignes).some((id) => usersBelow(call).has(id)))

/** Whether the user can start cases, by a right to the screen or by a feature of a role. */
const mayStart = ({ user, records }: Call) =>
  user.may('SCN_CHCK_CASE_BASED', 'add_screen') ||
  user.may('SCN_CHCK_CASE_BASED', 'edit_screen') ||
  activeRoles(records, user.record.roles)
    .flatMap(({ features }) => toIds(features))
    .some((feature) => records.get('features', feature)?.code === 'CREATE_INS')

/** Adds a task to a case. New tasks are always open. */
function addTask(call: Call, body: unknown): Row {
  const { id } = addRow(call, caseTasks, body)
  const { assignes, checklist_case_id } = call.records.update('casebased_tasks', id, { status: 'assigned' })
  return { id, assignes, checklist_case_id }
}
