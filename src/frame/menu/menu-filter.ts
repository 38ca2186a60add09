import { isOn } from '@/kit/values/switches'
import { entriesOf, hasRight } from '../session/rights'
import { OWNER_DOMAIN, type ModuleRight, type ScreenRight } from '../session/session'

export interface MenuItem {
  name: string
  icon?: string
  to?: string
  children?: MenuItem[]
  /** Whether this is the heading with the user's name instead of a link. */
  onlytextviews?: boolean
  /** Whether there is a line below the item. */
  underline?: boolean
  product_code?: string[]
  module_codeflag?: string[]
  screen_codeflag?: string[]
  /** Whether every tenant user sees the item, regardless of products and rights. */
  isnonadmintoshow?: boolean
  /**
   * Whether the platform owner sees the item without a right. Tenant users only see it if `isnonadmintoshow`
   * is set, too.
   */
  iscommontoshow?: boolean
  /** Whether the item is hidden from all tenant users. */
  isproductiontohide?: boolean
}

export interface MenuRights {
  domain: string
  products: string[]
  modules: ModuleRight[]
  screens: ScreenRight[]
  commonScreens: ScreenRight[]
}

/** Menu items that only two tenants can see. */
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
    rights.modules.some(
      (module) => isOn(module.active) && item.module_codeflag?.includes(module.module_code),
    ) &&
    mayOpen(item, rights.screens)
  )
}

const mayOpen = (item: MenuItem, screens: ScreenRight[]) =>
  Boolean(item.screen_codeflag?.some((code) => hasRight(screens, code, 'landing')))

/**
 * Adds the codes of the modules that own the screens of each item. Only the session knows them: each server
 * can have its own.
 */
export const withModules = (items: MenuItem[], rights: MenuRights): MenuItem[] =>
  items.map((item) => ({
    ...item,
    module_codeflag: modulesOf(item, rights),
    children: item.children && withModules(item.children, rights),
  }))

function modulesOf({ screen_codeflag: codes = [] }: MenuItem, { screens, modules }: MenuRights): string[] {
  const open = codes.flatMap((code) => entriesOf(code, screens)).filter(({ landing }) => isOn(landing))
  const owners = new Set(open.map(({ modules_rights_id }) => String(modules_rights_id)))
  return modules.filter(({ id }) => owners.has(String(id))).map(({ module_code }) => module_code)
}

/** Returns the items that a user can see. Leaves out links to missing screens, and empty groups. */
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
