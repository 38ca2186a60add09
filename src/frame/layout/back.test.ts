/*
 * Checks what the browser's back button does on a list page: with a dialog open it only closes
 * that dialog, and after a dialog was cancelled it goes straight to the previous page.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'

const QUESTION = 'Do you want to inactivate'

test("the browser's back button closes an open dialog, and leaves the page if there is none", async () => {
  const client = await openClient('/region')
  await client.click('Inactivate')
  await client.see(QUESTION)
  history.back()
  await client.missAfterwards(QUESTION)

  await client.goTo('/branch')
  await client.click('Inactivate')
  await client.see(QUESTION)
  await client.click('Cancel')
  await client.missAfterwards(QUESTION)
  expect(client.path).toBe('/branch')
  history.back()
  await client.at('/region')
})
