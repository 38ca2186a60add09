/*
 * Lists the pages for scenarios and escalations, each with a path, a route name, a lazily imported
 * component and the page code and right that belong to it.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import type { RightName } from '@/frame/session/session'

const scenarios = (page_type: RightName) => ({ page_code: 'SCN_SCENARIOS', page_type })
const escalations = (page_type: RightName) => ({ page_code: 'SCN_ESCLATION', page_type })

/**
 * Shared by the add and edit routes. The add route passes `max` from the query as `before`.
 */
const scenarioForm = () => import('./ScenarioForm.vue')

export const escalationRoutes: ScreenRoute[] = [
  screen('/scenarios', 'scenario_landing', () => import('./ScenarioLanding.vue'), scenarios('landing')),
  screen('/scenarios/add', 'scenario_add', scenarioForm, scenarios('add_screen'), ({ query }) => ({
    before: query.max,
  })),
  screen('/scenarios/edit/:id', 'scenario_edit', scenarioForm, scenarios('edit_screen'), true),
  screen('/esclation', 'escalation_landing', () => import('./EscalationLanding.vue'), escalations('landing')),
  screen(
    '/esclation/edit/:id',
    'escalation_add_edit',
    () => import('./EscalationAddEdit.vue'),
    escalations('edit_screen'),
    true,
  ),
]
