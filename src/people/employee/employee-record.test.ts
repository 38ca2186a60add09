/*
 * Checks the way of an employee's record through the form: `employeeForm` turns a stored record
 * into form values, and `changedEmployee` or `newEmployee` turns them into the record to send.
 * Further cases cover the appraisers, the areas that follow from routes, the mandatory fields and
 * the row kept when a reporting line ends. The cases derive their variants from `stored` by
 * spreading it, so the shared record stays unchanged.
 */
import { describe, expect, it } from 'vitest'
import { changedEmployee, newEmployee } from './employee-body'
import { employeeForm } from './employee-form'
import { historyRow } from './history-row'
import { missingMandatory } from './mandatory'
import { changedRoutes } from '../route-parts'

/**
 * Mixes ids as numbers and as text, and leaves out fields such as `mobile`, because any field may
 * be missing.
 */
const stored = {
  id: 7,
  name: 'Asha',
  empno: 'E007',
  refno: 'R-7',
  email: 'asha@acme.co',
  branch: 2,
  department: '3',
  designation: 4,
  reporting_to: 5,
  appraisers: 2,
  appraiser1: 5,
  appraiser2: null,
  appraiser3: 8,
  reviewer: 6,
  effectivefrom: '2025-01-01',
  country: 'IN',
  state: 'KA',
  city: null,
  latitude: null,
  ef: { any: 1 },
  increment_details: [],
  documents: [],
  social_media_list: [{ facebook_link: 'me' }],
}

describe('the saved record', () => {
  it('contains what was loaded, under the names that the server expects', () => {
    const body = changedEmployee(employeeForm(stored), stored, '1')
    // `appraiser3` is null although 8 is stored: the count of 2 cuts [5, null, 8] down to [5,
    // null].
    expect(body).toMatchObject({
      branch_id: 2,
      department_id: 3,
      designation_id: 4,
      country: 'IN',
      state: 'KA',
      city: null,
      ef: { any: 1 },
      appraisers: 2,
      appraiser1: 5,
      appraiser2: null,
      appraiser3: null,
      increment_details: [],
      social_media_list: [{ facebook_link: 'me', instagram_link: '' }],
      updated_by: '1',
      emp_up_id: '',
      upload_flag: false,
      brellis_flg: true,
    })
    // The blank row that the form adds to the empty `documents` is sent too. `increment_details`
    // stays empty because that list is fixed and the record has an id.
    expect(body.documents).toHaveLength(1)
    for (const field of ['refno', 'is_user', 'tbd_id', 'entity', 'facebook_link'])
      expect(body).not.toHaveProperty(field)
  })

  it('keeps null in untouched fields', () => {
    const loaded = {
      ...stored,
      last_name: null,
      mobile: null,
      documents: null,
      has_two_weeler: null,
      secondary_branch: null,
      social_media_list: null,
    }
    const form = employeeForm(loaded)
    const untouched = { last_name: null, mobile: null, documents: null, has_two_weeler: null }
    // `[{}]` matches a list with exactly one object, whatever its links are.
    const lists = { secondary_branch: [], secondary_route: [], social_media_list: [{}] }
    expect(changedEmployee(form, loaded, '1')).toMatchObject({ ...untouched, ...lists })
    // The form shows one entry with an empty number, which is filtered out when the loaded list
    // was empty.
    expect(changedEmployee(form, { ...loaded, mobile: [] }, '1').mobile).toEqual([])

    const mobile = [{ prefix: '+91', number: '98100' }]
    const changed = { ...form, last_name: 'Rao', mobile }
    expect(changedEmployee(changed, loaded, '1')).toMatchObject({ ...untouched, last_name: 'Rao', mobile })
  })

  // In the last case nothing was saved, so there is no string format to keep and the days are sent
  // as a list.
  it.each([
    ['Saturday, Sunday', 'Saturday, Sunday', 'Saturday, Sunday, Monday'],
    [['Sunday'], ['Sunday'], ['Sunday', 'Monday']],
    [null, null, ['Monday']],
  ])('keeps the format in which the days off were saved: %j', (week_off, untouched, withMonday) => {
    const loaded = { ...stored, week_off }
    const form = employeeForm(loaded)
    expect(changedEmployee(form, loaded, '1').week_off).toEqual(untouched)
    const changed = { ...form, week_off: [...form.week_off, 'Monday'] }
    expect(changedEmployee(changed, loaded, '1').week_off).toEqual(withMonday)
  })

  it.each([
    ['0', null],
    ['', null],
    ['12.5', '12.5'],
  ])('contains the latitude %j as %j', (latitude, written) => {
    expect(changedEmployee({ ...employeeForm(stored), latitude }, stored, '1').latitude).toBe(written)
  })

  it('gives a new employee the areas and locations of the routes, and the chosen TBD position', () => {
    const form = {
      ...employeeForm(),
      name: ' Zoya ',
      email: ' z@acme.co ',
      empno: ' E9 ',
      emergency_contact: '',
      route_id: [1],
      fills_position: true,
      tbd_id: 12,
    }
    const context = {
      entity: '3',
      routes: [{ id: 1, area_id: 10, l_id: 100 }],
      positions: [{ id: 12, empno: 'E012' }],
      isUser: false,
    }
    expect(newEmployee(form, context)).toMatchObject({
      name: 'Zoya',
      email: 'z@acme.co',
      empno: 'E9',
      emergency_contact: null,
      route_id: [1],
      area_id: [10],
      location: [100],
      tbd: false,
      tbd_id: 12,
      tbd_position: 'E012',
      is_user: false,
      entity: ['3'],
      entity_id: '3',
    })
    // The form still holds 12 in `tbd_id`. Switching off `fills_position` is enough to clear both
    // fields.
    expect(newEmployee({ ...form, fills_position: false }, context)).toMatchObject({
      tbd_id: null,
      tbd_position: null,
    })
  })
})

