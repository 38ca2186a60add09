import type { RouteLocation, RouteRecordRaw } from 'vue-router'
import type { RightName } from '../session/session'

declare module 'vue-router' {
  interface RouteMeta {
    /** Whether the screen needs a signed-in user. */
    auth?: boolean
    /** The screen code, and the right for it that a tenant user needs. */
    page_code?: string
    page_type?: PageRight
    /** Whether every tenant user can open the screen without a right. */
    isnoadmintoshow?: boolean
    /** Whether the platform owner can open the screen. */
    iscommontoshow?: boolean
  }
}

/** The right that opens a page. If there are several, one of them is enough. */
export type PageRight = RightName | readonly RightName[]

export type ScreenRoute = RouteRecordRaw & { name: string }

export type ScreenAccess =
  | { page_code: string; page_type: PageRight; iscommontoshow?: true }
  | { isnoadmintoshow: true; iscommontoshow?: true }
  | { iscommontoshow: true }

/**
 * Defines the route of a screen for signed-in users. The component's `props` are the parameters of the path
 * (`true`), or what a function returns. A new path opens a new screen, and so does a new `key` in the props.
 */
export const screen = (
  path: string,
  name: string,
  component: () => Promise<unknown>,
  access: ScreenAccess,
  props?: true | ((address: RouteLocation) => Record<string, unknown>),
): ScreenRoute =>
  ({
    path,
    name,
    component: component as RouteRecordRaw['component'],
    meta: { auth: true, ...access },
    props,
  }) as ScreenRoute
