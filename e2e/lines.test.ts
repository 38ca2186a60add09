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

const focused = () => page.evaluate(() => document.activeElement!.getAttribute('aria-label'))

/** Presses keys one after another, and checks where each of them leads. */
async function follow(steps: [key: string, name: string][]) {
  for (const [key, name] of steps) {
    await page.keyboard.press(key)
    await expect.poll(focused, { message: `after ${key}` }).toBe(name)
  }
}

test('Tab leads from task to task in a checklist, and F2 to the buttons of a task', async () => {
  await page.goto(`http://acme.localhost:${inject('port')}/MainChecklist`)
  await page.getByRole('button', { name: 'Edit Month end' }).click()
  await page.getByRole('textbox', { name: 'Task 8' }).click()
  await page.keyboard.type('Oil the doors')
  await follow([['Tab', 'Task 9']])
  await page.getByRole('button', { name: 'Arrange Order of Oil the doors' }).waitFor()
  await follow([
    ['Shift+Tab', 'Task 8'],
    ['F2', 'Arrange Order of Oil the doors'],
    ['F2', 'Show SubTasks Oil the doors'],
    ['Escape', 'Task 8'],
    ['Shift+Tab', 'Task 7'],
  ])

  // While a task is held, Escape puts it back instead of leading to its name.
  const names = () =>
    page
      .getByRole('textbox', { name: /^Task \d/ })
      .evaluateAll((all) => all.map((one) => (one as HTMLInputElement).value))
  const before = await names()
  await follow([['F2', `Arrange Order of ${before[6]}`]])
  for (const key of ['Space', 'ArrowUp', 'Escape']) await page.keyboard.press(key)
  await follow([['Escape', 'Task 7']])
  expect(await names()).toEqual(before)
})
