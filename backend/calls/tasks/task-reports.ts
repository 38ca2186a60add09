/*
 * Answers report calls about assigned and case-based tasks. The filter call cuts the people asked
 * for down to the user's reporting line, then passes three sets of rows through one local
 * function, which filters them by state, period, holder and query keys before giving them the
 * report's names. The other four calls are lists set up by one helper and differ in table, id and
 * fields. Of the two exported functions, one drops people outside the line and the other refuses
 * them.
 */
import type { Call, Calls } from '../../engine/call'
import { chosen, filterRows, inPeriod, readKeys } from '../../engine/filters'
import { usersBelow } from '../../engine/people'
import { presenter } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import { visibleRows } from '../../engine/scope'
import type { Names, Row, Table } from '../../engine/table'
import { toId, toIds, words } from '../../engine/values'
import { list, type ListOptions } from '../../mechanisms/list'
import { workAhead } from '../../mechanisms/tasks/work-ahead'
import { findTable } from '../../tables'

/** Returns the people asked for, limited to the user and everyone below them. */
export function askedPeople(call: Call): Set<number> {
  const line = usersBelow(call)
  // Ids outside the line are dropped without an error. If none are left, the set is empty and the
  // filter report has no rows.
  return new Set(toIds(call.query.list('user_id')).filter((id) => line.has(id)))
}

/** Returns the user asked for. Throws unless that is the signed-in user or someone below them. */
export function userBelow(call: Call, id: unknown): number {
  const user = toId(id)
  if (!user) throw new Refusal(422, 'The id of the user is missing.')
  // The line includes the user, so asking for oneself passes.
  if (!usersBelow(call).has(user)) throw new Refusal(403, 'This person does not report to you.')
  return user
}

const REPORT = words(`
  task_name subtask_name subtask_id user_name start_date end_time status completion_date form_name form_data
  completed_form_data remarks file_details time_taken_to_close slab_flag with_slab without_slab
`)

const NAMES: Names = {
  subtask_id: ({ checklist_subtasks_id }) => checklist_subtasks_id ?? null,
  // The client gets 0 instead of an empty list.
  file_details: ({ file_details }) => (Array.isArray(file_details) && file_details.length ? file_details : 0),
}

const reported = (name: string, names: Names = {}): Table => {
  const table = findTable(name)
  // Later spreads win, so the names given here replace those of the table. Working on a copy
  // leaves the shared table as it was.
  return { ...table, names: { ...table.names, ...NAMES, ...names } }
}

const occurrences = reported('assigned_tasks')
/**
 * Case-based tasks keep their dates in expected_date and expected_time, which the report shows as
 * start_date and end_time.
 */
const caseTasks = reported('casebased_tasks', { start_date: 'expected_date', end_time: 'expected_time' })

/** Returns the call for the form answers of a task or subtask. `ofTask` leaves out those of its subtasks. */
const answersTo = (name: string, by: string, answers: string, only?: ListOptions['only']) =>
  list(name, { where: { active: true }, by, answers, only })
const ofTask = ({ checklist_subtasks_id }: Row) => !checklist_subtasks_id

const OF_TASK = 'task_id=checklist_tasks_id'
const OF_SUBTASK = 'subtask_id=checklist_subtasks_id'
const OCCURRENCE = 'user_name start_date end_time completion_date completed_form_data form_data form_name'
const CASE_TASK = 'assignes_list completion_date completed_form_data form_data'

/** Reports on the work of people, with the answers to its forms. */
export const taskReportCalls: Calls = {
  'GET assigned_tasks_get_all_report/filter': (call) => {
    const { records, query } = call
    const people = askedPeople(call)
    const isAsked = inPeriod(query)
    const show = (table: Table, rows: Row[], holder: string, day: string) => {
      // Only an `active` of false drops a row, so one without the field stays. The holder field
      // may list several people, and one match is enough.
      const own = rows.filter(
        (row) => row.active !== false && isAsked(row[day]) && toIds(row[holder]).some((id) => people.has(id)),
      )
      return filterRows(records, table, own, query, KEYS).map(presenter(records, table, REPORT))
    }
    // Placeholders count as no date: start_dt=Start_date leaves `from` undefined.
    const [from, to] = ['start_dt', 'end_dt'].map((key) => chosen(key, query.list(key))[0])
    return {
      data: show(occurrences, visibleRows(call, occurrences), 'users_id', 'start_date'),
      casebased_tasks: show(caseTasks, visibleRows(call, caseTasks), 'assignes', 'expected_date'),
      virtual_assigned_tasks: show(
        occurrences,
        workAhead(records, people, from, to),
        'users_id',
        'start_date',
      ),
    }
  },

  'GET assigned_tasks_get/:task_id/task_level_assign': answersTo(
    'assigned_tasks',
    OF_TASK,
    OCCURRENCE,
    ofTask,
  ),
  'GET assigned_tasks_get/:subtask_id/subtask_level_assign': answersTo(
    'assigned_tasks',
    OF_SUBTASK,
    OCCURRENCE,
  ),
  'GET casebasedtask_get/:task_id/task_level_assign': answersTo(
    'casebased_tasks',
    OF_TASK,
    CASE_TASK,
    ofTask,
  ),
  'GET casebasedtask_get/:subtask_id/subtask_level_assign': answersTo(
    'casebased_tasks',
    OF_SUBTASK,
    CASE_TASK,
  ),
}

/**
 * chck_id is matched through a dotted path, while status and entity_id are fields of the row
 * itself. Handlers read this constant only when a call runs, so it can stand below them.
 */
const KEYS = readKeys('chck_id=checklist_tasks_id.checklist_id status entity_id')
