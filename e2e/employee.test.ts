/*
 * Follows a new employee through the application: an administrator adds her with a picture and
 * makes her a user, then she signs in with the password mailed to her. The one test is a chain in
 * which later steps need what earlier ones saved, and `email` ties it together: it finds her row
 * and her mail, and signs her in.
 */
import type { Browser, Locator, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { openAsAdministrator, signIn } from './acme'
import { launchBrowser } from './browser'

let browser: Browser
beforeAll(async () => (browser = await launchBrowser()))
afterAll(() => browser.close())

const email = 'uma@acme.co'

test('a new employee becomes a user, and signs in with the password from the email', async () => {
  const page = await openAsAdministrator(browser, inject('port'))
  await page.goto(`http://acme.localhost:${inject('port')}/employee`)

  await page.getByRole('link', { name: 'ADD' }).click()
  await page.getByRole('textbox', { name: 'Employee Name' }).fill('Uma')
  await page.getByRole('textbox', { name: 'Last Name' }).fill('Menon')
  await page.getByRole('textbox', { name: 'Email' }).fill(email)
  // A screenshot serves as the picture, so no image file is needed.
  const buffer = await page.screenshot()
  await page.getByLabel('Profile Picture').setInputFiles({ name: 'uma.png', mimeType: 'image/png', buffer })
  // The chosen `uma.png` shows up as `uma.jpg`, 256 pixels wide. The test goes on only after that.
  await expect.poll(() => widthOf(page.getByAltText('uma.jpg'))).toBe(256)
  await choose(page, 'Department *', 'Service')
  await choose(page, 'Designation *', 'Technician')
  await choose(page, 'Reporting To *', 'Vikram Nair')
  await page.getByRole('button', { name: 'Save' }).click()

  const search = page.getByRole('textbox', { name: 'Search' })
  await search.fill('uma menon')
  await search.press('Enter')
  await page.getByRole('row').filter({ hasText: email }).getByRole('button', { name: 'Add user' }).click()
  await choose(page, 'Roles', 'Technician')
  await choose(page, 'Product', 'Lift care')
  await page.getByRole('textbox', { name: 'Effective From' }).click()
  // Matches the first of a month, such as "May 1, 2026". The space before the 1 keeps out the
  // 11th, 21st and 31st.
  await page.getByRole('button', { name: / 1, \d{4}$/ }).click()
  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByText(/Uma Menon .* added as a user!/).waitFor()

  // A page from `browser.newPage` has its own storage, so the administrator's session does not
  // reach it.
  const uma = await browser.newPage()
  await uma.goto(`http://acme.localhost:${inject('port')}/`)
  await signIn(uma, { email, password: await firstPassword(page) })
  await uma.getByRole('button', { name: /^Account of .*Uma Menon/ }).waitFor()
  const menu = uma.getByRole('navigation', { name: 'Menu' })
  // `count` does not wait, so the account button above must have appeared first.
  expect(await menu.getByText('Organisation').count()).toBe(0)
})

/**
 * Typing the option narrows the list before the click, and Escape closes a list that is still
 * open.
 */
async function choose(page: Page, label: string, option: string) {
  await page.getByRole('combobox', { name: label }).fill(option)
  await page.getByRole('option', { name: option }).click()
  await page.keyboard.press('Escape')
}

const widthOf = (picture: Locator) => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)

/** Returns the new user's password from the outbox, which administrators can read. */
async function firstPassword(page: Page) {
  const token = await page.evaluate(() => localStorage.TOKEN as string)
  const answer = await fetch(`http://localhost:${inject('backendPort')}/tapi/mails`, {
    headers: { Authorization: `Bearer ${token}` },
  })
  const { data } = (await answer.json()) as { data: { to: string[]; parameters: { password: string } }[] }
  return data.find(({ to }) => to.includes(email))!.parameters.password
}
