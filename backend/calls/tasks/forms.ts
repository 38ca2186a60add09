/*
 * Lists, reads and writes forms that stand alone and forms that belong to checklist tasks.
 * `isOpenTo` decides both which master forms a list shows and who may fill in a form. All other
 * writes go through the guarded table, and a single kind of write is let past that guard.
 */
import type { Call, Calls } from '../../engine/call'
import { presenter } from '../../engine/present'
import { unguarded, visibleRow, visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toIds } from '../../engine/values'
import { list } from '../../mechanisms/list'
import { plainCall } from '../../mechanisms/plain'
import { readFields } from '../../mechanisms/write'
import { findTable } from '../../tables'
import { userBelow } from './task-reports'

const forms = findTable('form_maintenance')

/** Whether a user has created a form or is named in it, and so can see it and fill it in. */
const isOpenTo = (user: number, form: Row) => same(form.created_by, user) || toIds(form.users).includes(user)

const masters = list('form_maintenance', {
  where: { active: true, form_type: 'Master' },
  only: (form, { query }) => isOpenTo(Number(query.one('users')), form),
  by: 'entity_id',
  answers: 'form_name description created_by form_data completed_form_data',
  names: { created_by: 'created_by' },
})

/** Independent forms, and forms of tasks. */
export const formCalls: Calls = {
  'GET get_all_forms_master': (call) => {
    // The result is dropped, as the call matters for its check: the `only` filter of `masters`
    // takes `users` from the query as given.
    userBelow(call, call.query.one('users'))
    return masters(call)
  },
  'PUT form_maintenance/:id': (call) => {
    const form = visibleRow(call, forms, call.path.id)
    const [field, ...others] = Object.keys(readFields(forms, call.body, form))
    // A body with `completed_form_data` alone counts as filling in. A second field, or no field at
    // all, leaves this false, and the write then meets the normal rules of the table.
    const fills = field === 'completed_form_data' && others.length === 0
    return plainCall(call, fills && isOpenTo(call.user.id, form) ? unguarded(forms) : forms, call.path.id)
  },
  'GET form_maintenance_get/:checklist_id/:task_id/task_level': (call) => formOf(call, null),
  'GET form_maintenance_get/:checklist_id/:task_id/:subtask_id/subtask_level': (call) =>
    formOf(call, call.path.subtask_id),
  'GET form_maintenance_get_filter': list('form_maintenance', {
    where: { active: true },
    only: ({ checklist_tasks_id }) => Boolean(checklist_tasks_id),
    by: 'chck_id=checklist_id entity_id',
    date: 'inserted_at',
    answers: 'form_name checklist_name template_name task_name checklist_tasks_id checklist_subtasks_id',
    names: {
      task_name: ({ checklist_tasks_id, checklist_subtasks_id }, records) =>
        records.get('chcklist_subtasks', checklist_subtasks_id)?.name ??
        records.get('chcklist_tasks', checklist_tasks_id)?.name,
    },
  }),
}

/** Returns the form of a task or subtask, or 0 if there is none. */
function formOf(call: Call, subtask: string | null | undefined) {
  // Path members are text, so ids are compared as text. At task level `subtask` is null and a row
  // without a subtask also gives 'null', which leaves out the forms of subtasks.
  const found = visibleRows(call, forms).filter(
    (row) =>
      row.active !== false &&
      String(row.checklist_id) === call.path.checklist_id &&
      String(row.checklist_tasks_id) === call.path.task_id &&
      String(row.checklist_subtasks_id ?? null) === String(subtask),
  )
  return { data: found.length ? found.map(presenter(call.records, forms)) : 0 }
}
