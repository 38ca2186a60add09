import type { Call, Calls } from '../../engine/call'
import { present } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import { visibleRow } from '../../engine/scope'
import type { Row, Table } from '../../engine/table'
import { same, toIds } from '../../engine/values'
import { change } from '../../mechanisms/change'
import { firstDue, fullTime, isOpen, responsible, startWork } from '../../mechanisms/tasks/first-work'
import { count } from '../../mechanisms/numbers'
import { plainCall } from '../../mechanisms/plain'
import { reportRows } from '../../mechanisms/reports'
import { holds } from '../../mechanisms/sets'
import { addRow, changeRow, readFields, sentRows } from '../../mechanisms/write'
import { findTable } from '../../tables'

const occurrences = findTable('assigned_tasks')
const slots = findTable('checklist_frequency')
const tasks = findTable('chcklist_tasks')
const subtasks = findTable('chcklist_subtasks')

const OF_CHECKLIST = 'checklist_id=checklist_tasks_id.checklist_id'
const OF_TASK = 'task_id=checklist_tasks_id'
const OF_SUBTASK = 'subtask_id=checklist_subtasks_id'

/** Returns the call that counts open work. `openRemoval` returns the one that removes it. */
const openCount = (by: string) => count('assigned_tasks', { by, only: isOpen })
const openRemoval = (by: string) => change('assigned_tasks', { by, only: isOpen, remove: true })

/** The work that users get from the plans of checklists, and the reports on it. */
export const assignedWorkCalls: Calls = {
  // If the same time is sent again for the same person, the existing row is updated.
  'POST checklist_frequency': (call) => {
    const sent = readFields(slots, call.body)
    const known = call.records
      .holding('checklist_frequency', 'checklist_tasks_id', sent.checklist_tasks_id)
      .find((row) => SLOT.every((field) => same(row[field] ?? null, sent[field] ?? null)))
    const row = known ? changeRow(call, slots, known.id, call.body) : addRow(call, slots, call.body)
    return { data: present(call.records, slots, row) }
  },
  'DELETE delete_existing/:task_id/delete': change('checklist_frequency', {
    by: OF_TASK,
    only: ({ checklist_subtasks_id }) => !checklist_subtasks_id,
    remove: true,
  }),

  'POST assigned_tasks': (call) => ({
    data: present(call.records, occurrences, dated(call, addWork(call, call.body))),
  }),
  'POST assigned_tasks_multiple_insert': (call) => ({
    data: sentRows(occurrences, call.body).map((row) =>
      present(call.records, occurrences, addWork(call, row)),
    ),
  }),
  'POST assigned__tasks_update_multiple': (call) => ({
    data: sentRows(occurrences, call.body).map((row) =>
      present(call.records, occurrences, changeRow(call, occurrences, row.id, row)),
    ),
  }),
  'PUT chcklist_tasks/:id': (call) => passOn(call, tasks),
  'PUT chcklist_subtasks/:id': (call) => passOn(call, subtasks),
  'GET holiday_weekoff_skip_assign_task': (call) => {
    if (call.query.one('flags') !== 'SubTask') throw new Refusal(422, 'This is not a subtask.')
    const subtask = visibleRow(call, subtasks, call.query.one('task_id'))
    const task = call.records.need('chcklist_tasks', subtask.checklist_tasks_id)
    const rows = toIds(subtask.assignes).length ? startWork(call.records, task, subtask) : []
    return { data: rows.map((row) => present(call.records, occurrences, row)) }
  },

  'GET chck_existing_assign_check/:checklist_id/check_count': openCount(OF_CHECKLIST),
  'GET chck_existing_assign_task/:task_id/task_count': openCount(OF_TASK),
  'GET chck_existing_assign_subtasks/:subtask_id/sub_task_count': openCount(OF_SUBTASK),
  'DELETE delete_existing_assign_check/:checklist_id/check_delete': openRemoval(OF_CHECKLIST),
  'DELETE delete_existing_assign_task/:task_id/task_delete': openRemoval(OF_TASK),
  'DELETE delete_existing_assign_subtasks/:subtask_id/sub_task_delete': openRemoval(OF_SUBTASK),

  'GET checklist_tasks_report_vitalscope_getby_checklistId': reportRows(
    'assigned_tasks',
    OF_TASK,
    'start_date',
  ),
}

/** Fields that distinguish one time of a plan from another. */
const SLOT = [
  'users_id',
  'checklist_subtasks_id',
  'day_of_the_week',
  'day_of_the_month',
  'start_date',
  'start_time',
]

/** Adds work with full times. It is open unless it is sent with a different status. */
function addWork(call: Call, body: unknown): Row {
  const row = addRow(call, occurrences, body)
  const { status, start_time, end_time } = row
  return call.records.update('assigned_tasks', row.id, {
    status: status ?? 'assigned',
    start_time: fullTime(start_time),
    end_time: fullTime(end_time),
  })
}

/** The frequencies of work that may arrive without a date. Any other work has to name its date. */
const REPEATED = ['Daily', 'Weekly', 'Monthly']

/** Gives work that was sent without a date the first one on which it is due. */
function dated({ records }: Call, row: Row): Row {
  if (row.start_date || !REPEATED.includes(String(row.frequency))) return row
  const due = firstDue(records, row, { holder: records.get('users', row.users_id) })
  return records.update('assigned_tasks', row.id, { start_date: due?.start_date ?? null })
}

/**
 * Changes a task or subtask. Assignees can always hand over their work for good. The right to add checklists
 * is enough to mark a task as having subtasks.
 */
function passOn(call: Call, table: Table): unknown {
  const { records, path, user } = call
  const work = visibleRow(call, table, path.id)
  const fields = readFields(table, call.body, work)
  const task = table === tasks ? work : records.need('chcklist_tasks', work.checklist_tasks_id)
  const isOnly = (...names: string[]) => Object.keys(fields).every((field) => names.includes(field))
  const passes = isOnly('assignes', 'department_list')
  const marks = table === tasks && isOnly('subtask_status') && user.may('SCN_CHCK_MY_CHECKLIST', 'add_screen')
  const isDoer = () => responsible(records, task, work).includes(user.id) || holds(work, fields)
  if (!marks && !(passes && isDoer())) return plainCall(call, table, path.id)
  return { data: present(records, table, records.update(table.name, work.id, fields)) }
}
