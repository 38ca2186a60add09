/*
 * Checks the platform owner's masters in two ways. The first test runs through all the definitions
 * and sends their requests directly, without the forms. The others use the pages, and cover
 * duplicate names and codes, lost responses, restricted rights and activation. Records are often
 * inserted into the backend first, and the sent requests show whether a rejection came before
 * anything was saved.
 */
import { expect, it } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import type { StoredRecord } from '@/frame/masters/definition'
import { given } from '@/frame/masters/given'
import { catalogue } from '../rights/catalogue'
import { kpiRole, process } from './library-lists'
import { platformMasters } from './platform-masters'

const as = 'owner' as const

it('saves, changes and inactivates records of every list', async () => {
  const { backend } = await openClient('/welcome', { as })
  // The lists of processes and KPI roles are not among the platform masters, so they are added
  // here.
  const masters = { ...platformMasters, ...catalogue, process, kpiRole }
  // Masters without a wrapper, such as features, wrap their records in the table name.
  for (const { title, table, wrapper = table, client, list, add, edit } of Object.values(masters)) {
    // A function, so that each expectation reads the last row as it is by then.
    const newest = () => backend.rows(table, 'admin').at(-1)!
    // Text fields get the given text and all others get 1 as an id. A common user becomes { name:
    // 'new', email: 'new', user_types_id: 1 }. The rules of the fields do not run here, so "new"
    // passes as an email.
    const filled = (text: string) =>
      Object.fromEntries(add!.fields.map(({ key, kind }) => [key, kind === 'text' ? text : 1]))
    await client.post(table, { [wrapper]: add!.record(filled('new'), given()) })
    expect(newest(), title).toMatchObject({ ...filled('new'), active: true })
    // The match above ignores additional keys, so the absence of an entity needs its own check.
    expect(newest(), title).not.toHaveProperty('entity')

    const id = newest().id
    await client.put(`${table}/${id}`, {
      [wrapper]: edit!.record(filled('other'), given({ id: String(id) })),
    })
    expect(newest(), title).toMatchObject(filled('other'))
    await client.put(`${table}/${id}/inactivate`, {})
    const idsOf = async (active: boolean) =>
      (await client.get(list(active, given()))).data.data.map((record: StoredRecord) => record.id)
    // The record has to leave the active list and also appear in the inactive one. Either check
    // alone would miss a list that ignores `active`.
    expect([await idsOf(true), await idsOf(false)], title).toEqual([
      expect.not.arrayContaining([id]),
      expect.arrayContaining([id]),
    ])
  }
})

it('adds and edits industries in dialogs, and rejects the name of an active one', async () => {
  const client = await openClient('/Industry', { as })
  await client.click('Add industry')
  // Differs from the stored "Jewellery" in case and outer spaces, which the comparison ignores.
  await client.fill('Name', ' jewellery ')
  await client.click('Save')
  await client.see('Industry Name already exists!')
  // The duplicate is found before anything is posted.
  expect(client.sent('POST', 'api/industry')).toEqual([])
  await client.click('OK')
  expect(await client.valueOf('Name')).toBe('')

  // The industry is stored but its answer is lost. Success must then be reported without a second
  // POST, which the single entry expected below proves.
  client.loseResponse('POST', 'api/industry')
  await client.fill('Name', 'Aviation')
  await client.click('Save')
  await client.see('Industry added successfully!')
  expect(client.sent('POST', 'api/industry')).toMatchObject([{ body: { industries: { name: 'Aviation' } } }])

  await (await client.beside('Aviation')).click('Edit')
  await expect.poll(() => client.valueOf('Name')).toBe('Aviation')
  // The name is unchanged, so `check` returns null and the industry does not collide with itself.
  await client.click('Save')
  await client.see('Industry updated successfully!')

  await (await client.beside('Aviation')).click('Inactivate')
  await (await client.beside('InActivate Aviation ?')).click('InActivate')
  await client.see('Inactivated successfully!')
  await client.click('ok')
  await client.click('Add industry')
  // Equal to "Aviation" apart from case, so it is accepted only because that industry is inactive
  // now. The second POST shows that it got through.
  await client.fill('Name', 'AVIATION')
  await client.click('Save')
  await expect.poll(() => client.sent('POST', 'api/industry')).toHaveLength(2)
})

it('offers and allows only what the type of the common user permits', async () => {
  const backend = createBackend()
  const [screen] = backend
    .rows('screen_rights', 'admin')
    .filter(({ screen_code }) => screen_code === 'COMMON_SCN_INDUSTRY')
  backend.insert('usertypes', { id: 90, code: 'HELPER' }, 'admin')
  // The type gets the landing right for the industries screen and nothing else.
  backend.insert('common_rights', { user_types_id: 90, screen_rights_id: screen!.id, landing: true }, 'admin')
  const [owner] = backend.rows('common_users', 'admin')
  Object.assign(owner!, { user_types_id: 90 })
  backend.insert('common_users', owner!, 'admin')

  const client = await openClient('/Industry', { as, backend })
  // Waits for the records, since an unloaded page would offer no buttons either.
  await client.see('Jewellery')
  expect(client.offers('Edit')).toBe(false)
  expect(client.offers('Inactivate')).toBe(false)
  // Opens a form by its address that the type has no right for. Adding must still be refused.
  await client.goTo('/feature/add')
  await client.click('Add')
  await client.see('You do not have permission to do this.')
})

