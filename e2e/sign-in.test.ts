/*
 * Walks through a whole session, from the sign-in page through two choices of a plant to signing
 * out, and then signs in once more with some array methods removed. Each test opens a page
 * straight from the browser, which gives it a context and storage of its own. So both start signed
 * out, and what the first one leaves in storage comes from its own session.
 */
import type { Browser } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { signIn } from './acme'
import { launchBrowser } from './browser'

let browser: Browser
beforeAll(async () => (browser = await launchBrowser()))
afterAll(() => browser.close())

test('a user signs in, chooses a plant, switches to another one and signs out', async () => {
  const page = await browser.newPage()
  const errors: string[] = []
  // Listens before the first navigation, so that errors thrown while the client starts are
  // collected too. They are compared at the very end, after every step has had its chance to fail.
  page.on('pageerror', (error) => errors.push(error.message))

  await page.goto(`http://acme.localhost:${inject('port')}/`)
  const button = page.getByRole('button', { name: 'Sign in' })
  // Reads the weight that results from all style sheets together, which the browser returns as a
  // string, hence '600'.
  const weight = await button.evaluate((element) => getComputedStyle(element).fontWeight)
  expect(weight, "the client's own styles count more than those of its controls").toBe('600')
  await signIn(page)

  await page.getByRole('radio', { name: 'North Plant' }).check()
  await page.getByRole('button', { name: 'Continue' }).click()
  await page.getByRole('button', { name: 'Entity' }).getByText('North Plant').waitFor()

  await page.getByRole('button', { name: 'Entity' }).click()
  await page.getByRole('radio', { name: 'South Plant' }).check()
  await page.getByRole('button', { name: 'Continue' }).click()
  await page.getByRole('button', { name: 'Entity' }).getByText('South Plant').waitFor()

  const menu = page.getByRole('navigation', { name: 'Menu' })
  // Enter instead of a click shows that the nested groups and the link can be used from the
  // keyboard. The order counts, as each group reveals the next entry.
  await menu.getByRole('button', { name: 'Organisation' }).press('Enter')
  await menu.getByRole('button', { name: 'Structure' }).press('Enter')
  await menu.getByRole('link', { name: 'Regions' }).press('Enter')
  await page.getByRole('heading', { name: 'Regions' }).waitFor()

  await page.getByRole('button', { name: /^Account of/ }).click()
  await page.getByText('Sign out').click()
  await page.getByRole('button', { name: 'Sign in' }).waitFor()
  // The sign-in button is back by now, so signing out has finished and nothing may be left in
  // storage.
  expect(await page.evaluate(() => localStorage.length)).toBe(0)
  expect(errors).toEqual([])
})

test('a user signs in with a browser that lacks the newer methods of arrays', async () => {
  const page = await browser.newPage()
  // The script runs in each new document before the page's own scripts, so it has to be registered
  // before the page is opened. The client then never sees these methods.
  await page.addInitScript(() => {
    for (const method of ['toReversed', 'toSorted', 'toSpliced', 'with'])
      Reflect.deleteProperty(Array.prototype, method)
  })
  await page.goto(`http://acme.localhost:${inject('port')}/`)
  await signIn(page)
  await page.getByRole('radio', { name: 'North Plant' }).waitFor()
})
