/*
 * Maps the addresses of the template library to lazily loaded pages and turns each address into
 * the values its page works with. The entry pages share two components: the list is told a level,
 * the form a kind, and both get a place that says which type, checklist and task they belong to.
 * Two older-style addresses only redirect to the process list with a type in the query. The entry
 * routes are spread into the exported list at its end.
 */
import type { RouteLocation } from 'vue-router'
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import { toId } from '@/kit/values/ids'
import type { EntryPlace } from './entries/entry-lists'

/**
 * Only the library page and its view carry this page code. The `as const` keeps the values as
 * literal types instead of plain strings.
 */
const tenantsToo = { page_code: 'SCN_TEMPLATE_LIBRARY', page_type: 'landing', iscommontoshow: true } as const
const owner = { iscommontoshow: true } as const

const word = (value: unknown) => String(value ?? '')
/**
 * Missing or unusable ids become 0 and a missing type becomes an empty text. `place` is spread
 * last, so the path wins over the query: "/task_template/5/tasks/?chk_id=9&type=case" gives
 * checklist 5, task 0 and type "case".
 */
const placeOf = ({ query }: RouteLocation, place: Partial<EntryPlace> = {}): EntryPlace => ({
  type: word(query.type),
  checklist: toId(query.chk_id) ?? 0,
  task: toId(query.tsk_id) ?? 0,
  ...place,
})

/**
 * The import runs inside a function, so the component is loaded when a route first needs it, not
 * at startup.
 */
const entry = () => import('./entries/LibraryEntry.vue')
const entryList = () => import('./entries/EntryList.vue')

/** The lists of checklists, tasks and subtasks, and the pages that add or edit a single one. */
const entryRoutes: ScreenRoute[] = [
  screen('/template_process', 'template_process', entryList, owner, (address) => {
    // An address without a type means "process", which has to be passed on because placeOf alone
    // would leave it empty. The key follows the type, as the three lists share this path and
    // component.
    const type = word(address.query.type) || 'process'
    return { level: 'checklists', place: placeOf(address, { type }), key: type }
  }),
  {
    path: '/template_casebased',
    name: 'template_casebased',
    meta: { auth: true, ...owner },
    redirect: '/template_process?type=case',
  },
  {
    path: '/template_responsibility',
    name: 'template_responsibility',
    meta: { auth: true, ...owner },
    redirect: '/template_process?type=responsibility',
  },
  screen('/checklist_template/add', 'checklist_template_add', entry, owner, (address) => ({
    kind: 'checklist add',
    place: placeOf(address),
  })),
  screen('/task_template/:id/tasks/', 'task_template_list', entryList, owner, (address) => ({
    level: 'tasks',
    place: placeOf(address, { checklist: toId(address.params.id) ?? 0 }),
  })),
  screen('/task_template/add', 'task_template_add', entry, owner, (address) => ({
    kind: 'task add',
    place: placeOf(address),
  })),
  screen('/task_template/:taskid/edit', 'task_template_edit', entry, owner, (address) => ({
    kind: 'task edit',
    id: toId(address.params.taskid) ?? 0,
    place: placeOf(address),
  })),
  screen('/subtask_template/:id/subtasks/', 'subtask_template_list', entryList, owner, (address) => ({
    level: 'subtasks',
    place: placeOf(address, { task: toId(address.params.id) ?? 0 }),
  })),
  screen('/subtask_template/:subtaskid/edit', 'subtask_template_edit', entry, owner, (address) => ({
    kind: 'subtask edit',
    id: toId(address.params.subtaskid) ?? 0,
    place: placeOf(address),
  })),
]

/** The pages of the template library. */
export const libraryRoutes: ScreenRoute[] = [
  screen(
    '/checklist_Template_page',
    'checklist_Template_page',
    () => import('./TemplateLibrary.vue'),
    tenantsToo,
    // "?tab_selections_name=tickets" opens that tab, even if another one is open.
    ({ query }) => ({ key: String(query.tab_selections_name ?? '') }),
  ),
  screen(
    '/admin_role_assignments_add',
    'admin_role_assignments_add',
    () => import('./roles/PlacedForm.vue'),
    owner,
    () => ({ kind: 'role_assignments' }),
  ),
  screen(
    '/admin_skills_add',
    'admin_skills_add',
    () => import('./roles/PlacedForm.vue'),
    owner,
    () => ({ kind: 'skills' }),
  ),
  screen('/templatelibrary', 'templatelibrary', () => import('./view/TemplateLibraryView.vue'), tenantsToo),
  ...entryRoutes,
]
