/*
 * Checks how a page finds its menu item and which groups have to open around it. The path found by
 * `itemOfPage` goes straight into `groupsAround`, so a page without an item ends with no groups.
 */
import { expect, test } from 'vitest'
import { groupsAround, itemOfPage } from './open-groups'

const items = [
  { name: 'Home', to: '/' },
  {
    name: 'Organisation',
    children: [
      { name: 'Roles', to: '/role', screen_codeflag: ['SCN_ROLE'] },
      {
        name: 'Structure',
        children: [
          { name: 'Services', to: '/service', screen_codeflag: ['SCN_SERVICE'] },
          { name: 'Services by type', to: '/service/by_type', screen_codeflag: ['SCN_SERVICE'] },
          { name: 'Descriptions', to: '/description', screen_codeflag: ['SCN_SERVICE'] },
        ],
      },
    ],
  },
]

test('keeps the item from which a page was opened, if several fit equally well', () => {
  const [report, policy, detail] = ['/pay_out_report', '/pay_policy', '/pay_detail']
  const paying = [report, policy, detail].map((to) => ({ name: to, to, screen_codeflag: ['SCN_PAY'] }))
  // All three paths share only the leading "/" with "/set_pay", so the item open before decides.
  // Without it, shared words do: "pay" is 1/3 of the report's words but 1/2 of the other two's,
  // and the earlier one wins that tie.
  expect(itemOfPage(paying, '/set_pay', 'SCN_PAY', detail)).toBe(detail)
  expect(itemOfPage(paying, '/set_pay', 'SCN_PAY', '/')).toBe(policy)
})

test.each([
  ['/service', 'SCN_SERVICE', '/service', ['Organisation', 'Organisation/Structure']],
  ['/service/add', 'SCN_SERVICE', '/service', ['Organisation', 'Organisation/Structure']],
  ['/description_add', 'SCN_SERVICE', '/description', ['Organisation', 'Organisation/Structure']],
  ['/roleadd', 'SCN_ROLE', '/role', ['Organisation']],
  ['/role/edit/5', 'SCN_SERVICE', '/role', ['Organisation']],
  ['/welcome', undefined, undefined, []],
])('the page %s with the screen code %s belongs to the item %s', (page, code, item, groups) => {
  expect(itemOfPage(items, page, code)).toBe(item)
  expect(groupsAround(items, item)).toEqual(groups)
})
