import type { MenuItem } from './menu-filter'

const CHECKLISTS = 'MIROVANE_CHCK'
const HELP_DESK = 'MIROVANE_TKT'
const PERFORMANCE = 'MIROVANE_PMS'
const LIFT_CARE = 'MIROVANE_FMS'
const EVERY_PRODUCT = [CHECKLISTS, HELP_DESK, PERFORMANCE, LIFT_CARE, 'MIROVANE_ANALYTICS']

/** Adds an icon, for items at the top level. Icons for all items would slow down every page. */
export const withIcon = (icon: string, item: MenuItem): MenuItem => ({ ...item, icon })

/**
 * Returns a function that defines items of a module. Users see an item if they may open one of its screens.
 */
const itemsOf =
  (module: string, products: string[]) =>
  (name: string, to: string, ...screens: string[]): MenuItem => ({
    name,
    to,
    product_code: products,
    module_codeflag: [module],
    screen_codeflag: screens,
  })

export const checklists = itemsOf('MOD_CHCK', [CHECKLISTS])
export const helpDesk = itemsOf('MOD_TKT', [HELP_DESK])
export const liftCare = itemsOf('MOD_FMS', [LIFT_CARE])
export const performance = itemsOf('MOD_PMS', [PERFORMANCE])
export const engagement = itemsOf('MOD_ENGAGEMENT', EVERY_PRODUCT)
export const planning = itemsOf('MOD_PLANNING', EVERY_PRODUCT)
export const inventory = itemsOf('MOD_INVENTORY', EVERY_PRODUCT)
export const analytics = itemsOf('MOD_ANALYTICS', EVERY_PRODUCT)
export const masters = itemsOf('MOD_MASTERS', EVERY_PRODUCT)
export const workRules = itemsOf('MOD_MASTERS', [CHECKLISTS, HELP_DESK])
export const people = itemsOf('MOD_PEOPLE', EVERY_PRODUCT)
export const library = itemsOf('MOD_LIBRARY', EVERY_PRODUCT)

/** Defines an item for the platform owner. */
export const platform = (name: string, to: string, ...screens: string[]): MenuItem => ({
  name,
  to,
  screen_codeflag: screens,
})

type Openness = Pick<MenuItem, 'isnonadmintoshow' | 'iscommontoshow'>

/** Defines an item that needs no right. */
export const open = (name: string, to: string, openness: Openness): MenuItem => ({ name, to, ...openness })

/** Defines a group. Users see it if they may open one of its screens. */
export function group(name: string, children: MenuItem[], openness: Openness = {}): MenuItem {
  const all = (codes: (item: MenuItem) => string[] | undefined) => [
    ...new Set(children.flatMap((item) => codes(item) ?? [])),
  ]
  return {
    name,
    children,
    product_code: all((item) => item.product_code),
    module_codeflag: all((item) => item.module_codeflag),
    screen_codeflag: all((item) => item.screen_codeflag),
    ...openness,
  }
}
