/*
 * Tests the dialog that moves an employee to another branch, route and head, and reassigns their
 * tickets. A move stores the ended assignment first, then updates the employee and finally the
 * account, so the tests make single requests fail and check what is sent again. Submitting is
 * refused while entries are missing, data is not loaded or the new head would create a loop. Two
 * tests call the helper functions directly, without the dialog.
 */
import { expect, it, vi } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { mount } from '../../../test/mount'
import EmployeeRouteChange from './EmployeeRouteChange.vue'
import { utcToday } from '@/kit/values/dates'
import { appraiserCount, emptyMove, movedEmployee, type Technician } from './route-move'

it('saves the ended assignment only once if the move itself fails at first, and moves the account', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/employee_mstr/view/4', { backend })
  const closeDialog = vi.fn()
  const dialog = mount(EmployeeRouteChange, () => ({ onCloseDialog: closeDialog }))
  await dialog.choose('Employee Name', 'Imran')
  await dialog.see('Employee id E004')
  await dialog.click('Change Route')
  // Submits with empty fields, to show that a refused move does not even store the ended
  // assignment.
  await dialog.click('Submit')
  await dialog.see('Branch is required')
  expect(client.sent('POST', 'tapi/employee_record')).toHaveLength(0)

  await dialog.choose('Branch', 'Delhi')
  await dialog.choose('Route', 'Select All')
  await dialog.choose('Reporting To', 'Arjun Mehta')
  // The field takes day, month and year: this is 5 January 2099, stored as "2099-01-05".
  await dialog.fill('Effective From', '05-01-2099')
  // Fails the second step alone. The ended assignment is already stored by then, so a careless
  // repeat would store it twice.
  client.fail('PUT', 'tapi/route_update_employees/4')
  await dialog.click('Submit')
  await client.see('could not be moved')
  // The dialog has to stay open, because the second "Submit" relies on its entries.
  expect(closeDialog).not.toHaveBeenCalled()

  await dialog.click('Submit')
  await client.see('Employee Record Added successfully')
  expect(closeDialog).toHaveBeenCalledOnce()
  // The record keeps the former branch and head (2 and 2) with the date on which they end.
  // Comparing with a list of one also rules out a second record.
  expect(client.backend.rows('employee_record').filter(({ emp_id }) => emp_id === 4)).toEqual([
    expect.objectContaining({ emp_id: 4, branch_id: 2, reporting_to: 2, effective_to: '2099-01-05' }),
  ])
  // Here are the new values. Arjun is 8, reports to 2, and 2 reports to 1: appraisers 8 and 2,
  // reviewer 1.
  expect(client.backend.rows('employee').find(({ id }) => id === 4)).toMatchObject({
    branch_id: 1,
    reporting_to: 8,
    appraisers: 2,
    appraiser1: 8,
    appraiser2: 2,
    reviewer: 1,
    effectivefrom: '2099-01-05',
  })
  // Accounts have ids of their own, so both the address of the request and the new head are looked
  // up by name in `users`.
  const userId = (name: string) => backend.row('users', { name }).id
  await expect
    .poll(() => client.sent('PUT', `tapi/users/${userId('Imran Sheikh')}`))
    .toMatchObject([{ body: { user: { branch_id: 1, reporting_to_id: userId('Arjun Mehta') } } }])
})

it('refuses a head who reports to the moved employee', async () => {
  const client = await openClient('/employee_mstr/view/4')
  const dialog = mount(EmployeeRouteChange, () => ({}))
  await dialog.choose('Employee Name', 'Vikram')
  await dialog.click('Change Route')
  await dialog.choose('Branch', 'Delhi')
  await dialog.choose('Route', 'Select All')
  await dialog.choose('Reporting To', 'Imran Sheikh')
  await dialog.click('Submit')
  await client.see('Employees cannot report to themselves, not even through others.')
  // The check has to come before the first request, or an ended assignment would remain for a move
  // that never happened.
  expect(client.writes).toEqual([])
})

it('moves no one until the routes of the chosen branch are loaded', async () => {
  const client = await openClient('/employee_mstr/view/4')
  const other = client.backend.insert('branch', { name: 'Moon base', entity_id: 1 })
  const dialog = mount(EmployeeRouteChange, () => ({}))
  await dialog.choose('Employee Name', 'Imran')
  await dialog.click('Change Route')
  // Fills in a complete move first, so that routes of Delhi are chosen when the branch changes.
  // Without them, the final check could not show that old choices are dropped.
  await dialog.choose('Branch', 'Delhi')
  await dialog.choose('Route', 'Select All')
  await dialog.choose('Reporting To', 'Arjun Mehta')

  // The request fails twice: when the branch is chosen, and on "Submit".
  client.fail('GET', `tapi/list_route_branchwise/${other.id}`)
  client.fail('GET', `tapi/list_route_branchwise/${other.id}`)
  await dialog.choose('Branch', 'Moon base')
  // "Submit" itself asks for the routes again, which uses up the second failure.
  await dialog.click('Submit')
  await client.see('The routes of the branch could not be loaded. Try again.')
  expect(client.sent('POST', 'tapi/employee_record')).toEqual([])
  // Now the routes are loaded, and those of the previous branch are no longer chosen.
  await dialog.click('Submit')
  await dialog.see('Routeno is required')
  expect(client.sent('POST', 'tapi/employee_record')).toEqual([])
})

