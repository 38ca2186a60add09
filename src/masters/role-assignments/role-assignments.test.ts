/*
 * Runs the role assignment screens through a test client and compares what the user sees with the
 * rows that reach the client's backend. The tests share one designation, number 5, which the list
 * shows as "Technician". They cover editing, removing, departments, changes by others, missing
 * rights, failed loading and saving without entries.
 */
import { expect, test } from 'vitest'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { openClient } from '../../../test/client'

const open = async () => {
  const client = await openClient('/role_assignments')
  // Queries the backend anew at each call, so a test can compare the rows before and after a save.
  // Inactive rows are included, which lets a test tell a row that was inactivated from one that is
  // gone.
  const assignments = () => client.backend.rows('role_assignments').filter((row) => row.designation_id === 5)
  return { client, assignments }
}

test('changes saved roles, and inactivates removed ones immediately', async () => {
  const { client, assignments } = await open()
  client.backend.insert('role_assignments', {
    designation_id: 5,
    department_id: assignments()[0]!.department_id,
    function_id: 1,
    role_name: 'Trains apprentices',
  })
  await (await client.beside('Technician')).click('Edit')
  await client.see('Edit Role Assignments')
  await client.click('Remove')
  // Checked before "Update" is clicked: removing a saved role takes effect at once and does not
  // wait for the form to be saved. The row stays, with active set to false.
  expect(assignments().map(({ active }) => active)).toEqual([true, false])

  await client.fill('Add Role', 'Repairs lifts at night')
  await client.click('Update')
  await client.at('/role_assignments')
  expect(assignments()).toMatchObject([
    { role_name: 'Repairs lifts at night', active: true },
    { role_name: 'Trains apprentices', active: false },
  ])
})

test('keeps the departments of saved roles until the user chooses one for all of them', async () => {
  const { client, assignments } = await open()
  const { id, department_id } = assignments()[0]!
  const update = async (department?: string) => {
    await client.goTo('/role_assignments/edit/5')
    // Waits until the saved role is in the form. Choosing a department or clicking "Update"
    // earlier would act on a form without its rows.
    await expect.poll(() => client.valueOf('Add Role')).toBe('Repairs lifts on call')
    if (department) await client.choose('Select Department', department)
    await client.click('Update')
    await client.at('/role_assignments')
  }
  await update()
  // One request shows that the role really was sent, so the unchanged department below is not just
  // the result of nothing being saved.
  expect(client.sent('PUT', `tapi/role_assignments/${id}`)).toHaveLength(1)
  expect(assignments()).toMatchObject([{ department_id }])

  // With a department chosen, the same save moves the existing role to it, because the place of
  // the form then counts for all rows.
  await update('Sales')
  expect(assignments()).toMatchObject([
    { department_id: client.backend.row('department', { name: 'Sales' }).id },
  ])
})

test('keeps what others have changed in a role that the user has not edited', async () => {
  const { client, assignments } = await open()
  await (await client.beside('Technician')).click('Edit')
  // The form must hold the old text before the role is changed behind its back. Otherwise it could
  // load the new text, and the test would pass without proving anything.
  await expect.poll(() => client.valueOf('Add Role')).toBe(assignments()[0]!.role_name)
  const role_assignment = { role_name: 'Repairs lifts by day' }
  await $tenant.put(`role_assignments/${assignments()[0]!.id}`, { role_assignment })
  await client.click('Update')
  await client.at('/role_assignments')
  expect(assignments()).toMatchObject([role_assignment])
})

test('only users who may inactivate roles can remove saved ones', async () => {
  const { client } = await open()
  client.backend.insert('role_assignments', { designation_id: 5, role_name: 'Trains apprentices' })
  // This dataset leaves out the right to inactivate, but grants editing, so the form itself still
  // opens and can be saved.
  const right = { screen_code: 'SCN_ROLE_ASSIGNMENT_FUNCTIONS', landing: true, edit_screen: true }
  session.store({ SCREEN_RIGHT_DATASET: JSON.stringify([right]) })
  await client.goTo('/role_assignments/edit/5')
  // Waits for "Update" first, because "Remove" is also absent while the form is still loading.
  await expect.poll(() => client.offers('Update')).toBe(true)
  expect(client.offers('Remove')).toBe(false)
})

test('cannot save roles that could not be loaded', async () => {
  const { client, assignments } = await open()
  client.fail('GET', 'tapi/designation_based_copy_from_role_assignments')
  await (await client.beside('Technician')).click('Edit')
  await client.see('could not be loaded')
  expect(client.offers('Update')).toBe(false)

  // The simulated failure hits one request only, so this second attempt succeeds without any
  // reset.
  await client.click('Try again')
  await client.missAfterwards('could not be loaded')
  expect(await client.valueOf('Add Role')).toBe('Repairs lifts on call')
  expect(assignments()).toHaveLength(1)
})

test('shows the roles of a designation by function', async () => {
  const { client } = await open()
  await (await client.beside('Technician')).click('View')
  // The pattern accepts any function name of one word, but demands the numbers before the function
  // and before its role.
  await client.see(/1\. \w+ 1 \. Repairs lifts on call/)
  await (await client.beside('Repairs lifts on call')).click('Inactivate')
  await (await client.beside('Do you want to inactivate')).click('Inactivate')
  await client.see('No roles yet')
})

test('saves a role without any entries, because no field is required', async () => {
  const { client } = await open()
  await client.click('ADD')
  await client.see('Add Role Assignments')
  // Each row has a button "Add" too.
  document.querySelector<HTMLButtonElement>('[type="submit"]')!.click()
  await client.at('/role_assignments')
  // The new row is the last one in the table. Without a designation it is stored with null, and
  // the untouched role keeps the blank text it started with.
  expect(client.backend.rows('role_assignments').at(-1)).toMatchObject({
    designation_id: null,
    role_name: '',
  })
})
