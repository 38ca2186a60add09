/*
 * Connects the addresses for checklists, tasks, assigned work and reminders to handlers built by
 * shared mechanisms. What differs between them is the table, the fields that the address is
 * matched to, and the conditions a row has to meet. One handler, `closeTriggers`, serves four
 * addresses that name the work in different ways, by task, subtask, user or case.
 */
import type { Calls } from '../engine/call'
import { bulk } from '../mechanisms/bulk'
import { change } from '../mechanisms/change'
import { check } from '../mechanisms/check'
import { list } from '../mechanisms/list'
import { replaceSet } from '../mechanisms/sets'

/** Closes the pending reminders of what the address names. */
const closeTriggers = change('esclationtrigger', {
  where: { active: true },
  set: { active: false, closed: true },
})

/**
 * In `by`, the name on the left comes from the address and the one on the right is a field of the
 * table; a dot follows a reference, so assigned work is matched to a checklist through its task.
 * The three removals of assigned work also require the status `assigned`, so work in another
 * status stays. The `esclationtriggerupdate` addresses change rows although they are GET calls, so
 * they must not be cached or repeated as plain reads.
 */
export const taskCalls: Calls = {
  'GET validate_checklist_name': check('chcklistmasters'),
  'GET chcklistmasters/:id/view': list('chcklistmasters'),
  'GET chcklist_tasks/:checklist_id/tasks': list('chcklist_tasks'),
  'GET chcklist_subtasks/:checklist_tasks_id/subtasks': list('chcklist_subtasks'),
  'GET case_instance/:checklist_id/instance': list('case_instance'),
  'GET casebased_tasks/:case_instance_id/casebse_id': list('casebased_tasks'),
  'GET get_all_forms_master': list('form_maintenance'),

  'POST assigned__tasks_update_multiple': bulk('assigned_tasks'),
  'POST esclationtriggerbulk': bulk('esclationtrigger'),
  'POST multipleInsert/chckvisitFrequency': replaceSet('chckvisitFrequency', ['task_id']),

  'PUT chcklist_tasks_visit/:id': change('chcklist_tasks', {}),
  'PUT chcklist_sub_tasks_visit/:id': change('chcklist_subtasks', {}),
  'DELETE delete_existing/:task_id/delete': change('checklist_frequency', {
    by: 'task_id=checklist_tasks_id',
    remove: true,
  }),
  'DELETE delete_existing_assign_check/:checklist_id/check_delete': change('assigned_tasks', {
    by: 'checklist_id=checklist_tasks_id.checklist_id',
    where: { status: 'assigned' },
    remove: true,
  }),
  'DELETE delete_existing_assign_task/:task_id/task_delete': change('assigned_tasks', {
    by: 'task_id=checklist_tasks_id',
    where: { status: 'assigned' },
    remove: true,
  }),
  'DELETE delete_existing_assign_subtasks/:subtask_id/sub_task_delete': change('assigned_tasks', {
    by: 'subtask_id=checklist_subtasks_id',
    where: { status: 'assigned' },
    remove: true,
  }),

  'GET esclationtriggerupdate/:task_id/:user_id/onlytsk': closeTriggers,
  'GET esclationtriggerupdate/:task_id/:subtask_id/:user_id/onlysubtsk': closeTriggers,
  'GET esclationtriggerupdate/:task_id/:case_instance_id/onlytskcase': closeTriggers,
  'GET esclationtriggerupdate/:task_id/:subtask_id/:case_instance_id/onlysubtskcase': closeTriggers,
}
