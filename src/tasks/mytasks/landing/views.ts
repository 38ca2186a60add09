import { mdiFormatListCheckbox, mdiViewSplitVertical } from '@mdi/js'
import { defineAsyncComponent, type Component } from 'vue'

interface LandingView {
  value: string
  text: string
  icon: string
  component?: Component
}

/** What the landing can show; each view loads when it is opened first. The lists are the landing itself. */
export const landingViews: LandingView[] = [
  { value: 'lists', text: 'Lists', icon: mdiFormatListCheckbox },
  {
    value: 'items',
    text: 'Items',
    icon: mdiViewSplitVertical,
    component: defineAsyncComponent(() => import('../views/MyItemsList.vue')),
  },
]

/** The same under the names of the tabs; the first is the lists themselves. */
export const tabbedViews: Omit<LandingView, 'icon'>[] = [
  { value: 'tasklist', text: 'Tasks' },
  ...landingViews.filter(({ value }) => value === 'calendar'),
]
