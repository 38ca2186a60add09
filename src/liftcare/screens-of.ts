import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import type { RightName } from '@/frame/session/session'

type Page = [path: string, name: string, right: RightName, component: () => Promise<unknown>]

/** The screens that follow one screen code; they take the parameters of their paths as properties. */
export const screensOf = (page_code: string, pages: Page[]): ScreenRoute[] =>
  pages.map(([path, name, page_type, component]) =>
    screen(path, name, component, { page_code, page_type }, true),
  )
