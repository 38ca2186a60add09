/*
 * Follows sales departments from being marked, through a partly failed save, to being removed
 * again.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'

test('marks sales departments, and retries only those that failed', async () => {
  const client = await openClient('/sales_setting/')
  const addressOf = (name: string) =>
    `tapi/department/${client.backend.row('department', { name }).id}/addsalesman`
  await client.choose('Select Department', 'Accounts', 'Service')

  client.fail('PUT', addressOf('Service'))
  await client.click('Add')
  await client.see('Not saved: Service')
  await client.click('Add')
  await client.at('/sales_setting_landing')
  // "Add" was clicked twice, but "Accounts" was sent once: the second click repeats only the
  // department that failed.
  expect(client.sent('PUT', addressOf('Accounts'))).toHaveLength(1)

  await (await client.beside('Accounts')).click('Remove')
  await (await client.beside('Do you want to remove')).click('Remove')
  await client.see('Updated successfully')
  await client.missAfterwards('Accounts')
  // Removing one department leaves the other marked.
  expect(client.reads('Service')).toBe(true)
})
