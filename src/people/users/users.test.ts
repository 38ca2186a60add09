/*
 * Drives the user list and the user form through a scripted client, and checks both what the user
 * reads and what reaches the test backend. A test opens a client, sometimes on a backend prepared
 * with extra rows, then clicks and fills in fields by their labels. Results are read from
 * `client.sent`, which gives the requests, or from the tables of `client.backend`. Failures are
 * arranged just before the click whose requests must meet them. Rows added by a test belong to the
 * backend of its own client.
 */
import { expect, test } from 'vitest'
import { createBackend, type Backend } from '../../../backend/backend'
import { openClient, type Client } from '../../../test/client'
import { withOtherForms } from '../../../test/other-forms'

test('filters the list of users by what was chosen, starting with the first page', async () => {
  const client = await openClient('/users')
  await client.see('Asha Rao')
  await client.click('Filter Department')
  await client.choose('Department', 'Accounts', 'Sales')
  await client.click('Search')
  await client.missAfterwards('Vikram Nair')
  await client.see('Meera Iyer')

  // Opening the page already requests a list, so only the last request shows the filters of the
  // search.
  const asked = client.sent('GET', 'tapi/getUser_by_pagination').at(-1)!.query
  // Compares the entity as well as the name, because a department of another entity may have the
  // same name.
  const sales = client.backend
    .rows('department')
    .find(({ name, entity_id }) => name === 'Sales' && entity_id === 1)
  expect(asked.getAll('dep[]')).toContain(String(sales?.id))
  // Filters that were not chosen are still sent, with placeholders such as "no_name".
  // `Object.fromEntries` keeps one value per key, which is enough here because the repeated key
  // `dep[]` is checked separately above.
  expect(Object.fromEntries(asked)).toMatchObject({
    page: '1',
    size: '30',
    name: 'no_name',
    email: 'no_email',
    des: 'no_designation_id',
    branch: 'no_branch_id',
    role: 'no_role_id',
  })
  await client.click('Reset')
  await client.see('Vikram Nair')
})

test('offers users and branches that are not on the page, and loads them when a filter is opened', async () => {
  const backend = createBackend()
  const branch = backend.insert('branch', { name: 'Moon base', entity_id: 1 })
  // With 30 users to a page, 40 more cannot all be on the first one. The filters below can
  // therefore offer "Zoya 40" only if they load users themselves.
  for (let number = 1; number <= 40; number++)
    backend.insert('users', { name: `Zoya ${number}`, email: `z${number}@acme.co`, entity_id: 1 })
  const { id } = backend.row('users', { name: 'Zoya 40' })
  const client = await openClient('/users', { backend })
  await client.see('Asha Rao')
  expect(client.sent('GET', 'tapi/branch')).toEqual([])
  await client.click('Filter Branch')
  await client.choose('Branch', 'Moon base')
  await client.click('Filter Email')
  await client.choose('Email', 'z40@acme.co')
  await client.click('Filter Name')
  await client.choose('Name', 'Zoya 40')
  await client.click('Search')
  // Has to be a function, so that each poll looks up the latest request anew instead of testing
  // the one that was last at the time of the click.
  const asked = () => client.sent('GET', 'tapi/getUser_by_pagination').at(-1)!.query
  await expect.poll(() => asked().getAll('name[]')).toEqual([String(id)])
  // The filters differ in what they send: the name and the branch are sent as ids, the email as
  // the address itself. The poll above has already waited for the request of the search, so these
  // checks need no waiting.
  expect(asked().getAll('email[]')).toEqual(['z40@acme.co'])
  expect(asked().getAll('branch[]')).toEqual([String(branch.id)])
  // The email and the name filter both offer users, but opening the second one must not load them
  // again.
  expect(client.sent('GET', 'tapi/users').filter(({ query }) => query.get('active') === 'true')).toHaveLength(
    1,
  )
})

