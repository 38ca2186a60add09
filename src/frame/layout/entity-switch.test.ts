/*
 * Exercises switching the entity from the menu through to the session, the reload and the page
 * that is open afterwards. `location.reload` is replaced by an empty mock, so the test keeps
 * running in the same page and can inspect what the switch has left behind. The later tests cover
 * a failed switch, a switch in another window and a page restored by the browser.
 */
import { expect, test, vi } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { withChangedResponse } from '../../../test/changed-response'
import { openClient } from '../../../test/client'
import type { ShellPush } from '../push/phone-shell'
import { session } from '../session/session'
import { registerAfterSwitch } from './entity-switch'

test('switching the entity changes the session and reloads the page', async () => {
  const client = await openClient('/show_list')
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  await client.click('Entity: North Plant')
  await client.click('South Plant')
  await client.click('Continue')
  await expect.poll(() => reload).toHaveBeenCalledOnce()
  expect(session.text('entity_name')).toBe('South Plant')
  reload.mockRestore()
})

test('registers the device for the other account of the user after the reload, but only once', async () => {
  // The answer carries another account id, so `USER_ID` differs after the switch and the device is
  // marked as unregistered.
  const backend = withChangedResponse(createBackend(), 'get_email_by_entity', ({ data, ...rights }) => ({
    ...rights,
    data: { ...(data as object), id: 3 },
  }))
  const client = await openClient('/show_list', { backend })
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  await client.click('Entity: North Plant')
  await client.click('South Plant')
  await client.click('Continue')
  await expect.poll(() => reload).toHaveBeenCalledOnce()
  reload.mockRestore()

  const checkPermissions = vi.fn(async () => ({ receive: 'denied' }))
  window.Capacitor = { Plugins: { PushNotifications: { checkPermissions } as unknown as ShellPush } }
  // The mocked reload restarts nothing, so the test makes the call itself. The first call removes
  // the mark before it registers, and the second returns without reaching the plugin.
  await registerAfterSwitch(true)
  await registerAfterSwitch(true)
  delete window.Capacitor
  expect(checkPermissions).toHaveBeenCalledOnce()
})

// For "/region/edit/1", the first part of the path gives "/region". "/subchannel" differs from
// "/Subchannel" in its capital, so that list is found by its screen code. The last address has no
// route parameter, only a query, which also counts as naming a record.
test.each([
  ['/region/edit/1', '/region'],
  ['/customer/edit/1', '/customer'],
  ['/subchannel/edit/1', '/Subchannel'],
  ['/hs_code_landing/add_edit?id=1&typ_of_status=Edit', '/hs_code_landing'],
])('switching the entity on %s opens the list %s', async (page, list) => {
  const client = await openClient(page)
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  await client.click('Entity: North Plant')
  await client.click('South Plant')
  await client.click('Continue')
  await expect.poll(() => reload).toHaveBeenCalledOnce()
  expect(client.path).toBe(list)
  reload.mockRestore()
})

test('a failed switch changes nothing', async () => {
  const client = await openClient('/region')
  await client.see('Andhra Pradesh')
  // `localStorage` is live, so a copy is needed for the comparison. The new entity is stored
  // before the request, so equality at the end shows that the old one was restored.
  const before = { ...localStorage }
  client.fail('GET', 'tapi/get_email_by_entity')
  await client.click('Entity: North Plant')
  await client.click('South Plant')
  await client.click('Continue')
  await client.see('Nothing has changed')
  expect({ ...localStorage }).toEqual(before)
})

test('offers to switch back after a switch in another window, and keeps what was typed', async () => {
  const client = await openClient('/region/add')
  await client.fill('Region', 'Coast')
  session.store({ ENTITY_ID: '2', entity_name: 'South Plant' })
  // Writing to the storage fires no event in the same window, so the test sends it.
  window.dispatchEvent(new StorageEvent('storage', { key: 'ENTITY_ID' }))
  await client.see('This page is out of date')
  await client.click('Back to North Plant')
  await client.missAfterwards('This page is out of date')
  expect(session.text('entity_name')).toBe('North Plant')
  expect(await client.valueOf('Region')).toBe('Coast')
})

test('reloads a page restored by "Back" if its user is no longer signed in', async () => {
  await openClient('/region')
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  const restore = () => window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }))
  restore()
  expect(reload).not.toHaveBeenCalled()
  // The first restore finds the same user and only compares. Another user and an empty session
  // then cause one reload each, which makes two.
  session.store({ USER_EMAIL: 'meera@acme.co' })
  restore()
  session.empty()
  restore()
  expect(reload).toHaveBeenCalledTimes(2)
  reload.mockRestore()
})
