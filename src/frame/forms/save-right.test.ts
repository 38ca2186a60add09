/*
 * Opens pages as a user without the rights to add, edit or delete, and checks that they either
 * warn at once or leave out the button. Each case pairs a page with the screen code whose rights
 * govern it.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { session, type ScreenRight } from '../session/session'

/** Opens a page as a user who may only view its screen. */
async function openToLook(page: string, screen: string) {
  // Starts on another page so that the rights are in the session and can be changed before the
  // tested page opens. Other screens keep their rights.
  const client = await openClient('/welcome', { backend: createBackend() })
  const rights = session
    .list<ScreenRight>('SCREEN_RIGHT_DATASET')
    .map((right) =>
      right.screen_code === screen
        ? { ...right, add_screen: false, edit_screen: false, delete_screen: false }
        : right,
    )
  session.store({ SCREEN_RIGHT_DATASET: JSON.stringify(rights) })
  await client.goTo(page)
  return client
}

test.each([
  ['/deposits/add?cont_id=1', 'SCN_FMS_CONTRACT'],
  ['/Contract/FromQuotation/1', 'SCN_FMS_CONTRACT'],
  ['/lift_add', 'SCN_FMS_LIFT'],
  ['/lift_transfer/1', 'SCN_FMS_LIFT'],
])('%s warns immediately that the user cannot save', async (page, screen) => {
  const client = await openToLook(page, screen)
  await client.see('you do not have permission to save changes.')
})

test.each([
  ['/employee_mstr/field_rights', 'SCN_EMPLOYEE_FIELD_RIGHTS', 'Emergency Contact No', 'Update'],
  ['/appraisal_add', 'SCN_APPRAISAL_SET_APPRAISAL_CYCLE', 'Every year runs from', 'Save'],
  ['/walkin/feedback', 'SCN_WLKN_FEEDBACK_RPRT', 'Walk-in feedback', 'Add questions'],
  ['/walkin/landing', 'SCN_WALKINS', 'Walk-ins', 'Add walk-in'],
  ['/visits/landing', 'SCN_VISITS', 'Visits', 'Add visit'],
])('%s hides the button that the user has no right to use', async (page, screen, text, button) => {
  const client = await openToLook(page, screen)
  // Waits for the page's own text first; on a page still loading, the button would be absent
  // anyway and the check would prove nothing.
  await client.see(text)
  expect(client.offers(button)).toBe(false)
})
