/*
 * Measures how fast the answers to a form are drawn. For each size it stores completed tasks
 * through the back end, opens the page of answers several times and keeps the middle time.
 */
import type { Browser } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { answerToShown, middle, send } from './bench-screens'

const OPENINGS = 9
/** Entries that somebody has made for one task of one day. */
const EACH = 50

const entry = (number: number) => ({
  form_data: ['Place', 'Counter', 'Remark'].map((field_name) => ({
    field_name,
    field_type: 'Text',
    ipval: `${field_name} ${number}`,
  })),
})

/** Times from the answer to the rows of the page that shows all answers to a form, with each number of entries. */
export async function measureAnswers(
  browser: Browser,
  ports: { pages: number; backend: number },
  sizes: number[],
): Promise<number[]> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const times: number[] = []
  for (const [index, size] of sizes.entries()) {
    // Each size gets a task id of its own, so the entries stored for earlier sizes do not show up
    // in its page.
    const task = 9000 + index
    // 1000 entries become 20 assigned tasks of 50 each. A size that is no multiple of `EACH` is
    // rounded down: 120 gives 2 tasks, so 100 entries.
    const assigned__tasks = Array.from({ length: size / EACH }, () => ({
      checklist_tasks_id: task,
      users_id: 1,
      status: 'completed',
      completion_date: '2026-03-04 10:00:00',
      completed_form_data: Array.from({ length: EACH }, (_, number) => entry(number)),
    }))
    await send(page, `http://localhost:${ports.backend}/tapi/assigned_tasks_multiple_insert`, {
      assigned__tasks,
    })
    const address = new URL('/dynamicFormAnswers', page.url())
    address.searchParams.set('itemObj', JSON.stringify({ checklist_tasks_id: task }))
    const runs: number[] = []
    for (let run = 0; run < OPENINGS; run++) {
      // Returns as soon as the navigation is committed, so that the measuring function is in the
      // page before the client has loaded.
      await page.goto(address.href, { waitUntil: 'commit' })
      runs.push(await page.evaluate(answerToShown, [null, 'task_level_assign', ANSWERS] as const))
    }
    times.push(middle(runs))
  }
  await page.context().close()
  return times
}

/**
 * Matches table rows as well as cards, whichever the page draws, but no rows of a hidden table
 * body.
 */
const ANSWERS = 'tbody:not([aria-hidden]) tr, .card-list li'
