import { type Component } from 'vue'
import { lazyComponent } from '@/kit/requests/lazy-component'
import type { Id } from '@/kit/values/ids'

export interface ProfilePanelChoice {
  /** Identifies the panel. */
  code: number
  label: string
  /** The code of the panel that this one belongs to. Its button is shown only with that panel. */
  under?: number
  component: Component
  inputs(employee: Id, foreign: boolean): Record<string, unknown>
}

const employeeOnly = (logged_emp_id: Id) => ({ logged_emp_id })

/** The codes of two special panels: the incentives open in a dialog, with the profile behind it. */
export const INCENTIVES = 2
export const PROFILE = 0

/** The panels of a profile, beginning with the default one. Each is loaded when it is selected. */
export const panels: ProfilePanelChoice[] = [
  {
    code: 5,
    label: 'View Scorecard',
    component: lazyComponent(() => import('../scorecard/EmployeeScored.vue')),
    inputs: employeeOnly,
  },
  {
    code: PROFILE,
    label: 'View Profile',
    component: lazyComponent(() => import('./TabSector.vue')),
    inputs: employeeOnly,
  },
  {
    code: 1,
    label: 'View Appraisal',
    component: lazyComponent(() => import('../appraisal/rating/SelfScorecard.vue')),
    inputs: (logged_emp_id, foreign) => ({ logged_emp_id, onlyEditLoggedUserNot: foreign }),
  },
  {
    code: INCENTIVES,
    label: 'View Incentive',
    component: lazyComponent(() => import('../incentives/reports/IncentiveReport.vue')),
    inputs: () => ({}),
  },
  {
    code: 3,
    label: 'Pending Appraisl',
    under: 1,
    component: lazyComponent(() => import('../appraisal/reportees/PendingAppraisal.vue')),
    inputs: employeeOnly,
  },
  {
    code: 4,
    label: 'Completed Appraisl',
    under: 1,
    component: lazyComponent(() => import('../appraisal/completed/CompletedAppraisal.vue')),
    inputs: employeeOnly,
  },
]
