/*
 * Checks the frame around the screens: errors while rendering, title and focus, changed addresses,
 * the choice of an entity, missing rights and the account menu. Each test opens a client with a
 * suitable user and moves through pages as that user would.
 */
import { expect, test, vi } from 'vitest'
import type { ComponentOptions } from 'vue'
import { openClient } from '../../../test/client'
import WelcomePage from '../home/WelcomePage.vue'

test('a screen that cannot be rendered says so, and the others still work', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  // Replacing `setup` makes only this screen fail. The mock stays until `mockRestore`, so the
  // second visit fails too, and "Try again" can then succeed without leaving the page.
  const drawing = vi.spyOn(WelcomePage as ComponentOptions, 'setup').mockImplementation(() => {
    throw new Error('Nothing to draw')
  })
  const client = await openClient('/welcome')
  await client.see('This page could not be shown')
  await client.goTo('/region')
  await client.see('Add region')

  await client.goTo('/welcome')
  await client.see('This page could not be shown')
  drawing.mockRestore()
  await client.click('Try again')
  await client.see('WELCOME Asha Rao')
  log.mockRestore()
})

test("a new screen sets the tab's title and moves the focus to its heading or first field", async () => {
  const client = await openClient('/region')
  const region = client.backend.insert('region', { name: 'East' })
  await client.goTo('/branch')
  await client.see('Add branch')
  expect(document.title).toBe('Branches · Mirovane')
  // The focus moves only after the new screen has been drawn, so the test polls for it.
  await expect.poll(() => document.activeElement?.textContent).toBe('Branches')

  await client.goTo(`/region/edit/${region.id}`)
  await expect.poll(() => (document.activeElement as HTMLInputElement).value).toBe('East')
  expect(document.title).toBe('Edit Region · Mirovane')
})

test('a different id in the address loads a different record', async () => {
  const client = await openClient('/region')
  // Both addresses belong to the same route and differ only in the id, so the form must not keep
  // showing the first record.
  const [east, west] = ['East', 'West'].map((name) => client.backend.insert('region', { name }))
  await client.goTo(`/region/edit/${east!.id}`)
  await expect.poll(() => client.valueOf('Region')).toBe('East')
  await client.goTo(`/region/edit/${west!.id}`)
  await expect.poll(() => client.valueOf('Region')).toBe('West')
})

test('no screen opens before the user has chosen an entity', async () => {
  const client = await openClient('/login', { as: null })
  await client.fill('E-mail', 'asha@acme.co')
  await client.fill('Password', 'asha-works')
  await client.click('Sign in')
  await client.see('Where do you want to work?')
  await client.goTo('/region')
  expect(client.reads('Add region')).toBe(false)
  // Besides showing nothing, the page must not have requested records while no entity was set.
  expect(client.sent('GET', 'tapi/region')).toEqual([])

  // The choice does not count as an unsaved change, so nothing is asked.
  await client.click('South Plant')
  await client.click('Sign out')
  await client.at('/login')
})

test('users without the right for a page land on their tasks and are told why', async () => {
  const client = await openClient('/region', { as: 'technician' })
  await client.at('/show_list')
  await client.see('You do not have permission to open that page.')
})

test('clicking the menu item of the open page reloads it', async () => {
  const client = await openClient('/branch')
  client.fail('GET', 'tapi/region')
  await client.goTo('/region')
  await client.see('could not be loaded')
  // The address stays "/region", so the rows can replace the error only if the click loads the
  // page again.
  await client.click('Regions')
  await client.see('Gujarat')
})

// `as const` keeps the roles as literal types instead of widening them to `string`. Only the first
// user is led to a profile, while the other two get the welcome page.
test.each([
  ['admin', 'Asha Rao asha@acme.co', '/profile'],
  ['hotelier', 'Nisha Thomas nisha@orchid.co', '/welcome'],
  ['owner', 'Platform Owner owner@mirovane.co', '/welcome'],
] as const)('the account menu leads employees to their profile: %s', async (as, name, page) => {
  const client = await openClient(as === 'owner' ? '/admin_landing' : '/region', { as })
  await client.click('Account of')
  await client.click(name)
  await client.at(page)
})
