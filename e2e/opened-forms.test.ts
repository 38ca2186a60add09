/*
 * Sends raw mouse, key and clipboard input to forms, to catch input that lands on a form by
 * accident or has to be split between fields. The tests share one signed-in page, so each begins
 * by opening its own address and they cannot run at the same time.
 */
import type { Browser, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { openAsAdministrator } from './acme'
import { launchBrowser } from './browser'

let browser: Browser
let page: Page
beforeAll(async () => {
  browser = await launchBrowser()
  page = await openAsAdministrator(browser, inject('port'))
})
afterAll(() => browser.close())

const open = (path: string) => page.goto(`http://acme.localhost:${inject('port')}${path}`)

test('the second click of a double-click does not count as a change to the form it has opened', async () => {
  await open('/item_mstr')
  const edit = page.getByRole('link', { name: 'Edit' }).first()
  await edit.hover()
  await page.mouse.down()
  await page.mouse.up()
  await page.getByRole('heading', { name: 'Edit Item' }).waitFor()
  // The pointer has not moved since the first click, so this second press hits whatever the form
  // now shows in place of the link.
  await page.mouse.down({ clickCount: 2 })
  await page.mouse.up({ clickCount: 2 })
  await page.getByRole('textbox', { name: 'Item Code' }).waitFor()
  await page.waitForLoadState('networkidle')
  // Going back has to reach the list without being held up, which shows that the form counts as
  // unchanged.
  await page.goBack()
  await edit.waitFor()
})

test('a held Enter does not submit the form it has opened', async () => {
  await open('/lift_customer')
  await page.getByRole('link', { name: 'Add customer' }).focus()
  const field = page.locator('main input:focus')
  // Pressing a key again without releasing it sends a repeated keydown, as a held key does. The
  // loop ends once a field of the form has the focus, and the next press then reaches the form
  // itself.
  while (!(await field.count())) await page.keyboard.down('Enter')
  await page.keyboard.down('Enter')
  await page.keyboard.up('Enter')
  await page.keyboard.type('Plaza')
  await expect.poll(() => field.inputValue()).toBe('Plaza')
  expect(await page.getByText('is required').count()).toBe(0)
})

test('a position copied from a map fills in both fields', async () => {
  await open('/lift_add')
  const fields = ['Latitude', 'Longitude'].map((name) => page.getByRole('textbox', { name }))
  await fields[0]!.fill('28.5494, 77.2001')
  await page.keyboard.press('Control+a')
  await page.keyboard.press('Control+x')
  // Longitude holds 77.3 before the paste, so the expected 77.2001 shows that pasting replaces the
  // old value instead of adding to it.
  await fields[1]!.fill('77.3')
  await page.keyboard.press('Control+v')
  expect(await Promise.all(fields.map((field) => field.inputValue()))).toEqual(['28.5494', '77.2001'])
})
