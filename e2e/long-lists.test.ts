import type { Browser, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { openAsAdministrator } from './acme'
import { answeringBackend, type Alteration } from './answering-backend'
import { watchWork } from './at-rest'
import { launchBrowser } from './browser'

const LONGEST_WAIT = 60_000

/** Repeats the rows of every list, so that none fits on the screen. */
const manyRows: Alteration = (answer) => {
  if (!answer.headers['Content-Type']?.includes('json')) return answer
  const repeat = (key: string, value: unknown) =>
    key === 'data' && Array.isArray(value) && value.length > 0 && value.length < 40
      ? Array.from({ length: 40 }, (_, place) => ({ ...value[place % value.length], id: place + 1 }))
      : value
  return { ...answer, body: JSON.stringify(JSON.parse(String(answer.body), repeat)) }
}

let browser: Browser
beforeAll(async () => (browser = await launchBrowser()))
afterAll(() => browser.close())

test('a long list scrolls by itself, and its page does not scroll with it', async () => {
  // What the bars of a browser leave of a screen of 1366 × 768.
  const context = await browser.newContext({ viewport: { width: 1366, height: 640 } })
  const answerTo = answeringBackend(`http://localhost:${inject('backendPort')}`)
  await answerTo(context, (answer) => answer)
  const page = await openAsAdministrator(context, inject('port'))
  const isAtRest = watchWork(page)
  await answerTo(page, manyRows)

  for (const address of ['/fms_tickets', '/lift', '/Contract', '/item_mstr', '/lift_customer']) {
    await page.goto(`http://acme.localhost:${inject('port')}${address}`)
    await isAtRest(LONGEST_WAIT)
    // A busy browser may still have to draw the rows.
    await expect.poll(() => scrolls(page), { message: address }).toEqual({ page: false, list: true })
  }
})

test('↑ on the first entry of a short list chooses the last one', async () => {
  const page = await openAsAdministrator(browser, inject('port'))
  await page.goto(`http://acme.localhost:${inject('port')}/kpi_updation_landing`)
  await page.getByRole('button', { name: 'Update by KPI' }).click()
  await page.getByRole('radio').first().press('ArrowUp')
  await expect.poll(() => page.getByRole('radio', { name: 'KPI-9', checked: true }).count()).toBe(1)
})

/** Returns whether the page and the list on it are higher than the space they have. */
const scrolls = (page: Page) =>
  page.evaluate(() => {
    const isHigher = (element: Element | null) =>
      element !== null && element.scrollHeight > element.clientHeight
    return {
      page: isHigher(document.documentElement),
      list: isHigher(document.querySelector('.record-table .scroller')),
    }
  })
