/*
 * Declares the screens for entering and reporting budgets and actual figures. Both kinds share
 * their landing, add and report components, so the last argument of a route says which kind it
 * shows. Only actual figures have an edit route here.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import type { KindName } from './statement-kinds'

/**
 * Returns a function that makes a new object on each call: of('budget')() is { kind: 'budget' }.
 */
const of = (kind: KindName) => () => ({ kind })

/**
 * The reports reuse the page code of their statements: '/budget_report' has SCN_BUDGET, just like
 * '/budget'.
 */
export const statementRoutes: ScreenRoute[] = [
  screen(
    '/budget',
    'budget_landing',
    () => import('./StatementLanding.vue'),
    { page_code: 'SCN_BUDGET', page_type: 'landing' },
    of('budget'),
  ),
  screen(
    '/budget/add',
    'budget_add',
    () => import('./StatementAdd.vue'),
    { page_code: 'SCN_BUDGET', page_type: 'add_screen' },
    of('budget'),
  ),
  screen(
    '/actual',
    'actual_landing',
    () => import('./StatementLanding.vue'),
    { page_code: 'SCN_ACTUAL', page_type: 'landing' },
    of('actual'),
  ),
  screen(
    '/actual/add',
    'add_actual',
    () => import('./StatementAdd.vue'),
    { page_code: 'SCN_ACTUAL', page_type: 'add_screen' },
    of('actual'),
  ),
  screen(
    '/actual/edit/:id',
    'actual_edit',
    () => import('./ActualEdit.vue'),
    { page_code: 'SCN_ACTUAL', page_type: 'edit_screen' },
    true,
  ),
  screen(
    '/budget_report',
    'budget_report',
    () => import('./reports/StatementReport.vue'),
    { page_code: 'SCN_BUDGET', page_type: 'landing' },
    of('budget'),
  ),
  screen(
    '/actual_report',
    'actual_report',
    () => import('./reports/StatementReport.vue'),
    { page_code: 'SCN_ACTUAL', page_type: 'landing' },
    of('actual'),
  ),
]
