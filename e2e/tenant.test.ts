/*
 * Follows a new tenant from the owner's form to the first sign-in of its user. The owner's page
 * creates the tenant with three companies and one product, and its token is then used to read the
 * password from the back end. A second page signs in with that password at the tenant's own
 * subdomain, and has to offer the three companies and show the chosen product alone. The two pages
 * have separate storage, so the owner's session does not carry over.
 */
import type { Browser, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { openAsOwner, signIn } from './acme'
import { launchBrowser } from './browser'

let browser: Browser
beforeAll(async () => (browser = await launchBrowser()))
afterAll(() => browser.close())

const USER = 'ines@harbour.co'

test('a tenant with three companies in two countries is set up, and its first user signs in', async () => {
  const page = await openAsOwner(browser, inject('port'))
  await page.getByRole('navigation', { name: 'Menu' }).getByRole('link', { name: 'Clients' }).click()
  await page.getByRole('button', { name: 'Add client' }).click()
  await page.getByLabel('Group of Companies').check()
  await page.getByLabel('Group Name').fill('Harbour Group')
  await page.getByLabel('Person Name').fill('Ines Costa')
  // Exact, so that longer labels that contain "Email" do not match as well.
  await page.getByLabel('Email', { exact: true }).fill(USER)
  await page.getByLabel('Sub-Domain').fill('harbour')
  await choose(page, 'Products', 'Help desk')
  await page.getByLabel('No of Companies').fill('3')
  const companies = { 'Harbour Pune': 'India', 'Harbour Kochi': 'India', 'Harbour Colombo': 'Sri Lanka' }
  // The outer `entries()` adds a position to each pair of name and country. It starts at 0, so
  // "Harbour Pune" is entered in the tab "Company 1".
  for (const [place, [name, country]] of Object.entries(companies).entries()) {
    await page.getByRole('tab', { name: `Company ${place + 1}` }).click()
    await page.getByRole('textbox', { name: 'Company Name' }).fill(name)
    await choose(page, 'Country', country)
    await page.getByRole('button', { name: 'Choose a date: Financial Year Start' }).click()
    // The space before the 1 picks the first day of a month: "April 1, 2025" matches, but "April
    // 11, 2025" and "April 21, 2025" do not.
    await page.getByRole('button', { name: / 1, \d+$/ }).click()
  }
  await page.getByRole('button', { name: 'Save' }).click()
  // The password is read only after this message, when the tenant has been saved.
  await page.getByText('Client added successfully!').waitFor()

  const user = await browser.newPage()
  await user.goto(`http://harbour.localhost:${inject('port')}/`)
  await signIn(user, { email: USER, password: await firstPassword(page) })
  const offered = user.getByRole('radio')
  // `count()` does not wait, so the first company has to be on the page before they are counted.
  await offered.first().waitFor()
  expect(await offered.count()).toBe(3)
  await user.getByRole('radio', { name: 'Harbour Colombo' }).check()
  await user.getByRole('button', { name: 'Continue' }).click()
  await user.getByRole('navigation', { name: 'Menu' }).getByText('Help desk').waitFor()
  // Checked after "Help desk" has appeared, because an empty menu would pass as well.
  expect(await user.getByText('Lift care').count()).toBe(0)
})

/**
 * Typing narrows the options, and the exact name then avoids a longer one that contains it. Tab
 * leaves the field before the next step.
 */
async function choose(page: Page, label: string, option: string) {
  await page.getByRole('combobox', { name: label }).fill(option)
  await page.getByRole('option', { name: option, exact: true }).click()
  await page.keyboard.press('Tab')
}

/** Returns the new user's password from the outbox of the platform owner. */
async function firstPassword(page: Page): Promise<string> {
  // The page must still be signed in as the owner, since the token comes from its storage. The
  // request itself is sent by the test and goes straight to the back end.
  const token = await page.evaluate(() => localStorage.getItem('TOKEN'))
  const answer = await fetch(`http://localhost:${inject('backendPort')}/api/mails`, {
    headers: { authorization: `Bearer ${token}` },
  })
  const { data } = (await answer.json()) as { data: { to: string[]; parameters: { password: string } }[] }
  // Takes the last matching mail, so the later one counts if the user got several. If there is
  // none, the test fails here.
  return data.findLast(({ to }) => to.includes(USER))!.parameters.password
}
