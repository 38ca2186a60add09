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
  /** Who sees it; everybody unless it is said. */
  isOpen?(): boolean
}

/** What the landing can show; each view loads when it is opened first. The lists are the landing itself. */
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

/** Those that the tabs show beside the lists. */
export const tabbedViews = () => [
  { ...views[0]!, value: 'tasklist', text: 'Tasks' },
  ...landingViews().filter(({ value }) => value === 'calendar' || value === 'ProfilePMS'),
]
