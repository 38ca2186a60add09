/*
 * Tests the functions that prepare data for the list of employees: the row builders, the people
 * offered in the filters, the buttons above the list and the body that places an incomplete
 * employee. They get plain objects and their results are compared directly, without a server or a
 * page. Most cases start from a complete base object and override the few fields that matter to
 * them.
 */
import { describe, expect, it } from 'vitest'
import { offeredPeople } from './employee-filters'
import { employeeRow, inactiveRow, incompleteRow } from './employee-row'
import { headButtons, type LandingState } from './head-buttons'
import { placeBody } from './place-body'

const asha = { id: 1, empno: 'E001', name: 'Asha', last_name: 'Rao', email: 'asha@acme.co' }

describe('a row in the list of employees', () => {
  it.each([
    ['Rao', 'E001 - Asha Rao', 'Asha Rao'],
    [null, 'E001 - Asha', 'Asha'],
  ])('names an employee whose last name is %s', (last_name, active, inactive) => {
    expect(employeeRow({ ...asha, last_name }).Name).toBe(active)
    expect(inactiveRow({ ...asha, last_name }).Name).toBe(inactive)
  })

  it('contains names for the table and ids for the dialogs', () => {
    // Both spellings of a key are checked: `Department` comes from `department_name`, `department`
    // from the id. The date must survive in `employeeRow` and vanish in `incompleteRow`.
    const record = { ...asha, department: 3, department_name: 'Service', effectivefrom: '2026-01-01' }
    const shown = { Department: 'Service', department: 3, effectivefrom: '2026-01-01' }
    expect(employeeRow(record)).toMatchObject(shown)
    expect(incompleteRow(record)).toMatchObject({ ...shown, effectivefrom: undefined })
  })
})

it('offers each appraiser only once in the filter', () => {
  const line = { appraiser1: 1, appraiser1_name: 'Asha Rao' }
  // The second and third person share appraiser 1, who must appear once. The second has an empty
  // email, so two emails are offered for three people. No one has a reviewer, hence the empty
  // list.
  const people = [
    asha,
    { ...asha, id: 2, email: '', ...line },
    { ...asha, id: 3, email: 'c@acme.co', ...line },
  ]
  expect(offeredPeople(people)).toMatchObject({
    name: [{ id: 1 }, { id: 2 }, { id: 3 }],
    email: [{ name: 'asha@acme.co' }, { name: 'c@acme.co' }],
    appraiser_1: [{ id: 1, name: 'Asha Rao' }],
    reviewer_key: [],
  })
})

describe('the buttons above the list offer', () => {
  // Eleven active employees, ten of them on the page, and a head: with every right, this state
  // offers `add` alone. Each case below overrides some of these fields.
  const settled = { ticked: 0, incomplete: 0, awaiting: 0, active: 11, onPage: 10, hasTop: true }
  it.each<[string, Partial<LandingState>, string[]]>([
    ['another employee once there is a head', {}, ['add']],
    ['nothing before the first import', { active: 0, onPage: 0, hasTop: false }, []],
    ['another employee even if the last page has become empty', { onPage: 0 }, ['add']],
    [
      'to set the head while there is only one employee',
      { active: 1, onPage: 1, hasTop: false },
      ['parentNode'],
    ],
    ['neither with several employees and no head', { hasTop: false }, []],
    ['nothing for a single tick', { ticked: 1 }, ['add']],
    ['both bulk dialogs for two ticks', { ticked: 2 }, ['addUsers', 'editSeveral', 'add']],
    ['what is left to do', { incomplete: 1, awaiting: 1 }, ['assignReporting', 'assignPlace', 'add']],
  ])('%s', (_, state, offered) => {
    const buttons = headButtons({ ...settled, ...state }, () => true)
    // The names come in the order in which `headButtons` returns its keys, so the expected lists
    // must follow that order too.
    expect(Object.keys(buttons).filter((name) => buttons[name as keyof typeof buttons])).toEqual(offered)
  })

  it('nothing that the user has no permission for', () => {
    const state = { ...settled, ticked: 2 }
    // Two ticks would offer both bulk dialogs, but just the edit right is granted. `add`
    // disappears as well, although there is a head and `active` is 11.
    expect(headButtons(state, (right) => right === 'edit_screen')).toMatchObject({
      addUsers: false,
      editSeveral: true,
      add: false,
    })
  })
})

it.each([
  [
    'keeps the department if only a designation is chosen',
    { branch: null, department: null, designation: 4 },
    { branch_id: 1, department_id: 2, subdepartment_id: 3, designation_id: 4, upload_flag: false },
  ],
  [
    'clears the sub-department if another department is chosen',
    { branch: 7, department: 8, designation: null },
    { branch_id: 7, department_id: 8, subdepartment_id: null, designation_id: null, upload_flag: true },
  ],
])('%s', (_, place, body) => {
  // The row lacks a designation. Choosing designation 4 keeps department 2 and completes it, so
  // `upload_flag` is false. Choosing department 8 instead drops sub-department 3 and leaves the
  // designation null, so the flag stays true.
  const row = employeeRow({ ...asha, branch: 1, department: 2, subdepartment: 3, designation: null })
  expect(placeBody(row, place)).toEqual(body)
})
