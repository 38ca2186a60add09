/*
 * Opens the landing page as the owner and checks that its links include a single menu item, but
 * not the page itself.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'

test('the home page links to single menu items, but not to itself', async () => {
  const client = await openClient('/admin_landing', { as: 'owner' })
  await client.see('Platform lists')
  const links = [...document.querySelectorAll('main a')].map((link) => link.getAttribute('href'))
  expect(links).toContain('/client')
  expect(links).not.toContain('/admin_landing')
})