test('inactivates and activates a user with open tasks, and emails them', async () => {
  const client = await openClient('/users', { backend: withOtherForms(createBackend()) })
  const imran = client.backend.row('users', { name: 'Imran Sheikh' })
  // The open task and the launched appraisal "H1" give the question below something to warn about:
  // tasks that will be abandoned and ratings that are not complete.
  client.backend.insert('assigned_tasks', { users_id: imran.id, status: 'assigned' })
  const launched = { app_type: 'HalfYearly', appr_period: 'H1', app_cyc_flg: 'Current year', app_openflag: 1 }
  client.backend.insert('appraisal', { ...launched, self_start_dt: '2020-01-01', entity_id: 1 })
  // Together with Imran, this makes at least eleven inactive users, more than fit on one page of
  // 10.
  for (let former = 1; former <= 10; former++) {
    client.backend.insert('users', { name: `Former ${former}`, entity_id: 1, active: false })
  }
  await client.see('Imran Sheikh')
  expect((await client.beside('Asha Rao')).offers('Inactivate')).toBe(false)

  // The question is asked twice, as the first answer runs into a failure. Each time, the warnings
  // must have appeared before the test goes on to confirm.
  const ask = async () => {
    await (await client.beside('Imran Sheikh')).click('Inactivate')
    await client.see(/\d+ open tasks? will be abandoned.* Not fully rated yet: H1/)
  }
  const inactivate = async () => (await client.beside('Do you want to inactivate')).click('Inactivate')
  await ask()
  // Arranged after the question is shown, so that it meets a request made on confirmation. It
  // affects one request only: the second attempt succeeds without anything being reset.
  client.fail('GET', 'tapi/users_get_assigned_tasks1')
  await inactivate()
  await client.see('Imran Sheikh could not be inactivated')
  expect(client.reads('Inactivated successfully')).toBe(false)

  await ask()
  await inactivate()
  await client.see('Inactivated successfully')
  // One request for both attempts together: the failed one must stop before the user is
  // inactivated.
  expect(client.sent('PUT', `tapi/users/${imran.id}/true/true/inactivate`)).toHaveLength(1)

  await client.click('Inactive')
  await client.choose('Items per Page', '10')
  await (await client.beside('Imran Sheikh')).click('Activate')
  await (await client.beside('Do you want to activate')).click('Activate')
  await client.see('Activated successfully')
  const asked = client.sent('GET', 'tapi/getUser_by_pagination').at(-1)!.query
  // The list requested last has the size 30 again, although 10 items per page had been chosen
  // among the inactive users.
  expect(asked.get('size')).toBe('30')
  expect(client.backend.rows('users').find(({ id }) => id === imran.id)).toMatchObject({ active: true })
  const mails = client.backend.rows('mails').map(({ kind }) => kind)
  // The exact list also proves that the failed attempt sent no email.
  expect(mails).toEqual(['user_inactivated', 'user_activated'])
})

test('does not let users inactivate their own account or change its roles', async () => {
  const client = await openClient('/users')
  const asha = client.backend.row('users', { name: 'Asha Rao' })
  // Takes away everyone who reports to Asha, so that having reports cannot be the reason why she
  // is not offered "Inactivate". What remains is that the account is her own.
  for (const { id } of client.backend
    .rows('users')
    .filter(({ reporting_to_id }) => reporting_to_id === asha.id))
    client.backend.insert('users', { ...client.backend.row('users', { id }), reporting_to_id: 0 })
  await client.click('Reset')
  await client.see('Vikram Nair')
  expect((await client.beside('Asha Rao')).offers('Inactivate')).toBe(false)
  await (await client.beside('Asha Rao')).click('Edit')
  await client.see('Someone else has to change your roles')
})

test('adds a user if the email is free and the marked fields are filled in, and emails the first password', async () => {
  const client = await openClient('/users_mstr/add')
  await client.fill('Name', 'Uma Dev')
  await client.click('Add User')
  await client.see('Complete the fields marked in red.')
  await client.click('OK')
  await client.missAfterwards('Complete the fields')

  await client.fill('Email', 'MEERA@acme.co')
  await client.see('meera@acme.co is already in use')
  await client.click('OK')
  expect(await client.valueOf('Email')).toBe('')

  await client.fill('Email', 'Uma@Example.com')
  await client.choose('Roles', 'User')
  await client.choose('Department', 'Sales')
  await client.choose('Designation', 'Sales Executive')
  await client.choose('Reporting To', 'Lakshmi Menon')
  await client.click('Add User')
  await client.at('/users')

  const uma = client.backend.rows('users').find(({ email }) => email === 'uma@example.com')
  const lakshmi = client.backend.rows('users').find(({ name }) => name === 'Lakshmi Menon')
  expect(uma).toMatchObject({ name: 'Uma Dev', reporting_to_id: lakshmi?.id, entity_id: 1 })
  expect(client.backend.rows('mails').at(-1)).toMatchObject({ kind: 'new_user', to: ['uma@example.com'] })
  // No product was chosen, so no request to grant one may be sent.
  expect(client.sent('POST', 'tapi/user_products')).toEqual([])
})

