import { type Component } from 'vue'
import { lazyComponent } from '@/kit/requests/lazy-component'
import type { Id } from '@/kit/values/ids'

export interface ProfilePanelChoice {
  /** The code by which the choice of panels tells what was chosen. */
  code: number
  label: string
  /** The code of the choice under which this one stands, shown with it. */
  under?: number
  component: Component
  inputs(employee: Id, foreign: boolean): Record<string, unknown>
}

const employeeOnly = (logged_emp_id: Id) => ({ logged_emp_id })

/** Opens above the profile, and leads back to that of the employee. */
export const INCENTIVES = 2
export const PROFILE = 0

/** What a profile can show, the first one to begin with; each loads when it is chosen. */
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
