import { routes as frame } from '@/frame/routes'
import type { ScreenRoute } from '@/frame/screen-route'

/** Every screen of signed-in users, one list a subsystem. */
export const screens: ScreenRoute[] = [...frame]
