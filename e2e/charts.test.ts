import { readFile } from 'node:fs/promises'
import type { Browser } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { openAsAdministrator } from './acme'
import { launchBrowser } from './browser'

let browser: Browser
beforeAll(async () => (browser = await launchBrowser()))
afterAll(() => browser.close())

test('a chart is saved as a large picture, even on a phone', async () => {
  const phone = await browser.newContext({ viewport: { width: 390, height: 780 } })
  const page = await openAsAdministrator(phone, inject('port'))
  await page.goto(`http://acme.localhost:${inject('port')}/show_list`)
  await page.getByRole('radio', { name: 'Dashboard' }).click()
  const [file] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Save as picture' }).first().click(),
  ])
  expect(file.suggestedFilename()).toMatch(/^Department wise .*\.png$/)
  const picture = await readFile(await file.path())
  expect(picture.subarray(1, 4).toString()).toBe('PNG')
  expect(picture.readUInt32BE(16), 'its width').toBeGreaterThan(2000)
})
