/*
 * Measures the list of checklists and the editor of a single one. The list grows with each size,
 * so its sizes must rise, while the editor gets a new checklist with its own tasks for each size.
 * Both store their rows through `store` and answer the middle of several runs per size.
 */
import type { Browser, Page } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { answerToShown, keyToLetter, middle, send } from './bench-screens'

const OPENINGS = 9
const KEYS = 41
/**
 * Tasks are numbered from 0, so this is the sixth line. With fewer than six tasks the wait for it
 * runs into its timeout.
 */
const LINE = 'input[aria-label="Task 5"]'

interface Ports {
  pages: number
  backend: number
}

/** Times from the answer to the rows of the list, with each number of checklists. */
export async function measureChecklists(browser: Browser, ports: Ports, sizes: number[]): Promise<number[]> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const times: number[] = []
  let stored = 0
  for (const size of sizes) {
    // The numbers go on where the last size ended: sizes 10 and 100 store Round 0 to 9, then Round
    // 10 to 99.
    const names = Array.from({ length: size - stored }, (_, index) => `Round ${stored + index}`)
    await store(page, ports, 'chcklistmasters', names.map(process))
    stored = size
    const runs: number[] = []
    for (let run = 0; run < OPENINGS; run++) {
      // Each run loads another page first and lets its requests end, so the list is opened afresh
      // through its link in the navigation.
      await page.goto(new URL('/case_instances', page.url()).href, { waitUntil: 'networkidle' })
      const landing = [
        'nav a[href="/MainChecklist"]',
        'chcklistmasters_with_user_id',
        '[aria-label^="Edit Round"]',
      ]
      runs.push(await page.evaluate(answerToShown, landing as [string, string, string]))
    }
    times.push(middle(runs))
  }
  await page.context().close()
  return times
}

/** Times from a key to its letter in the editor, with each number of tasks. */
export async function measureEditor(browser: Browser, ports: Ports, sizes: number[]): Promise<number[]> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const times: number[] = []
  for (const size of sizes) {
    // The size makes the name unique, which the search and the button below rely on. The same size
    // twice would give two buttons of one name, and Playwright refuses to click when several
    // match.
    const name = `Round of ${size} tasks`
    const { data } = (await store(page, ports, 'chcklistmasters', [process(name)])) as {
      data: { id: number }[]
    }
    const tasks = Array.from({ length: size }, (_, index) => ({
      name: `Task ${index}`,
      checklist_id: data[0]!.id,
      display_order: index + 1,
    }))
    // The tasks need the id that the back end gave the checklist, so they can only be stored after
    // it.
    await store(page, ports, 'chcklist_tasks', tasks)
    await page.goto(new URL('/MainChecklist', page.url()).href)
    await page.getByRole('textbox', { name: 'Search' }).fill(name)
    await page.getByRole('button', { name: `Edit ${name}` }).click()
    await page.locator(LINE).waitFor()
    const keys: number[] = []
    for (let key = 0; key < KEYS; key++) keys.push(await page.evaluate(keyToLetter, LINE))
    times.push(middle(keys))
  }
  await page.context().close()
  return times
}

const process = (name: string) => ({ name, templatename: 'process', entity: 1, created_by: 1 })

/**
 * The table's name serves twice: in the path and as the key that holds the rows.
 */
const store = (page: Page, { backend }: Ports, table: string, rows: object[]) =>
  send(page, `http://localhost:${backend}/tapi/${table}_multiple_insert`, { [table]: rows })