/**
 * Returns only products that are still active, as revoked ones may stay in the table. Sorting
 * makes lists comparable after products were granted in a different order. `sort` without a
 * comparison orders ids as text, 10 before 9, which does no harm while both sides come from here.
 */
const productsOf = ({ backend }: Client, user: number) =>
  backend
    .rows('user_products')
    .filter(({ users_id, active }) => users_id === user && active)
    .map(({ product_id }) => product_id)
    .sort()

test('restores the previous products if one cannot be granted', async () => {
  const client = await openClient('/users')
  const meera = client.backend.row('users', { name: 'Meera Iyer' })
  const held = () => productsOf(client, meera.id)
  const before = held()
  // One product is removed below, and at least one must be left to be granted. Otherwise there
  // would be no request that could fail.
  expect(before.length).toBeGreaterThan(1)

  await client.goTo(`/users_mstr/edit/${meera.id}`)
  await client.see('Checklists')
  await client.fill('Name', 'Meera Nair')
  await client.click('Remove')
  client.fail('POST', 'tapi/user_products')
  await client.click('Update')
  await client.see('could not be granted. The previous products have been granted again')
  expect(held()).toEqual(before)
  // The name is not saved either, so a failed update leaves the user as before.
  expect(client.backend.rows('users').find(({ id }) => id === meera.id)).toMatchObject({ name: 'Meera Iyer' })

  // The form still holds the new name and the shorter list of products, so pressing "Update" again
  // is enough. "Remove" took the first product, hence `before.slice(1)`.
  await client.click('Update')
  await client.see('Meera Nair is saved. Changes to roles and products take effect once')
  await client.at('/users')
  expect(held()).toEqual(before.slice(1))
  expect(client.backend.rows('users').find(({ id }) => id === meera.id)).toMatchObject({ name: 'Meera Nair' })
})

test('restores products with the next save if the response to their removal was lost', async () => {
  const client = await openClient('/users')
  const meera = client.backend.row('users', { name: 'Meera Iyer' })
  const held = () => productsOf(client, meera.id)
  const before = held()
  await client.goTo(`/users_mstr/edit/${meera.id}`)
  await client.see('Checklists')
  await client.fill('Name', 'Meera Nair')
  // The backend carries out the removal, but its response never arrives. Unlike in the test above,
  // the products are not granted again at once: the user has none until the connection is back and
  // the form is saved a second time.
  client.cutOff('GET', 'tapi/update_puductform_users_id')
  await client.click('Update')
  await client.see(/The user has lost .*Analytics.* until you save again/)
  expect(held()).toEqual([])

  client.reconnect()
  await client.click('Update')
  await client.at('/users')
  expect(held()).toEqual(before)
  // The user is not registered a second time.
  await expect
    .poll(() => client.backend.rows('analytics_users').filter(({ email }) => email === meera.email))
    .toHaveLength(1)
})

test('switches off an employee field in the forms only', async () => {
  const client = await openClient('/employee_mstr/field_rights', { backend: withOtherForms(createBackend()) })
  await client.see('Blood Group')
  await client.click('Blood Group: field')
  await client.click('Update')
  await client.see('The employee fields have been saved.')
  // Entity 1 has two rows of settings, and the order matters: the first must stay true while the
  // second becomes false. The choice is checked through the column `gender`.
  const stored = client.backend.rows('employee_setting').filter(({ entity_id }) => entity_id === 1)
  expect(stored.map(({ gender }) => gender)).toEqual([true, false])
})

