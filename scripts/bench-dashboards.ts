import type { Browser } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { bytesOf, watchCode } from '../e2e/loaded-code'
import { salesTree, type SalesLevels } from '../src/analytics/jewellery/sales-tree'
import { treeLevels } from '../src/kit/charts/tree-levels'
import { middle } from './bench-screens'

const RUNS = 15

/** What My Tasks loads beyond the frame until its dashboard is opened, and what that brings in addition. */
export async function measureDashboard(
  browser: Browser,
  ports: { pages: number },
): Promise<{ before: number; opened: number }> {
  const signedIn = await openAsAdministrator(await browser.newContext(), ports.pages)
  const storageState = await signedIn.context().storageState()
  await signedIn.context().close()

  const page = await (await browser.newContext({ storageState })).newPage()
  const loaded = watchCode(page)
  await page.goto(new URL('/welcome', `http://acme.localhost:${ports.pages}`).href, {
    waitUntil: 'networkidle',
  })
  const frame = bytesOf(await loaded())
  await page.locator('nav a[href="/show_list"]').click()
  await page.locator('.work-list').first().waitFor()
  await page.waitForLoadState('networkidle')
  const before = bytesOf(await loaded()) - frame
  await page.getByRole('radio', { name: 'Dashboard' }).click()
  await page.locator('.chart-card svg path').first().waitFor()
  await page.waitForLoadState('networkidle')
  const opened = bytesOf(await loaded()) - frame - before
  await page.context().close()
  return { before, opened }
}

/** Times to build a tree of sales, down to the kinds of design, from each number of rows. */
export const measureSalesTree = (sizes: number[]): number[] =>
  sizes.map((size) => {
    const levels = sales(size)
    const times = Array.from({ length: RUNS }, () => {
      const start = performance.now()
      const tree = treeLevels(salesTree(levels, size))
      if (tree.below().length !== levels[0].length) throw new Error('The tree is not whole')
      return performance.now() - start
    })
    return middle(times)
  })

/** As many rows as asked for; most of them are kinds of design. */
function sales(size: number): SalesLevels {
  const rows = Array.from({ length: size }, (_, index) => ({
    category: `Category ${index % 10}`,
    clientname: `Client ${index % (size / 10)}`,
    order_type: `Kind ${index % (size / 5)}`,
    designtype: `Design ${index}`,
    ...{ count: 1, grams: index, sales: index },
  }))
  return [
    rows.slice(0, 10),
    rows.slice(0, size / 10),
    rows.slice(0, size / 5),
    rows.slice(0, size * 0.7 - 10),
  ]
}
