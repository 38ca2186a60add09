import { routes as admin } from '@/admin/routes'
import { routes as analytics } from '@/analytics/routes'
import { routes as engagement } from '@/engagement/routes'
import { routes as frame } from '@/frame/routing/routes'
import type { ScreenRoute } from '@/frame/routing/screen-route'
import { routes as helpdesk } from '@/helpdesk/routes'
import { routes as inventory } from '@/inventory/routes'
import { routes as lateWork } from '@/late-work/routes'
import { routes as liftcare } from '@/liftcare/routes'
import { routes as masters } from '@/masters/routes'
import { routes as people } from '@/people/routes'
import { routes as performance } from '@/performance/routes'
import { routes as planning } from '@/planning/routes'
import { routes as tasks } from '@/tasks/routes'

/** All screens of the client, by subsystem. */
export const screens: ScreenRoute[] = [
  ...frame,
  ...masters,
  ...people,
  ...lateWork,
  ...tasks,
  ...helpdesk,
  ...engagement,
  ...performance,
  ...planning,
  ...analytics,
  ...liftcare,
  ...inventory,
  ...admin,
]
