/*
 * Maps the addresses of the task screens to their components, which are dynamic imports and so
 * load only when needed.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

/**
 * Passed to each `screen` and spread into the `meta` of the redirect, so a change here affects all
 * of these routes.
 */
const everybody = { isnoadmintoshow: true } as const

export const myTaskRoutes: ScreenRoute[] = [
  screen('/show_list', 'show_list', () => import('./landing/MyTasksLanding.vue'), everybody),
  screen(
    '/show_list_tabs',
    'my_tasks_tabbed_landing',
    () => import('./landing/MyTasksTabbedLanding.vue'),
    everybody,
  ),
  screen('/myTasks', 'list_of_task_bulk_update', () => import('./many/ListOFTaskBulkUpdate.vue'), everybody),
  screen('/my_items_list', 'my_items_list', () => import('./views/MyItemsList.vue'), everybody),
  screen('/my_items_tabs', 'my_items_tabs', () => import('./views/MyItemsTabs.vue'), everybody),
  // Older emails contain links to this address.
  { path: '/showlist', name: 'showlist', redirect: '/show_list', meta: { auth: true, ...everybody } },
]
