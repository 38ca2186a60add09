import type { RouteLocation, RouteRecordRaw } from 'vue-router'
import type { RightName } from '../session/session'

declare module 'vue-router' {
  interface RouteMeta {
    /** The screen needs a signed-in user. */
    auth?: boolean
    /** The screen right that opens it for a tenant's user, and the field of that right. */
    page_code?: string
    page_type?: PageRight
    /** Open to every tenant user without a screen right. */
    isnoadmintoshow?: boolean
    /** Open to the platform owner. */
    iscommontoshow?: boolean
  }
}

/** One of several is enough: a page that says when nothing can be saved is open to whoever may look at its screen. */
export type PageRight = RightName | readonly RightName[]

export type ScreenRoute = RouteRecordRaw & { name: string }

export type ScreenAccess =
  | { page_code: string; page_type: PageRight; iscommontoshow?: true }
  | { isnoadmintoshow: true; iscommontoshow?: true }
  | { iscommontoshow: true }

/**
 * One screen of signed-in users: its path, its name, its component and who may open it. The component takes its
 * properties from the address: the parameters of the path (true), or what the function makes of it. Another path is
 * another screen, another query is not, unless the function answers a `key` that says otherwise.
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
