import type { MenuItem } from './menu-filter'

const CHECKLISTS = 'MIROVANE_CHCK'
const HELP_DESK = 'MIROVANE_TKT'
const PERFORMANCE = 'MIROVANE_PMS'
const LIFT_CARE = 'MIROVANE_FMS'

/** Adds an icon, for items at the top level. Icons for all items would slow down every page. */
export const withIcon = (icon: string, item: MenuItem): MenuItem => ({ ...item, icon })

/**
 * Returns a function that defines items for users with one of these products. They see an item if they may
 * open one of its screens.
 */
const itemsFor =
  (...products: string[]) =>
  (name: string, to: string, ...screens: string[]): MenuItem => ({
    name,
    to,
    product_code: products,
    screen_codeflag: screens,
  })

export const checklists = itemsFor(CHECKLISTS)
export const helpDesk = itemsFor(HELP_DESK)
export const liftCare = itemsFor(LIFT_CARE)
export const performance = itemsFor(PERFORMANCE)
export const workRules = itemsFor(CHECKLISTS, HELP_DESK)
export const anyProduct = itemsFor(CHECKLISTS, HELP_DESK, PERFORMANCE, LIFT_CARE, 'MIROVANE_ANALYTICS')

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
    screen_codeflag: all((item) => item.screen_codeflag),
    ...openness,
  }
}
