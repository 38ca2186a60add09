/*
 * Opens pages of a locally running app and signs in through its visible form. Both open functions
 * load a subdomain of localhost, hand the page to signIn, and return it once an element of the
 * signed-in view has appeared.
 */
import type { Browser, BrowserContext, Page } from 'playwright-core'
import { sampleUsers } from '../backend/seed'

const PLANT = 'North Plant'

/** Opens a page signed in as the administrator of the sample tenant, with one of its plants chosen. */
export async function openAsAdministrator(browser: Browser | BrowserContext, port: number): Promise<Page> {
  const page = await browser.newPage()
  await page.goto(`http://acme.localhost:${port}/`)
  await signIn(page)
  await page.getByRole('radio', { name: PLANT }).check()
  await page.getByRole('button', { name: 'Continue' }).click()
  await page.getByRole('button', { name: 'Entity' }).getByText(PLANT).waitFor()
  return page
}

/** Opens a page signed in as the platform owner. */
export async function openAsOwner(browser: Browser | BrowserContext, port: number): Promise<Page> {
  const page = await browser.newPage()
  await page.goto(`http://admin.localhost:${port}/`)
  await signIn(page, owner)
  await page.getByRole('navigation', { name: 'Menu' }).waitFor()
  return page
}

/**
 * Can stand below openAsOwner because it is read only when that function runs, after the module
 * has loaded.
 */
const owner = sampleUsers.find(({ role }) => role === 'Platform owner')!
const administrator = sampleUsers.find(({ tenant, role }) => tenant === 'acme' && role === 'Administrator')!

/**
 * Returns right after the click, without waiting for the sign-in to succeed, so callers must wait
 * for something that appears afterwards.
 */
export async function signIn(
  page: Page,
  user: { email: string; password: string } = administrator,
): Promise<void> {
  await page.getByLabel('E-mail').fill(user.email)
  await page.getByLabel('Password', { exact: true }).fill(user.password)
  await page.getByRole('button', { name: 'Sign in' }).click()
}
