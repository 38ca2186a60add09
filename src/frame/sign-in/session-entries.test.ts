/*
 * Checks how the answers of the server become the text entries that the session stores. Tenant
 * users, the platform owner and a switch of entity each have their own function, while
 * rightsEntries joins screens with their modules. Most cases concern values that are missing, null
 * or of another type, because the session holds only strings. toMatchObject ignores further
 * entries, so absent keys are checked separately.
 */
import { describe, expect, test } from 'vitest'
import { ownerEntries, rightsEntries, switchEntries, tenantEntries } from './session-entries'

const answer = { result: 'success', token: 't', user_id: 7, user_email: 'asha@acme.co', user_name: 'Asha' }
const user = {
  entity_list: [{ id: 1, name: 'North' }],
  roles_list: ['CREATE_INS', 'CLOSE_INS'],
  product_list: ['MIROVANE_CHCK'],
  branch_id: 3,
}

describe('the session of a tenant user', () => {
  test.each([
    ['as empty lists', []],
    ['as null', null],
    ['not at all', undefined],
  ])('has defaults for what the server sends %s', (_, none) => {
    const rights = {
      emp_details: none,
      modules_by_users: none,
      screen_by_users: none,
      products_by_users: none,
    }
    // With a single entity there is nothing to choose, so it is entered at once. Without
    // products_by_users, the product comes from the user's product_list, and a missing employee
    // gives '0'.
    expect(tenantEntries('acme', { ...answer, user_name: null }, { data: [user], ...rights })).toMatchObject({
      MODULE_RIGHTS_DATASET: '[]',
      SCREEN_RIGHT_DATASET: '[]',
      USER_NAME: '',
      domain: 'acme',
      ENTITY_ID: '1',
      entity_name: 'North',
      LOGGED_EMP_ID: '0',
      LOGGED_EMP_NO: '0',
      mirovane_product_list: 'MIROVANE_CHCK',
      features_list: 'CREATE_INS,CLOSE_INS',
      USER_ID: '7',
      BRANCH_ID: '3',
    })
  })

  test("leaves the choice between entities to the user, and prefers the user's own products", () => {
    const entries = tenantEntries('acme', answer, {
      data: [{ ...user, entity_list: [...user.entity_list, { id: 2, name: 'South' }] }],
      emp_details: [{ id: 12, empno: 'E12' }],
      products_by_users: [{ product_code: 'MIROVANE_PMS' }, { product_code: 'MIROVANE_TKT' }],
    })
    expect(entries).toMatchObject({
      LOGGED_EMP_NO: 'E12',
      mirovane_product_list: 'MIROVANE_PMS,MIROVANE_TKT',
    })
    // Two entities leave ENTITY_ID unset until the user picks one.
    expect(entries).not.toHaveProperty('ENTITY_ID')
  })

  test('identifies entities by number, even if the server sends their ids as text', () => {
    // One id is text and the other a number; both must be stored as numbers, since toMatchObject
    // would not accept '1' for 1.
    const entity_list = ['1', 2].map((id) => ({ id, name: 'North' }))
    const { entitydata } = tenantEntries('acme', answer, { data: [{ ...user, entity_list }] })!
    expect(JSON.parse(entitydata!)).toMatchObject([{ id: 1 }, { id: 2 }])
  })

  // Both a null entity list and an answer without any user give null instead of partial entries,
  // so callers have to handle that result.
  test('is null without an entity', () => {
    expect(tenantEntries('acme', answer, { data: [{ ...user, entity_list: null }] })).toBeNull()
    expect(tenantEntries('acme', answer, { data: [] })).toBeNull()
  })
})

test('the platform owner has no entity and no rights in tenants', () => {
  const entries = ownerEntries(answer, { data: { user_type_code: 'OWNER', common_screen_dataset: [] } })
  expect(entries).toMatchObject({
    domain: 'admin',
    USER_TYPES: 'OWNER',
    SCREEN_RIGHT_DATASET: '[]',
    mirovane_product_list: '',
  })
  expect(entries).not.toHaveProperty('ENTITY_ID')
})

test('screen rights contain the status and name of their module', () => {
  const module = { id: 1, module_code: 'MOD_A', module_name: 'A', active: true }
  const screen = (modules_rights_id: number) => ({ screen_code: 'SCN', modules_rights_id })
  // Two modules share id 1, and the later one wins, so its name and its inactive state reach the
  // first screen. No module has id 9, so the second screen gets false for both fields.
  const { SCREEN_RIGHT_DATASET } = rightsEntries(
    [module, { ...module, module_name: 'A again', active: false }],
    [screen(1), screen(9)],
  )
  expect(JSON.parse(SCREEN_RIGHT_DATASET!)).toMatchObject([
    { hide_all: false, module_name: 'A again' },
    { hide_all: false, module_name: false },
  ])
})

// Missing or null settings count as 'yes'. Otherwise the value decides, also as a number or text:
// '0' gives 'no' and '1' gives 'yes'.
test.each([
  [{}, 'yes', 'yes'],
  [{ rating_setting: [{ self_rating: true }], calc_settings: [{ show: 1 }] }, 'yes', 'yes'],
  [{ rating_setting: [{ self_rating: false }], calc_settings: [{ show: 0 }] }, 'no', 'no'],
  [{ rating_setting: [{ self_rating: '0' }], calc_settings: [{ show: '1' }] }, 'no', 'yes'],
  [{ rating_setting: null, calc_settings: null }, 'yes', 'yes'],
])('takes over the settings of the new entity: %j', (settings, selfRating, calculation) => {
  // Null becomes an empty string here, because local storage would otherwise keep the word "null".
  const data = { id: 9, name: 'Asha', branch_id: null, product_list: null }
  expect(switchEntries({ data, ...settings })).toMatchObject({
    Self_Rating_Setting: selfRating,
    kpi_calc: calculation,
    mirovane_product_list: '',
    USER_ID: '9',
    BRANCH_ID: '',
  })
})
