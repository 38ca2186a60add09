/*
 * Times the checklist library as it grows: from the answer to the first card, and from a typed `9`
 * to a changed list. Templates are inserted straight into the back end until each size is reached,
 * so `sizes` must rise. Each of the nine runs loads the page again, which gives a new answer to
 * time and an empty search field.
 */
import type { Browser } from 'playwright-core'
import type { Backend } from '../backend/backend'
import { openAsOwner } from '../e2e/acme'
import { answerToShown, middle } from './bench-screens'

const RUNS = 9
const CARDS = '.card-list li'

/** Times of the library with each number of checklist templates: from the answer to its cards, and from key to cards. */
export async function measureLibrary(
  browser: Browser,
  ports: { pages: number },
  insert: Backend['insert'],
  sizes: number[],
): Promise<{ cards: number[]; found: number[] }> {
  const page = await openAsOwner(await browser.newContext(), ports.pages)
  const address = new URL('/checklist_Template_page', page.url()).href
  const times = { cards: [] as number[], found: [] as number[] }
  let stored = 0
  for (const size of sizes) {
    for (; stored < size; stored++)
      insert('checklist_template', {
        ...{
          product_code: 'MIROVANE_CHCK',
          name: `Template ${stored}`,
          description: 'Measured',
          template: 'process',
        },
        ...{ version: 1, approval: true, industry_id_mutiple: [7] },
      })
    const cards: number[] = []
    const found: number[] = []
    for (let run = 0; run < RUNS; run++) {
      // Returns as soon as the navigation is committed, so that the wait for the cards begins in
      // the page before it has finished loading.
      await page.goto(address, { waitUntil: 'commit' })
      cards.push(await page.evaluate(answerToShown, [null, 'withoutdomain?', CARDS] as const))
      found.push(await page.evaluate(keyToCards, '9'))
    }
    times.cards.push(middle(cards))
    times.found.push(middle(found))
  }
  await page.context().close()
  return times
}

/** Runs in the page: from a key in the search field until other cards are there. */
export async function keyToCards(text: string) {
  const field = document.querySelector<HTMLInputElement>('.search input')!
  field.focus()
  await new Promise((resolve) => requestIdleCallback(resolve))
  const before = document.querySelector('.card-list')?.textContent
  const start = performance.now()
  field.value = text
  field.dispatchEvent(new Event('input', { bubbles: true }))
  // The list is looked up again on each frame, and one that has vanished counts as a change, since
  // undefined differs from the old text. The typed text must alter the cards, as nothing else ends
  // the loop.
  while (document.querySelector('.card-list')?.textContent === before)
    await new Promise(requestAnimationFrame)
  return performance.now() - start
}
