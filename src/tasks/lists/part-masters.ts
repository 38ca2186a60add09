/*
 * Defines the lists and forms for the tasks of a checklist and the subtasks of a task.
 * `partMaster` holds what both share, and each definition is spread over it last, so its own
 * values win. The rights are checked when a definition is built, so they must be known by then.
 * The parent's id is fixed at the same moment and goes into every address, so another parent needs
 * a new definition.
 */
import { $tenant } from '@/frame/requests/http'
import { screen_auth } from '@/frame/session/rights'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import {
  column,
  form,
  text,
  type MasterDefinition,
  type MemberOf,
  type StoredRecord,
} from '@/frame/masters/definition'
import { findAdded } from './find-added'

/** Returns the definition of a list whose records belong to a checklist or to a task. */
const partMaster = (master: MemberOf<'client' | 'code' | 'columns' | 'changed'>): MasterDefinition => ({
  client: $tenant,
  code: 'SCN_CHCK_MY_CHECKLIST',
  columns: [column('Name', 'name'), column('Description', 'description')],
  changed: {
    inactivate: 'Inactivated successfully',
    activate: 'Activated successfully. If the assigned work was deleted, too, assign it again.',
    in: 'toast',
  },
  // Users who may add records may also inactivate them.
  unasked: screen_auth('SCN_CHCK_MY_CHECKLIST', 'add_screen') ? ['delete_screen'] : [],
  ...master,
})

/** Returns the form of a task or subtask. It can be saved without a name. */
const partForm = (heading: string, name: string) => ({
  heading,
  fields: [
    text('name', name, { placeholder: 'Name' }),
    text('description', 'Description', { placeholder: 'Description' }),
  ],
  ready: () => true,
})

/**
 * The list on the page and the search after a lost response share this address. For checklist 4
 * and active tasks it is `chcklist_tasks/4/tasks?active=true`.
 */
export const tasksAddress = (checklist: Id, active: boolean) =>
  path`chcklist_tasks/${checklist}/tasks?active=${active}`

/** Returns the definition of a checklist's list of tasks. `known` returns the tasks it already has. */
export const tasksOf = (checklist: Id, known?: () => readonly StoredRecord[]): MasterDefinition =>
  partMaster({
    title: 'Tasks',
    one: 'task',
    table: 'chcklist_tasks',
    places: {
      landing: { path: path`/master_checklist_tasks/${checklist}`, name: 'checklist_task_list' },
      add: { path: path`/master_checklist_tasks/add/${checklist}`, name: 'checklist_task_add' },
      edit: { path: path`/master_checklist_tasks/edit/:id/${checklist}`, name: 'checklist_task_edit' },
    },
    list: (active) => tasksAddress(checklist, active),
    add: form({
      ...partForm('Add Task', 'Task Name'),
      // The form has no field for the checklist, so its id is added here. Without it the task
      // would belong to none.
      record: (values) => ({ ...values, checklist_id: checklist }),
      // Looks only among the active tasks of this checklist, for one with the name and description
      // that were sent.
      find: (sent) => findAdded(tasksAddress(checklist, true), sent),
      known,
    }),
    edit: form(partForm('Edit Task', 'Task')),
  })

/**
 * Also used by `subtaskAdder`, which looks here for a subtask whose response was lost.
 */
export const subtasksAddress = (task: Id, active: boolean) =>
  path`chcklist_subtasks/${task}/subtasks?active=${active}`

/**
 * Has a place for adding but no form for it: `subtaskAdder` creates subtasks, because they also
 * take over the plan, the form and the people of their task. Records are sent under `wrapper`,
 * which is spelled differently from the table.
 */
export const subtasksOf = (task: Id, checklist: Id): MasterDefinition =>
  partMaster({
    title: 'Subtasks',
    one: 'subtask',
    table: 'chcklist_subtasks',
    wrapper: 'chcklist_sub_tasks',
    places: {
      landing: {
        path: path`/master_checklist_subtasks/${task}?chk_id=${checklist}`,
        name: 'checklist_subtask_list',
      },
      add: { path: path`/chcklist_subtasks/add/${task}?chk_id=${checklist}`, name: 'checklist_subtask_add' },
      edit: {
        path: path`/chcklist_subtasks/edit/:id/${task}?chk_id=${checklist}`,
        name: 'checklist_subtask_edit',
      },
    },
    list: (active) => subtasksAddress(task, active),
    edit: form(partForm('Edit SubTask', 'SubTask')),
  })
