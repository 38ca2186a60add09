/*
 * Presses keys in screens where users fill in many lines, and checks where the focus goes and what
 * the fields then hold. The tests share one signed-in browser context. `open` puts a new tab into
 * `page`, and the helpers read `page` at the moment they run, so a test must call `open` before it
 * uses them.
 */
import type { Browser, Locator, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { openAsAdministrator } from './acme'
import { launchBrowser } from './browser'

let browser: Browser
let page: Page
beforeAll(async () => {
  browser = await launchBrowser()
  page = await openAsAdministrator(await browser.newContext(), inject('port'))
})
afterAll(() => browser.close())

/** Opens a screen in a new tab. In the same one, `goto` can fail right after another screen was opened. */
async function open(path: string) {
  page = await page.context().newPage()
  await page.goto(`http://acme.localhost:${inject('port')}${path}`)
}

/**
 * Returns the `aria-label` of the focused element or, without one, its text. An element that has
 * neither gives '', which some steps below expect.
 */
const focused = () =>
  page.evaluate(() => {
    const { ariaLabel, textContent } = document.activeElement!
    return ariaLabel ?? textContent.trim()
  })

const valuesOf = (fields: Locator) =>
  fields.evaluateAll((all) => all.map((field) => (field as HTMLInputElement).value))

/** Presses keys one after another, and checks where each of them leads. */
async function follow(steps: [key: string, name: string][]) {
  // Waits for the focus after each key, since the next key could otherwise go to the wrong
  // element.
  for (const [key, name] of steps) {
    await page.keyboard.press(key)
    await expect.poll(focused, { message: `after ${key}` }).toBe(name)
  }
}

test('Tab leads from task to task in a checklist, and F2 to the buttons of a task', async () => {
  await open('/MainChecklist')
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
  const names = () => valuesOf(page.getByRole('textbox', { name: /^Task \d/ }))
  const before = await names()
  // Index 6 is Task 7, because the names count from 1.
  await follow([['F2', `Arrange Order of ${before[6]}`]])
  // Space picks the task up, the arrow moves it, and this Escape only puts it back. The Escape in
  // the next step leads to the name.
  for (const key of ['Space', 'ArrowUp', 'Escape']) await page.keyboard.press(key)
  await follow([['Escape', 'Task 7']])
  expect(await names()).toEqual(before)

  await page.getByRole('button', { name: 'Inactivate Oil the doors' }).click()
  await page.getByText('Task Deleted Successfully').waitFor()
  await follow([['Tab', 'Task 8']])
})

test('Enter adds lines to a form as quickly as users type, and Tab leads from the last one to "Add line"', async () => {
  await open('/form_maintenance')
  await page.getByRole('button', { name: 'Fill in Visits of the insurer' }).click()
  await expect.poll(focused).toBe('Building')
  // Each line break is typed as Enter. Nothing waits between the keys, so a line that opens too
  // slowly would lose letters.
  await page.keyboard.type('North\nSouth\nCellar')
  const buildings = page.getByRole('textbox', { name: 'Building' })
  expect(await valuesOf(buildings)).toEqual(['North', 'South', 'Cellar'])
  await follow([
    ['Tab', 'Passengers'],
    ['Tab', 'Inspected on'],
    ['Tab', 'State'],
    ['Tab', ''],
    ['Tab', 'Add line'],
  ])
  // A date that is half typed is not lost with an empty line.
  const dates = page.getByRole('textbox', { name: 'Inspected on' })
  await dates.last().click()
  // Completes the date in the third line, then Enter leads to a fourth, which gets only half a
  // date. Saving keeps it as `31/1` and focuses it.
  await page.keyboard.type('31/12/26\n31/1')
  await page.getByRole('button', { name: 'Save' }).click()
  await expect.poll(focused).toBe('Inspected on')
  expect(await valuesOf(dates)).toEqual(['', '', '31-12-2026', '31/1'])

  // As in other lists, the first Enter after a word does nothing. The next one leads to the cell below.
  const states = page.getByRole('combobox', { name: 'State' })
  await states.first().focus()
  // "wor" finds Worn in the first line, the two Enters lead down, and "bro" finds Broken in the
  // second.
  await page.keyboard.type('wor\n\nbro')
  expect(await valuesOf(states)).toEqual(['Worn', 'Broken', '', ''])
})

test('Tab leaves a table whose next page would replace what was typed', async () => {
  await open('/profile')
  await page.getByRole('button', { name: 'View Incentive' }).click()
  await page
    .getByRole('textbox', { name: /^Adjustment of/ })
    .last()
    .click()
  await page.keyboard.type('5')
  await follow([['Tab', 'Items per Page']])
})

test('Tab stops at "Yes" and "No" in each line, but at "Add" only in the last one', async () => {
  await open('/TicketDefinition/add')
  await page.getByRole('button', { name: 'Add', exact: true }).click()
  const dates = page.getByRole('textbox', { name: 'AMC Start Date Plus Dates' })
  for (const [line, next] of ['', 'Add'].entries()) {
    await dates.nth(line).click()
    await follow([
      ['Tab', 'Yes'],
      ['Tab', 'No'],
      ['Tab', next],
    ])
  }
})

test('on phones, each new card shows "Add period" in the same place, so that users can press it again', async () => {
  await open('/Quotation/Edit/7')
  await page.setViewportSize({ width: 390, height: 780 })
  await page.getByRole('button', { name: 'Edit AMC Details' }).click()
  const buttons = page.getByRole('button', { name: 'Add period' })
  await buttons.first().waitFor()
  const periods = await buttons.count()
  await buttons.last().click()
  await expect.poll(focused).toBe('L-419, Renewal Type')
  // Measured once, after the first click has added a card. The loop presses this same point, so
  // the count reaches `periods` + 2 and + 3 only if the newest card's button stays there.
  const { x, y, width, height } = (await buttons.last().boundingBox())!
  for (const added of [2, 3]) {
    await page.mouse.click(x + width / 2, y + height / 2)
    await expect.poll(() => buttons.count()).toBe(periods + added)
  }
})

test('"Complete" focuses the comment of a task, and holding Enter adds no lines to it', async () => {
  await open('/show_list')
  await page
    .getByRole('button', { name: /^Complete / })
    .first()
    .focus()
  // Four presses without a release count as one press and three repeats. The first opens the
  // comment, and the repeats must leave it empty, so that it holds just "Paid".
  for (let time = 0; time < 4; time++) await page.keyboard.down('Enter')
  await page.keyboard.up('Enter')
  await page.keyboard.type('Paid')
  expect(await page.getByRole('textbox', { name: 'Comments' }).inputValue()).toBe('Paid')
})
