/*
 * Takes one record through its whole life in the user interface, then checks where the focus goes
 * when a page is opened again from the menu. Each step of the first test relies on the state the
 * previous one left: the new name is what later steps search for, and the region has to be
 * inactive before it can be activated. Waiting is left to the locators, which retry until their
 * element appears.
 */
import type { Browser } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { openAsAdministrator } from './acme'
import { launchBrowser } from './browser'

let browser: Browser
beforeAll(async () => (browser = await launchBrowser()))
afterAll(() => browser.close())

test('a region is added, found, renamed, inactivated and activated again', async () => {
  const page = await openAsAdministrator(browser, inject('port'))
  // Builds a locator that looks the row up anew at each use, so it still works after the list has
  // been redrawn. The text may be part of a longer one: "Sikkim" also finds "Sikkim and
  // Darjeeling".
  const row = (name: string) => page.getByRole('row').filter({ hasText: name })

  await page.goto(`http://acme.localhost:${inject('port')}/region`)
  await page.getByRole('link', { name: 'Add region' }).click()
  await page.getByRole('textbox', { name: 'Region' }).fill('Sikkim')
  // Without `exact`, "Add" would match every button whose name contains it.
  await page.getByRole('button', { name: 'Add', exact: true }).click()

  await page.getByRole('textbox', { name: 'Search' }).fill('sik')
  await row('Sikkim').getByRole('link', { name: 'Edit' }).click()
  await page.getByRole('textbox', { name: 'Region' }).fill('Sikkim and Darjeeling')
  await page.getByRole('button', { name: 'Update' }).click()

  await page.getByRole('textbox', { name: 'Search' }).fill('sik')
  await row('Sikkim and Darjeeling').getByRole('button', { name: 'Inactivate' }).click()
  // The row and the dialog both have a button of this name, so the search is limited to the
  // dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Inactivate' }).click()
  await page.getByRole('tab', { name: 'Inactive' }).click()
  await row('Sikkim and Darjeeling').getByRole('button', { name: 'Activate' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Activate' }).click()
  // A plain "Active" would also match the "Inactive" tab, since names are compared by substring
  // and without regard to case. The anchor rules that out and still allows text after the word.
  await page.getByRole('tab', { name: /^Active/ }).click()
  await row('Sikkim and Darjeeling').waitFor()
})

test('returning to a page through the menu focuses its heading', async () => {
  const page = await openAsAdministrator(browser, inject('port'))
  const menu = page.getByRole('navigation', { name: 'Menu' })
  await page.goto(`http://acme.localhost:${inject('port')}/region`)
  // Visits another page first, so that the second link really returns to the page opened above.
  for (const name of ['Branches', 'Regions']) {
    await menu.getByRole('link', { name }).click()
    await page.getByRole('heading', { name }).waitFor()
  }
  // Polls because the focus may move a moment after the heading appears.
  await expect.poll(() => page.evaluate(() => document.activeElement?.textContent)).toBe('Regions')
})
