/*
 * Tests the pages for modules, screens and common rights as the platform owner, from the form to
 * the request and back to the reloaded page.
 */
import { expect, it } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { withTextSwitches } from '../../../test/other-forms'

const as = 'owner' as const

it('adds a screen to a module, and rejects a code that already exists', async () => {
  const client = await openClient('/modules', { as })
  await client.click('Screens')
  await client.click('Add screen')
  // The code is typed in lower case to show that this does not get it past the check for
  // duplicates.
  await client.fill('Screen Code', 'scn_region')
  await client.fill('Screen Name', 'Regions')
  await client.choose('Module', 'Organisation')
  await client.click('Add')
  await client.see('Screen Code already exists!')
  await client.click('OK')
  await client.fill('Screen Code', 'SCN_DEPOT')
  await client.click('Add')
  await client.at('/modules?table=screens')
  await client.fill('Search', 'SCN_DEPOT')
  await client.see('Organisation')
  await (await client.beside('SCN_DEPOT')).click('Inactivate')
  await client.see('InActivate Regions ?')
})

it('sets the rights of a user type, and saves only what has changed', async () => {
  const client = await openClient('/common_rights', { as })
  await client.choose('User Type', 'AUTHOR')
  await client.see('3 of 13 screens')
  await client.click('View: Client')
  await client.click('Inactivate: Library')
  // One of the two changed screens fails, so the message must name Client but not Library. The
  // next save sends Client again.
  client.fail('POST', 'api/common_rights')
  await client.click('Save')
  await client.see('Not saved: Client')
  await client.click('Save')
  await client.see('Rights saved')
  // The failed request was a POST as well, so the last one is taken.
  expect(client.sent('POST', 'api/common_rights').at(-1)!.body).toMatchObject({
    common_rights: { landing: true, add_screen: false, edit_screen: false, delete_screen: false },
  })
  // Leaving the page and coming back loads the rights anew. The count rises from 3 to 4 because
  // Client can now be viewed.
  await client.goTo('/user_type')
  await client.goTo('/common_rights')
  await client.choose('User Type', 'AUTHOR')
  await client.see('4 of 13 screens')
})

it('does not take a switch that arrives as "0" for a right, or for an approval', async () => {
  // As text, "0" is truthy in JavaScript. Read carelessly, it would raise the count above 3 and
  // hide the pending approval.
  const client = await openClient('/common_rights', { as, backend: withTextSwitches(createBackend()) })
  await client.choose('User Type', 'AUTHOR')
  await client.see('3 of 13 screens')
  await client.goTo('/checklist_Template_page')
  await client.see('Waiting for approval')
})
