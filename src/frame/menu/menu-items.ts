import type { MenuItem } from './menu-filter'

const CHECKLISTS = 'MIROVANE_CHCK'
const HELP_DESK = 'MIROVANE_TKT'
const PERFORMANCE = 'MIROVANE_PMS'
const LIFT_CARE = 'MIROVANE_FMS'
const EVERY_PRODUCT = [CHECKLISTS, HELP_DESK, PERFORMANCE, LIFT_CARE, 'MIROVANE_ANALYTICS']

/** Only items of the first level have one: names tell more than two hundred icons, which every page would load. */
export const withIcon = (icon: string, item: MenuItem): MenuItem => ({ ...item, icon })

/** Items of one module: shown to those who may open one of the screens. */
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

/** Items of the platform owner's area. */
export const platform = (name: string, to: string, ...screens: string[]): MenuItem => ({
  name,
  to,
  screen_codeflag: screens,
})

type Openness = Pick<MenuItem, 'isnonadmintoshow' | 'iscommontoshow'>

/** Items that need no right. */
export const open = (name: string, to: string, openness: Openness): MenuItem => ({ name, to, ...openness })

/** A group stands for all that is in it: it is shown to whoever may open one of its screens. */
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
