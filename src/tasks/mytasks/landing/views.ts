import {
  mdiBadgeAccountOutline,
  mdiCalendarMonthOutline,
  mdiChartBoxOutline,
  mdiFormatListCheckbox,
  mdiViewSplitVertical,
} from '@mdi/js'
import { type Component } from 'vue'
import { hasProduct } from '@/frame/session/rights'
import { session } from '@/frame/session/session'
import { lazyComponent } from '@/kit/requests/lazy-component'

interface LandingView {
  value: string
  text: string
  icon: string
  component?: Component
  /** Whether the user can see the view. Without it, everyone can. */
  isOpen?(): boolean
}

/** The views of the landing page. Each loads when it is first opened. The lists are the page itself. */
const views: LandingView[] = [
  { value: 'lists', text: 'Lists', icon: mdiFormatListCheckbox },
  {
    value: 'calendar',
    text: 'Calendar',
    icon: mdiCalendarMonthOutline,
    component: lazyComponent(() => import('../calendar/MyTasksCalendar.vue')),
  },
  {
    value: 'items',
    text: 'Items',
    icon: mdiViewSplitVertical,
    component: lazyComponent(() => import('../views/MyItemsList.vue')),
  },
  {
    value: 'dashboard',
    text: 'Dashboard',
    icon: mdiChartBoxOutline,
    component: lazyComponent(() => import('@/analytics/performance/PerformanceDashboard.vue')),
  },
  {
    value: 'ProfilePMS',
    text: 'Profile',
    icon: mdiBadgeAccountOutline,
    component: lazyComponent(() => import('../landing/MyProfile.vue')),
    isOpen: () => hasProduct('MIROVANE_PMS') && Boolean(session.number('LOGGED_EMP_ID')),
  },
]

export const landingViews = () => views.filter(({ isOpen }) => isOpen?.() ?? true)

/** Returns the views that are shown as tabs, starting with the lists. */
export const tabbedViews = () => [
  { ...views[0]!, value: 'tasklist', text: 'Tasks' },
  ...landingViews().filter(({ value }) => value === 'calendar' || value === 'ProfilePMS'),
]
