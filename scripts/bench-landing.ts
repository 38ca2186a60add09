/*
 * Measures what My Tasks costs: the bytes of code it adds to the frame, and the time from its
 * answer to its cards. The code is measured in a second browser context, before any work is
 * stored; the times come from the first context, with the open items topped up to each size. Each
 * timed run starts again from `/welcome`, so that the click has to ask for the tasks anew.
 */
import type { Browser, Page } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { bytesOf, watchCode } from '../e2e/loaded-code'
import { answerToShown, middle, send } from './bench-screens'

const RUNS = 15
const CARDS = ['nav a[href="/show_list"]', '/tasks_assigned/', '.work-list li'] as const
/**
 * Start dates lie two days apart around today: numbers 0, 1 and 2 give two days ago, today and in
 * two days, and 3 starts over.
 */
const DAY = 24 * 3600 * 1000

/** Open work: a third of it each late, due today and due in the next days. */
const occurrence = (number: number, users_id: string) => ({
  users_id,
  checklist_tasks_id: 1,
  frequency: 'Weekly',
  start_date: new Date(Date.now() + ((number % 3) - 1) * 2 * DAY).toISOString().slice(0, 10),
  start_time: '09:00:00',
  status: 'assigned',
})

/** What My Tasks loads beyond the frame, and the times from the answer to its cards with each number of open items. */
export async function measureLanding(
  browser: Browser,
  ports: { pages: number; backend: number },
  sizes: number[],
): Promise<{ code: number; times: number[] }> {
  const signedIn = await openAsAdministrator(await browser.newContext(), ports.pages)
  const user = await signedIn.evaluate(() => String(localStorage.USER_ID))
  const openFrame = (page: Page) =>
    page.goto(new URL('/welcome', signedIn.url()).href, { waitUntil: 'networkidle' })

  const storageState = await signedIn.context().storageState()
  // The copied storage signs this context in, while its empty cache makes the code load afresh.
  const first = await (await browser.newContext({ storageState })).newPage()
  const loaded = watchCode(first)
  await openFrame(first)
  const frame = bytesOf(await loaded())
  await first.locator('nav a[href="/show_list"]').click()
  await first.locator('.work-list').first().waitFor()
  const code = bytesOf(await loaded()) - frame
  await first.context().close()

  const times: number[] = []
  let stored = 0
  for (const size of sizes) {
    // Only the difference is stored, so sizes must rise: after 10, a size of 30 adds numbers 10 to
    // 29.
    const assigned__tasks = Array.from({ length: size - stored }, (_, index) =>
      occurrence(stored + index, user),
    )
    const store = `http://localhost:${ports.backend}/tapi/assigned_tasks_multiple_insert`
    await send(signedIn, store, { assigned__tasks })
    stored = size
    const runs: number[] = []
    for (let run = 0; run < RUNS; run++) {
      await openFrame(signedIn)
      runs.push(await signedIn.evaluate(answerToShown, CARDS))
    }
    times.push(middle(runs))
  }
  await signedIn.context().close()
  return { code, times }
}
