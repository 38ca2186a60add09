/*
 * Runs the role screens through a test client: the list, the add and edit forms, and the page for
 * module rights. Simulated failures of single requests show that nothing is saved from a form that
 * did not load, and that edits survive a failed save. Results are read from the client's backend
 * as well as from the page.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'

test('protects the role Admin, and leads to the rights of every role', async () => {
  const client = await openClient('/role')
  const admin = await client.beside('Admin')
  // "More" stays available for Admin, as it is the way to the module rights.
  expect([admin.offers('Edit'), admin.offers('Inactivate'), admin.offers('More')]).toEqual([
    false,
    false,
    true,
  ])

  const manager = await client.beside('Manager')
  expect([manager.offers('Edit'), manager.offers('Inactivate')]).toEqual([true, true])
  await manager.click('More')
  await client.click('Module Rights')
  await client.see('Module Rights: Manager')

  await client.goTo('/role/add')
  await client.fill('Role Name', 'admin')
  await client.click('Add')
  await client.see('There is already a role named Admin.')
  // The name is rejected before any request is made. It is typed in lower case, so the check must
  // ignore case.
  expect(client.sent('POST', 'tapi/roles')).toEqual([])
})

test('keeps the fields that the form does not show, and cannot save a role that was not loaded', async () => {
  const client = await openClient('/role')
  // The code and features have no field in the form; they are set here to show that renaming the
  // role leaves them alone.
  const role = client.backend.insert('roles', { name: 'Auditor', code: 'AUD', features: [2] })

  client.fail('GET', `tapi/roles/${role.id}`)
  await client.goTo(`/role/edit/${role.id}`)
  await client.see('could not be loaded')
  expect(client.offers('Update')).toBe(false)

  await client.click('Try again')
  await client.missAfterwards('could not be loaded')
  await client.fill('Role Name', 'Inspector')
  await client.click('Update')
  await client.at('/role')
  expect(client.backend.rows('roles').find(({ id }) => id === role.id)).toMatchObject({
    name: 'Inspector',
    code: 'AUD',
    features: [2],
  })
})

test('gives a right on all screens of a module, and keeps the changes after a failed save', async () => {
  const client = await openClient('/role')
  const role = client.backend.insert('roles', { name: 'Auditor' })
  const address = `tapi/modules_role_right/${role.id}`
  await client.goTo(`/role/module_rights/${role.id}`)
  await client.see('Module Rights: Auditor')
  expect(client.offers('Save')).toBe(false)

  // The first right of a module also puts it in the menu.
  await client.click('View: all of People')
  // Four changes: "View" on the three screens of the module, and the switch that puts the module
  // in the menu.
  await client.see('4 changes')

  client.fail('PUT', address)
  await client.click('Save')
  await client.see('could not be saved')
  // The failed save must not reset the comparison with the saved state, or the user could not
  // simply click "Save" again.
  await client.see('4 changes')

  await client.click('Save')
  await client.see('Rights saved')
  const [stored] = client.backend.rows('modules_role_right').filter(({ role_id }) => role_id === role.id)
  const viewed = (stored!.screens as Record<string, unknown>[]).filter(({ landing }) => landing)
  expect(viewed).toHaveLength(3)
  // Giving "View" brings no other right with it.
  expect(viewed.every(({ add_screen }) => add_screen === false)).toBe(true)
  expect((stored!.modules as { active: boolean }[]).filter(({ active }) => active)).toHaveLength(1)
})

test('asks before the user leaves unsaved rights', async () => {
  const client = await openClient('/role/module_rights/2')
  await client.see('Module Rights: Manager')
  await client.click('Everything in People')
  // Not awaited yet: the navigation stays open until the question is answered, so waiting here
  // would keep the test from ever reaching the click on "Stay".
  const leaving = client.goTo('/role')
  await client.see('Leave without saving?')
  await client.click('Stay')
  await leaving
  // The edits are still pending after the user has decided to stay.
  await client.see('3 changes')
})

test('says how many users will lose the pages of a role before inactivating it', async () => {
  const client = await openClient('/role')
  const { id } = client.backend.row('roles', { name: 'Technician' })
  // Uma belongs to two companies. The users are requested per company, so she can be returned
  // twice, but must be counted once.
  client.backend.insert('users', { name: 'Uma', roles: [id], entity_id: 2, entity: [1, 2] })
  client.backend.insert('users', { name: 'Kim', roles: [id], entity_id: 2 })
  await (await client.beside('Technician')).click('Inactivate')
  // The expected number is taken from the backend, so it also includes holders from the initial
  // data. The two users added above ensure that the plural wording applies.
  const holders = client.backend
    .rows('users')
    .filter(({ roles, active }) => active !== false && (roles as number[]).includes(Number(id)))
  await client.see(`${holders.length} users will lose the pages of this role.`)
})

test('gives a role the master rights although its own rights cannot be loaded', async () => {
  const client = await openClient('/role')
  client.fail('GET', 'tapi/modules_role_right/2', 404)
  await client.goTo('/role/module_rights/2')
  await client.see('This is not available here')
  await client.click('Use master rights')
  await client.see('Replace all rights of "Manager" with the master rights?')
  // A simulated failure is used up by one request. It is set again here, so that loading the
  // rights after the copy fails too.
  client.fail('GET', 'tapi/modules_role_right/2', 404)
  await client.click('Yes')
  await client.see('Master rights copied')
  // Copying succeeds on its own: the message appears even though the role's rights still cannot be
  // read.
  await client.see('This is not available here')
})
