import { OWNER_DOMAIN, type ModuleRight, type ScreenRight } from '../session/session'

export interface MenuItem {
  name: string
  icon?: string
  to?: string
  children?: MenuItem[]
  /** No link but the heading with the user's name. */
  onlytextviews?: boolean
  /** A line is drawn below the item. */
  underline?: boolean
  product_code?: string[]
  module_codeflag?: string[]
  screen_codeflag?: string[]
  /** Shown to every tenant user, whatever the products and rights. */
  isnonadmintoshow?: boolean
  /** Shown to the platform owner, never to a tenant user. */
  iscommontoshow?: boolean
  /** Never shown to a tenant user. */
  isproductiontohide?: boolean
}

export interface MenuRights {
  domain: string
  products: string[]
  modules: ModuleRight[]
  screens: ScreenRight[]
  commonScreens: ScreenRight[]
}

/** Screens that were made for two tenants only. */
const TENANT_ITEMS = new Set(['Customer_Target', 'Customer_Report', 'Dashboard'])
const THEIR_TENANTS = new Set(['pellix', 'quessa'])

/** Whether the signed-in user sees the item. */
export function checkproductvalue(item: MenuItem, rights: MenuRights): boolean {
  if (rights.domain === OWNER_DOMAIN)
    return Boolean(item.iscommontoshow) || mayOpen(item, rights.commonScreens)
  if (TENANT_ITEMS.has(item.name) && !THEIR_TENANTS.has(rights.domain)) return false
  if (item.isnonadmintoshow) return !item.isproductiontohide
  if (item.iscommontoshow || item.isproductiontohide) return false
  return (
    rights.products.some((code) => item.product_code?.includes(code)) &&
    rights.modules.some((module) => module.active && item.module_codeflag?.includes(module.module_code)) &&
    mayOpen(item, rights.screens)
  )
}

const mayOpen = (item: MenuItem, screens: ScreenRight[]) =>
  screens.some((screen) => screen.landing && item.screen_codeflag?.includes(screen.screen_code))

/**
 * The menu as this user sees it: items that pass the filter at every level and lead to a screen that exists.
 * A group without such items is left out.
 */
export function visibleMenu(
  items: MenuItem[],
  rights: MenuRights,
  exists: (path: string) => boolean,
): MenuItem[] {
  return items.flatMap((item) => {
    if (!checkproductvalue(item, rights)) return []
    if (item.children) {
      const children = visibleMenu(item.children, rights, exists)
      return children.length ? [{ ...item, children }] : []
    }
    return item.onlytextviews || (item.to && exists(item.to)) ? [item] : []
  })
}