it('reports that an employee could not be loaded, and tries again', async () => {
  const client = await openClient('/employee_mstr/view/4')
  const dialog = mount(EmployeeRouteChange, () => ({}))
  // Must be set before the name is chosen, since that loads the employee.
  client.fail('GET', 'tapi/list_employee_all/4')
  await dialog.choose('Employee Name', 'Imran')
  await client.see('The employee could not be loaded')
  await dialog.click('Change Route')
  await dialog.choose('Branch', 'Delhi')
  await dialog.choose('Route', 'Select All')
  await dialog.choose('Reporting To', 'Arjun Mehta')
  // The entries are complete, so the missing employee is the one thing that stops this attempt.
  await dialog.click('Submit')
  await client.see('The employee has not been loaded yet.')
  await client.click('Try again')
  await dialog.see('Employee id E004')
  // Works without filling in anything again: loading the employee late must not clear the entries.
  await dialog.click('Submit')
  await client.see('Employee Record Added successfully')
  // Without a date, the move starts on the current day of the server, whose clock runs in UTC.
  const [ended] = client.backend.rows('employee_record').filter(({ emp_id }) => emp_id === 4)
  expect(ended).toMatchObject({ effective_to: utcToday() })
  expect(client.backend.row('employee', { id: 4 })).toMatchObject({ effectivefrom: utcToday() })
})

// Route 9 is not among the listed routes. Its area and location come from the same position in the
// employee's present lists, while routes 1 and 2 take theirs from the listed routes. For routes 2
// and 9, this gives areas 20 and 90.
it.each([
  ['listed routes', [1], { area_id: [10], location: [100] }],
  ['a listed route and an unlisted one', [1, 9], { area_id: [10, 90], location: [100, 900] }],
  ['only an unlisted route', [9], { area_id: [90], location: [900] }],
  ['an unlisted route and a new one', [2, 9], { area_id: [20, 90], location: [200, 900] }],
])('finds the areas and locations of %s', (_, chosen, places) => {
  const routes = [1, 2].map((id) => ({ id, area_id: id * 10, l_id: id * 100 }))
  // Route 1 is text and 9 a number, so finding a present route must not depend on the type of its
  // id.
  const present = { route_id_no: ['1', 9], area_id: [10, 90], location: [100, 900] } as unknown as Technician
  const move = { ...emptyMove(), routes: chosen }
  expect(movedEmployee(present, move, routes, [], 1)).toMatchObject({ route_id: chosen, ...places })
})

// A filled second appraiser counts even if the stored number is 1. An id of 0 means there is none,
// and a stored 2 holds even while the second is still empty.
it('shows a second appraiser from an upload, which saves 1 as their number', () => {
  const count = (technician: Partial<Technician>) => appraiserCount(technician as Technician)
  expect(count({ appraisers: 1, appraiser2: 8 })).toBe(2)
  expect(count({ appraisers: 1, appraiser2: 0 })).toBe(1)
  expect(count({ appraisers: 2, appraiser2: null })).toBe(2)
})

it('reassigns tickets to another technician of the route', async () => {
  const client = await openClient('/employee')
  await (await client.beside('Imran Sheikh')).click('Change route')
  const dialog = await client.beside('Employee Route Change')
  await dialog.see('T-103')
  await dialog.click('Add Route')
  // Entered before the tickets are reassigned, so that the end of the test can check that it is
  // still there.
  await dialog.choose('Reporting To', 'Farah Khan')
  // Only tickets that allow the same actions can be selected together.
  await dialog.click('Select all rows on this page')
  await dialog.see('2 selected')
  // The first two clicks take T-101 and T-202 out of the selection. T-102 comes last because it
  // cannot join them.
  await (await dialog.beside('T-101')).click('Select T-101')
  await (await dialog.beside('T-202')).click('Select T-202')
  await (await dialog.beside('T-102')).click('Select T-102')
  await dialog.click('Reassign')
  const question = await client.beside('Reasign Tickets')
  await question.click('Confirm')
  // Confirming without a name must send nothing.
  await question.see('Name is required')
  expect(client.sent('PUT', 'tapi/bulk_ticket_reasign')).toHaveLength(0)

  await question.choose('Name', 'Gopal Verma')
  await question.click('Confirm')
  await expect.poll(() => dialog.reads('T-102')).toBe(false)
  expect(dialog.reads('T-101')).toBe(true)
  const allocated = client.backend.rows('fms_ticket_detail_allocation')
  // Tickets are assigned to a user account, so the expected id is found through the address in
  // `users`.
  const gopal = client.backend.rows('users').find(({ email }) => email === 'gopal@acme.co')?.id
  // One allocation for the ticket means that the former one was replaced, not joined by another.
  expect(allocated.filter(({ ticket_no }) => ticket_no === 'T-102')).toEqual([
    expect.objectContaining({ assigned_to: gopal }),
  ])
  // The entries for the move stay, and can be saved.
  await expect.poll(() => client.sent('GET', 'tapi/list_employee_all/4').length).toBeGreaterThan(1)
  // Checked after the employee was requested again, because that reload is what could wipe the
  // entries. Farah reports to Arjun, which makes him the proposed second appraiser.
  await dialog.see('Reporting To * Farah Khan')
  await dialog.see('Appraiser 2 * Arjun Mehta')
})
