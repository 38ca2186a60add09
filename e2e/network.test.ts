/*
 * Signs in and then disturbs the network to see what the client does with pages it cannot load at
 * once. A route that holds requests back plays the slow server, and the offline switch of the
 * browser context plays the lost connection. The tests share one browser, which starts before them
 * and closes after them.
 */
import type { Browser } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { openAsAdministrator } from './acme'
import { launchBrowser } from './browser'

let browser: Browser
beforeAll(async () => (browser = await launchBrowser()))
afterAll(() => browser.close())

test('a page that is out of date can be loaded again, even if the server is slow', async () => {
  const context = await browser.newContext()
  const page = await openAsAdministrator(context, inject('port'))
  // Both tabs belong to one context and so share its storage, which lets a choice made in this tab
  // make the first one out of date.
  const other = await context.newPage()
  await other.goto(page.url())
  await page.route('**/*', async (route) => {
    // Holds back only navigations, by 300 ms, and only in the first tab, because the route is set
    // on that page.
    if (route.request().isNavigationRequest()) await new Promise((resolve) => setTimeout(resolve, 300))
    await route.continue()
  })
  await other.getByRole('button', { name: 'Entity' }).click()
  await other.getByRole('radio', { name: 'South Plant' }).check()
  await other.getByRole('button', { name: 'Continue' }).click()

  await page.getByRole('button', { name: 'Load again' }).click()
  await page.getByRole('button', { name: 'Entity' }).getByText('South Plant').waitFor()
})

test('the open page stays until the next one can be loaded', async () => {
  const page = await openAsAdministrator(browser, inject('port'))
  const address = page.url()
  await page.context().setOffline(true)
  const retry = page.getByRole('button', { name: 'Try again' }).last()
  await page.getByRole('link', { name: 'Approvals' }).click()
  await retry.click()
  await retry.waitFor()
  expect(page.url()).toBe(address)

  await page.context().setOffline(false)
  await retry.click()
  await page.waitForURL('**/approval_inbox')
})
