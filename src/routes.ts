import { routes as frame } from '@/frame/routes'
import type { ScreenRoute } from '@/frame/screen-route'
import { routes as liftMasters } from '@/liftcare/masters/routes'
import { routes as masters } from '@/masters/routes'

/** Every screen of signed-in users, one list a subsystem. */
export const screens: ScreenRoute[] = [...frame, ...masters, ...liftMasters]