it('rejects an email address in use, and updates the partner with the same address', async () => {
  const client = await openClient('/Common_user', { as })
  await client.click('Add common user')
  await client.fill('Email', 'owner@mirovane.co')
  // The email alone makes the form ready, so the click gets as far as the messages for the other
  // two fields.
  await client.click('Add')
  await client.see('Name is required')
  await client.see('Role is required')
  await client.fill('Name', 'Ravi')
  await client.choose('Role', 'AUTHOR')
  await client.click('Add')
  await client.see('E-Mail ID exists!')
  await client.click('OK')
  expect([await client.valueOf('Name'), await client.valueOf('Email')]).toEqual(['Ravi', ''])
  // The focus moves to the cleared field after the popup closes, so this has to poll.
  await expect.poll(() => document.activeElement!.closest('.v-input')?.textContent).toContain('Email')
  await client.fill('Email', 'ravi@mirovane.co')
  await client.click('Add')
  await client.at('/Common_user')

  await (await client.beside('ravi@mirovane.co')).click('Edit')
  await expect.poll(() => client.valueOf('Email')).toBe('ravi@mirovane.co')
  await client.fill('Name', 'Ravi Iyer')
  await client.click('UPDATE')
  await client.at('/Common_user')
  const [told] = client.sent('GET', 'api/update_partnerbaseduser')
  // Only the name was changed, so the new and the previous address are the same.
  expect(Object.fromEntries(told!.query)).toEqual({
    name: 'Ravi Iyer',
    mail: 'ravi@mirovane.co',
    oldmail: 'ravi@mirovane.co',
  })
})

it('keeps designations, departments and functions apart', async () => {
  const client = await openClient('/admin_desig_landing', { as })
  await client.see('Senior designation')
  // The three kinds share the table `admin_masters` and are told apart by `type`, so a missing
  // filter would show departments here.
  expect(client.reads('Senior department')).toBe(false)
  await client.click('Add designation')
  await client.fill('Designation', 'Foreman')
  await client.click('Add')
  await client.at('/admin_desig_landing')
  await client.see('Foreman')
  expect(client.backend.rows('admin_masters', 'admin').at(-1)).toMatchObject({
    type: 'Designation',
    name: 'Foreman',
  })
})

it.each([
  ['/user_type', 'Add user type', 'admin'],
  ['/product', 'Add product', 'MIROVANE_CHCK'],
])('rejects a code that already exists on %s', async (page, add, code) => {
  const client = await openClient(page, { as })
  await client.click(add)
  await client.fill('Name', 'Helper')
  await client.fill('Code', code)
  await client.click('Add')
  await client.see('Code already exists!')
  await client.click('OK')
  // Only the rejected code is cleared.
  expect([await client.valueOf('Name'), await client.valueOf('Code')]).toEqual(['Helper', ''])
})

// Each case has its own identifying field: sub-domain, email or code. The product code is in lower
// case to show that case does not matter.
it.each([
  ['/client', 'clients', { sub_domain: 'ACME' }, 'Subdomain Already exists!'],
  ['/partner', 'partners', { email: 'om@liftwise.co' }, 'E-Mail ID exists!'],
  ['/product', 'product', { code: 'mirovane_chck' }, 'There is already an active product with this code.'],
])('does not activate a record on %s that an active one has replaced', async (page, table, taken, reason) => {
  const client = await openClient('/welcome', { as })
  const { id } = client.backend.insert(table, { name: 'Former', active: false, ...taken })
  await client.goTo(page)
  await client.click('In Active')
  await (await client.beside('Former')).click('Activate')
  await (await client.beside('Activate Former ?')).click('Activate')
  await client.see(`Former could not be activated. ${reason}`)
  // The clash is found before the request, so no activation is sent.
  expect(client.sent('PUT', `api/${table}/${id}/activate`)).toEqual([])
})

// Common users are identified by email, so an equal name must not block activation.
it('activates a common user who has the same name as an active one', async () => {
  const client = await openClient('/welcome', { as })
  const { name } = client.backend.row('common_users', { email: 'tara@mirovane.co' })
  client.backend.insert('common_users', { name, email: 'tara@harbour.co', active: false })
  await client.goTo('/Common_user')
  await client.click('In Active')
  await (await client.beside('tara@harbour.co')).click('Activate')
  await (await client.beside(`Activate ${String(name)} ?`)).click('Activate')
  await client.see('Activated successfully!')
})

// An address shared between the two tables is no clash. Editing a common user even relies on it to
// find the partner.
it('activates a partner who is also a common user', async () => {
  const client = await openClient('/welcome', { as })
  const email = 'ines@harbour.co'
  client.backend.insert('partners', { name: 'Ines Costa', email, active: false })
  client.backend.insert('common_users', { name: 'Ines Costa', email })
  await client.goTo('/partner')
  await client.click('In Active')
  await (await client.beside('Ines Costa')).click('Activate')
  await (await client.beside('Activate Ines Costa ?')).click('Activate')
  await client.see('Activated successfully!')
})

// Both codes are null. If missing codes counted as equal, "Garden" would block "Orchard".
it('activates a product without a code although an active one has none either', async () => {
  const client = await openClient('/welcome', { as })
  client.backend.insert('product', { name: 'Garden', code: null })
  client.backend.insert('product', { name: 'Orchard', code: null, active: false })
  await client.goTo('/product')
  await client.click('In Active')
  await (await client.beside('Orchard')).click('Activate')
  await (await client.beside('Activate Orchard ?')).click('Activate')
  await client.see('Activated successfully!')
})
