/*
 * Checks the charts of the dashboard in windows as narrow as a phone's: the picture that a user
 * saves, and the names inside a tree map. Each test opens its own context in one shared browser,
 * signed in as administrator.
 */
import { readFile } from 'node:fs/promises'
import type { Browser } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { openAsAdministrator } from './acme'
import { launchBrowser } from './browser'

let browser: Browser
beforeAll(async () => (browser = await launchBrowser()))
afterAll(() => browser.close())

async function openDashboard(width: number) {
  const context = await browser.newContext({ viewport: { width, height: 780 } })
  const page = await openAsAdministrator(context, inject('port'))
  await page.goto(`http://acme.localhost:${inject('port')}/show_list`)
  await page.getByRole('radio', { name: 'Dashboard' }).click()
  return page
}

test('a chart is saved as a large picture, even on a phone', async () => {
  const page = await openDashboard(390)
  // The wait starts before the click, so a quick download is not missed.
  const [file] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Save as picture' }).first().click(),
  ])
  expect(file.suggestedFilename()).toMatch(/^Department wise .*\.png$/)
  const picture = await readFile(await file.path())
  expect(picture.subarray(1, 4).toString()).toBe('PNG')
  // A PNG file holds its width in bytes 16 to 19, highest byte first. The window is only 390 wide.
  expect(picture.readUInt32BE(16), 'its width').toBeGreaterThan(2000)
})

test('a tree map does not break words in narrow areas', async () => {
  const page = await openDashboard(320)
  const names = page.locator('.tree-map').first().locator('svg text')
  await names.first().waitFor()
  expect(await names.allTextContents()).toContain('Accounts')
})