/** Adds an account that belongs to no employee, and returns its id. */
function addFrontDesk(backend: Backend, product_id: unknown = 1) {
  // Starts from Meera's row to have all columns filled. The id is cleared to get a new one, and
  // without `emp_ref_no` the account belongs to no employee. The head is Vikram, which the test
  // about heads relies on.
  const { id } = backend.insert('users', {
    ...backend.row('users', { name: 'Meera Iyer' }),
    id: undefined,
    name: 'Front desk',
    email: 'desk@acme.co',
    emp_ref_no: null,
    reporting_to_id: backend.row('users', { name: 'Vikram Nair' }).id,
  })
  backend.insert('user_products', { users_id: id, product_id, effective_from: '2026-01-01', active: true })
  return id
}

test('corrects the email of an account without an employee, if the new one is free', async () => {
  const backend = createBackend()
  const id = addFrontDesk(backend)
  const client = await openClient(`/users_mstr/edit/${id}`, { backend })
  const sent = () => client.sent('PUT', `tapi/users/${id}`).at(-1)?.body
  await client.see('Group Companies')
  await client.fill('Email', 'MEERA@acme.co')
  await client.see('meera@acme.co is already in use')
  await client.click('OK')
  // This is the account's own address in other letter case. It must neither be reported as in use
  // nor be sent as a change.
  await client.fill('Email', 'Desk@acme.co')
  await client.click('Update')
  await client.at('/users')
  expect(sent()).not.toHaveProperty('user.email')

  await client.goTo(`/users_mstr/edit/${id}`)
  await client.see('Group Companies')
  await client.fill('Email', 'Reception@acme.co')
  await client.click('Update')
  await client.at('/users')
  expect(sent()).toHaveProperty('user.email', 'reception@acme.co')
})

test('keeps the email of users of the analytics product, and that of the session', async () => {
  const backend = createBackend()
  // Only the product differs from the account in the test above, whose email can be edited.
  const id = addFrontDesk(backend, backend.row('product', { code: 'MIROVANE_ANALYTICS' }).id)
  const own = backend.row('users', { name: 'Asha Rao' }).id
  const client = await openClient('/users', { backend })
  for (const user of [id, own]) {
    await client.goTo(`/users_mstr/edit/${user}`)
    await client.see('Group Companies')
    const field = [...document.querySelectorAll('input')].find(({ value }) => value.endsWith('@acme.co'))
    // If no such field is found, the value is undefined and the check fails too, so a missing
    // field cannot pass as a locked one.
    expect(field?.readOnly).toBe(true)
  }
})

test('changes the head of an account without an employee, and leaves the heads of employees to "Employees"', async () => {
  const backend = createBackend()
  const { id: vikram } = backend.row('users', { name: 'Vikram Nair' })
  const { id: asha } = backend.row('users', { name: 'Asha Rao' })
  const id = addFrontDesk(backend)
  const client = await openClient(`/users_mstr/edit/${id}`, { backend })
  const headSent = () => client.sent('PUT', `tapi/users/${id}`).map(({ body }) => body)
  // Waits for the stored head to appear before anything is changed. Saving then has a loaded value
  // to compare with, and a head that was left alone is not sent.
  await client.see('Vikram Nair')
  await client.fill('Name', 'Reception')
  await client.click('Update')
  await client.see('Reception is saved')
  expect(headSent().at(-1)).not.toHaveProperty('user.reporting_to_id')

  await client.goTo(`/users_mstr/edit/${id}`)
  await client.see('Vikram Nair')
  await client.choose('Reporting To', 'Asha Rao')
  await client.click('Update')
  await client.at('/users')
  expect(headSent().at(-1)).toHaveProperty('user.reporting_to_id', asha)

  await client.goTo(`/users_mstr/edit/${vikram}`)
  await client.see('Group Companies')
  // Vikram is an employee, so the form does not offer his head at all. His department can be
  // changed here, but the message asks for the same change under "Employees".
  expect(client.reads('Reporting To')).toBe(false)
  await client.choose('Department', 'Sales')
  await client.click('Update')
  await client.see('Vikram Nair is saved. Change the department under "Employees", too.')
  await client.at('/users')
  // Opened anew, the form starts from the saved department. The next message therefore names only
  // the branch and the designation.
  await client.goTo(`/users_mstr/edit/${vikram}`)
  await client.see('Group Companies')
  await client.choose('Branch', 'Delhi')
  await client.choose('Designation', 'Supervisor')
  await client.click('Update')
  await client.see('Vikram Nair is saved. Change the branch and designation under "Employees", too.')
})
