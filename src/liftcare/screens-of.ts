import { screen, type PageRight, type ScreenRoute } from '@/frame/routing/screen-route'

type Page = [path: string, name: string, right: PageRight, component: () => Promise<unknown>]

/** New records are made there; whoever may only look is told at once that nothing can be saved. */
export const ADD_OR_LOOK = ['add_screen', 'landing'] as const

/** The screens that follow one screen code; they take the parameters of their paths as properties. */
export const screensOf = (page_code: string, pages: Page[]): ScreenRoute[] =>
  pages.map(([path, name, page_type, component]) =>
    screen(path, name, component, { page_code, page_type }, true),
  )
