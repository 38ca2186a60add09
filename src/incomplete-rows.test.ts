/*
 * Adds a row that lacks most of its fields to a page's table and checks that the page still opens.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../backend/backend'
import { openClient } from '../test/client'

test.each<[string, string, object, string, 'owner'?]>([
  ['/role_assignments', 'role_assignments', { role_name: 'Helps out' }, 'Technician'],
  ['/price_mstr', 'price_mstr', { purchase_price: 7531 }, '7,531.00'],
  ['/warehouse_mstr', 'ware_house', { name: 'Somewhere', active: true }, 'Somewhere'],
  ['/checklist_Template_page', 'process', { active: true }, 'Weekly care of a lift'],
  ['/common_rights', 'screen_rights', { active: true }, 'All screens', 'owner'],
])('%s opens even if a row is incomplete', async (page, table, row, text, as) => {
  const backend = createBackend()
  backend.insert(table, { ...row }, as && 'admin')
  const client = await openClient(page, { backend, as })
  // This has to come first: a page that is still loading shows no error either. In some cases the
  // text comes from the incomplete row itself, such as 7531 shown as "7,531.00".
  await client.see(text)
  expect(client.reads('This page could not be shown')).toBe(false)
})
