/*
 * Connects the addresses of the checklist, task and subtask pages to their components, the rights
 * they need and the props they receive. The paths and names must agree with the places in
 * `tasksOf` and `subtasksOf`, which build the links to them. The meaning of `:id` depends on the
 * route: it is the parent when listing or adding, but the record itself when editing, where the
 * parent follows in a second parameter. Ids of parents are converted by `idOf`, while the id of an
 * edited record is passed on as the text from the address.
 */
import type { RouteLocation } from 'vue-router'
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import type { RightName } from '@/frame/session/session'
import { toId, type Id } from '@/kit/values/ids'

/**
 * All checklist pages share one page code, so they differ only in the right that they ask for.
 */
const checklists = (page_type: RightName) => ({ page_code: 'SCN_CHCK_MY_CHECKLIST', page_type })

/** Returns an id from the address. If it is missing, returns 0, which no record has. */
const idOf = (value: unknown): Id => toId(value) ?? 0

/**
 * Adding and editing a task share this component. Only the edit route passes an `id`, which is how
 * the two can be told apart.
 */
const taskForm = () => import('./ChecklistTaskForm.vue')

/** Reads the task from the path and its checklist from the query. */
const ofTask = ({ params, query }: RouteLocation) => ({
  task: idOf(params.id),
  checklist: idOf(query.chk_id),
})

/** Plain lists of checklists, of their tasks and of their subtasks. */
export const listRoutes: ScreenRoute[] = [
  screen('/process_mstr', 'process_list', () => import('./ProcessList.vue'), {
    page_code: 'SCN_PROCESS',
    page_type: 'landing',
  }),
  screen('/master_checklist', 'checklist_list', () => import('./ChecklistList.vue'), checklists('landing')),
  screen(
    '/master_checklist/add',
    'checklist_add',
    () => import('./ChecklistAdd.vue'),
    checklists('add_screen'),
  ),
  screen(
    '/master_checklist_tasks/:id',
    'checklist_task_list',
    () => import('./ChecklistTaskList.vue'),
    checklists('landing'),
    ({ params }) => ({ checklist: idOf(params.id) }),
  ),
  screen(
    '/master_checklist_tasks/add/:id',
    'checklist_task_add',
    taskForm,
    checklists('add_screen'),
    ({ params }) => ({ checklist: idOf(params.id) }),
  ),
  screen(
    '/master_checklist_tasks/edit/:id/:mstr_chk_id',
    'checklist_task_edit',
    taskForm,
    checklists('edit_screen'),
    ({ params }) => ({ checklist: idOf(params.mstr_chk_id), id: params.id }),
  ),
  screen(
    '/master_checklist_subtasks/:id',
    'checklist_subtask_list',
    () => import('./ChecklistSubtaskList.vue'),
    checklists('landing'),
    ofTask,
  ),
  screen(
    '/chcklist_subtasks/add/:id',
    'checklist_subtask_add',
    () => import('./ChecklistSubtaskAdd.vue'),
    checklists('add_screen'),
    ofTask,
  ),
  screen(
    '/chcklist_subtasks/edit/:id/:task_id',
    'checklist_subtask_edit',
    () => import('./ChecklistSubtaskEdit.vue'),
    checklists('edit_screen'),
    ({ params, query }) => ({ task: idOf(params.task_id), checklist: idOf(query.chk_id), id: params.id }),
  ),
]
