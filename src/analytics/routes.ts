import type { ScreenRoute } from '@/frame/screen-route'

export const routes: ScreenRoute[] = []
