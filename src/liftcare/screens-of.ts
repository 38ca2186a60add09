import { screen, type PageRight, type ScreenRoute } from '@/frame/routing/screen-route'

type Page = [path: string, name: string, right: PageRight, component: () => Promise<unknown>]

/**
 * For pages that add records. Users who may only view can open them, but are warned that they cannot save.
 */
export const ADD_OR_LOOK = ['add_screen', 'landing'] as const

/** Returns the routes that share one screen code. Their path parameters are passed as props. */
export const screensOf = (page_code: string, pages: Page[]): ScreenRoute[] =>
  pages.map(([path, name, page_type, component]) =>
    screen(path, name, component, { page_code, page_type }, true),
  )
