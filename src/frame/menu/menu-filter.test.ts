/*
 * Checks which menu items a user sees, with one set of rights that the tests copy and change.
 * Single items go through `checkproductvalue`, for a tenant and for the owner's domain `admin`.
 * Whole menus go through `visibleMenu`, after `withModules` has filled in their modules in the
 * last test.
 */
import { describe, expect, test } from 'vitest'
import { checkproductvalue, visibleMenu, withModules, type MenuItem, type MenuRights } from './menu-filter'

/**
 * SCN_A can be opened because `landing` is true, while SCN_B can only be edited. MOD_OFF is listed
 * but inactive, so its case tests the `active` flag and not a missing module.
 */
const rights: MenuRights = {
  domain: 'acme',
  products: ['MIROVANE_PMS'],
  modules: [
    { id: 1, module_code: 'MOD_PMS', module_name: '', active: true },
    { id: 2, module_code: 'MOD_OFF', module_name: '', active: false },
  ],
  screens: [
    { screen_code: 'SCN_A', modules_rights_id: 1, landing: true },
    { screen_code: 'SCN_B', modules_rights_id: 1, landing: false, edit_screen: true },
  ],
  commonScreens: [{ screen_code: 'COMMON_SCN_X', modules_rights_id: 1, landing: true }],
}
/**
 * The defaults pass for `rights`, so a case that changes one property shows the effect of that
 * property alone.
 */
const item = (changes: Partial<MenuItem> = {}): MenuItem => ({
  name: 'Item',
  to: '/item',
  product_code: ['MIROVANE_PMS'],
  module_codeflag: ['MOD_PMS'],
  screen_codeflag: ['SCN_A'],
  ...changes,
})

describe('menu items for a tenant user', () => {
  test.each([
    ['with the right product, module and screen', item(), true],
    ['without the product', item({ product_code: ['MIROVANE_TKT'] }), false],
    ['with a module that is switched off', item({ module_codeflag: ['MOD_OFF'] }), false],
    ['that the user may edit but not open', item({ screen_codeflag: ['SCN_B'] }), false],
    ['without screens', item({ screen_codeflag: [] }), false],
    ['for all users', { name: 'X', isnonadmintoshow: true }, true],
    ['for all users, but held back', { name: 'X', isnonadmintoshow: true, isproductiontohide: true }, false],
    ['of the platform owner', item({ iscommontoshow: true }), false],
    ['of other tenants', item({ name: 'Customer_Target' }), false],
  ])('are shown only if the user may open them: %s', (_, menuItem, shown) => {
    expect(checkproductvalue(menuItem, rights)).toBe(shown)
  })

  test('items for certain tenants still need the rights', () => {
    const theirs = { ...rights, domain: 'pellix' }
    expect(checkproductvalue(item({ name: 'Customer_Target' }), theirs)).toBe(true)
    expect(checkproductvalue(item({ name: 'Customer_Target', product_code: [] }), theirs)).toBe(false)
  })
})

test('the platform owner sees common items and those that the owner has a right for', () => {
  const owner = { ...rights, domain: 'admin' }
  expect(checkproductvalue({ name: 'X', iscommontoshow: true }, owner)).toBe(true)
  expect(checkproductvalue({ name: 'X', screen_codeflag: ['COMMON_SCN_X'] }, owner)).toBe(true)
  // SCN_A is in `screens` and `isnonadmintoshow` is set, but neither counts for the owner. The
  // item before passes through `commonScreens`.
  expect(checkproductvalue(item({ isnonadmintoshow: true }), owner)).toBe(false)
})

test('hides links to missing screens, and groups without items', () => {
  // The explicit `undefined` replaces the default address, so that a group is not a link itself.
  const group = (name: string, ...children: MenuItem[]) => item({ name, to: undefined, children })
  const shown = visibleMenu(
    [
      group('Full', item(), item({ to: '/missing' })),
      group('Empty', group('Inner', item({ to: '/missing' }))),
    ],
    rights,
    (path) => path !== '/missing',
  )
  // Empty goes too: its only child, Inner, has lost its only link. Whether a group is empty can
  // thus be known only after its children are filtered.
  expect(shown.map(({ name, children }) => [name, children?.length])).toEqual([['Full', 1]])
})

test('takes the modules of an item from the rights of each role', () => {
  const module = { id: 7, module_code: 'SALES', module_name: '', active: false }
  const theirs = {
    ...rights,
    modules: [module, { ...module, active: true }, { ...module, id: 8, module_code: 'STOCK' }],
    screens: [
      { screen_code: 'SCN_A', modules_rights_id: '8', landing: false },
      { screen_code: 'SCN_A', modules_rights_id: '7', landing: true },
    ],
  }
  const menu = withModules([item({ children: [item()] })], theirs)
  // The screen row for module '8' has no `landing` right, so STOCK is not taken. The row for '7'
  // matches both modules with the number 7 as id, which gives SALES twice.
  expect(menu[0]!.children![0]!.module_codeflag).toEqual(['SALES', 'SALES'])
  // One active entry is enough: the item is shown although the other SALES entry is inactive.
  expect(visibleMenu(menu, theirs, () => true)).toHaveLength(1)
})