it('shows a second appraiser from an upload, which saves 1 as their number', () => {
  // The people are [5, 6, 8]. The second one raises the count from 1 to 2, which still leaves out
  // the third.
  expect(employeeForm({ ...stored, appraisers: '1', appraiser2: '6' }).appraisers).toEqual([5, 6])
  expect(employeeForm({ ...stored, appraisers: 1, appraiser2: 0 }).appraisers).toEqual([5])
})

it.each([
  ['adds the area of a new route', [1], [1, 2], [10, 70], [10, 70, 20]],
  ['drops the area of a removed route', [1, 2], [1], [10, 20, 70], [10, 70]],
  ['keeps an area that another route covers', [1, 3], [3], [10, 70], [10, 70]],
  ['does not add an area that was removed by hand', [1], [1], [70], [70]],
])('%s', (_, before, route_id, area_id, changed) => {
  // Routes 1 and 3 share an area, once as a number and once as text, so the comparison must ignore
  // the type. Area 70 belongs to no route and stands for one chosen by hand.
  const routes = [
    { id: 1, area_id: 10, l_id: 100 },
    { id: 2, area_id: 20, l_id: 200 },
    { id: 3, area_id: '10', l_id: 300 },
  ]
  expect(changedRoutes(routes, before, { route_id, area_id, location: [] }).area_id).toEqual(changed)
})

it('lists the empty mandatory fields, spaced as in the message', () => {
  const complete = employeeForm(stored)
  expect(missingMandatory(complete, 'edit')).toEqual([])
  expect(missingMandatory({ ...complete, email: '', branch_id: null }, 'edit')).toEqual([' Email', 'Branch'])
  // The branch is mandatory for a saved employee but not for a new one.
  expect(missingMandatory({ ...complete, email: '', branch_id: null }, 'add')).toEqual([' Email'])
  // An id of 0 counts as filled in, so a plain truthiness check would break this.
  expect(missingMandatory({ ...complete, reporting_to: 0 }, 'edit')).toEqual([])
  const undated = { ...complete, effectivefrom: null }
  expect(missingMandatory(undated, 'edit')).toEqual([' Effective From'])
  expect(missingMandatory(undated, 'edit', (setting) => setting !== 'effective_from')).toEqual([])
  const alone = { ...complete, reporting_to: null, appraisers: [null], reviewer: null, effectivefrom: null }
  // With true as the last argument, the empty reporting line is not reported, but the empty email
  // still is.
  expect(missingMandatory({ ...alone, email: '' }, 'edit', undefined, true)).toEqual([' Email'])
  // `join()` adds commas without spaces, so the spacing comes from the names themselves.
  expect(missingMandatory(employeeForm(), 'add').join()).toBe(
    'Employee  Name, Email,Employee  No, Department, Designation, Reporting to, Appraiser  1, Reviewer',
  )
})

it.each([
  ['another head', {}, { reporting_to: 9 }, true],
  ['the same head as text', {}, { reporting_to: '5' }, false],
  ['a line that had never begun', { effectivefrom: null }, { reporting_to: 9 }, false],
])('finds out whether a reporting line has ended after a save with %s', (_, before, after, kept) => {
  // The old line ends on the date on which the new one takes effect. Its own start comes from the
  // record before the save.
  const row = historyRow({ ...stored, ...before }, { ...stored, ...after }, { effectivefrom: '2026-02-01' })
  if (!kept) return expect(row).toBeNull()
  expect(row).not.toHaveProperty('id')
  expect(row).toMatchObject({
    name: 'Asha',
    employee_id: 7,
    reporting_to: 5,
    effectivefrom: '2025-01-01',
    effectiveto: '2026-02-01',
  })
})
