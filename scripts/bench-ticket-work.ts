/*
 * Measures the list of lift tickets assigned to the signed-in user, first when it loads and then
 * when it is searched. Tickets go straight into the back end through `insert`, without a request,
 * and they accumulate from size to size.
 */
import type { Browser } from 'playwright-core'
import type { Backend } from '../backend/backend'
import { openAsAdministrator } from '../e2e/acme'
import { keyToCards } from './bench-library'
import { answerToShown, middle } from './bench-screens'

const RUNS = 9

/** Times of the list of today's lift tickets with each number of them: from the answer to its cards, and from key to cards. */
export async function measureTicketWork(
  browser: Browser,
  ports: { pages: number },
  insert: Backend['insert'],
  sizes: number[],
): Promise<{ cards: number[]; found: number[] }> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  // The tickets must belong to this user, whose id the page keeps in its local storage.
  const assigned_to = await page.evaluate(() => Number(localStorage.USER_ID))
  const address = new URL('/ticket_work', page.url()).href
  const times = { cards: [] as number[], found: [] as number[] }
  // Carries over between sizes, which therefore have to ascend: after 50, a size of 200 adds
  // tickets 50 to 199.
  let stored = 0
  for (const size of sizes) {
    for (; stored < size; stored++) {
      const ticket_code = `B-${stored}`
      const { id } = insert('ticket_detail', { ticket_code, lift_id: 1, status: 'Assigned' })
      insert('fms_ticket_detail_allocation', {
        ...{ ticket_no: ticket_code, ticket_id: id, assigned_to, status: 'Assigned' },
        inserted_at: new Date().toISOString(),
      })
    }
    const cards: number[] = []
    const found: number[] = []
    for (let run = 0; run < RUNS; run++) {
      // Returns as soon as the page starts to arrive, so the timing function can be in place
      // early.
      await page.goto(address, { waitUntil: 'commit' })
      cards.push(await page.evaluate(answerToShown, [null, 'get_tickets_count/', '.card-list li'] as const))
      // Searches the cards that the line before has waited for.
      found.push(await page.evaluate(keyToCards, '9'))
    }
    times.cards.push(middle(cards))
    times.found.push(middle(found))
  }
  await page.context().close()
  return times
}
