import type { Page, Request } from 'playwright-core'
import type { Backend } from '../../backend/backend'
import { watchWork } from '../../e2e/at-rest'
import {
  addUntil,
  timeFromAnswer,
  timeOfAction,
  timeToUse,
  type UserAction,
  type Reading,
} from './page-times'

/** A typical home connection with 20 Mbit/s. */
const LINE = { offline: false, latency: 20, downloadThroughput: 20e6 / 8, uploadThroughput: 20e6 / 8 }
const NO_LIMITS = { offline: false, latency: 0, downloadThroughput: -1, uploadThroughput: -1 }

/** Long enough for a busy machine, so only something that hangs takes longer. */
const LONGEST_WAIT = 60_000

/** The rows of a list that has finished loading. */
export const ROWS = 'main tbody:not([aria-hidden]) tr'

interface Screen {
  /** The page on which the click takes place. */
  from: string
  click: string
  shows?: string
  /** The text to search for in the list afterwards. */
  search?: string
}

export type BenchPage = Awaited<ReturnType<typeof benchPage>>

/** Returns functions that use a signed-in page, measure it and add records. */
export async function benchPage(page: Page, insert: Backend['insert']) {
  await page.addInitScript(addUntil, LONGEST_WAIT)
  const isAtRest = watchWork(page)
  // Does not listen to network events: the browser would copy each response, which slows down long ones.
  const line = await page.context().newCDPSession(page)

  const addressOf = (path: string) => new URL(path, page.url()).href
  const timeOf = (action: UserAction) => page.evaluate(timeOfAction, action)

  async function rest() {
    if (!(await isAtRest(LONGEST_WAIT))) throw new Error('Waited in vain for the page to come to rest')
  }

  /** Opens an address and waits until the page has nothing left to do. */
  async function goTo(path: string) {
    await page.goto(addressOf(path))
    await rest()
  }

  return {
    page,
    goTo,
    timeOf,

    /** Saves a row of the first entity and returns its id. */
    insert: (table: string, row: Record<string, unknown>) =>
      Number(insert(table, { entity_id: 1, created_by: 1, ...row }).id),

    /** Returns the time from the end of a response until it is drawn, on this page or the one at `path`. */
    async timeFromAnswer({ path, ...reading }: Reading & { path?: string }) {
      if (path) await page.goto(addressOf(path), { waitUntil: 'commit' })
      return page.evaluate(timeFromAnswer, reading)
    },

    /** Opens a screen by a click on another one, over a slow connection. */
    async open({ from, click, shows = ROWS, search }: Screen) {
      await goTo(from)
      await line.send('Network.emulateNetworkConditions', LINE)
      const answers: Request[] = []
      const take = (request: Request) => answers.push(request)
      page.on('requestfinished', take)
      const usable = await page.evaluate(timeToUse, { click, shows })
      await rest()
      page.off('requestfinished', take)
      await line.send('Network.emulateNetworkConditions', NO_LIMITS)
      const sizes = await Promise.all(answers.map((answer) => answer.sizes()))
      const bytes = sizes.reduce((sum, { responseBodySize }) => sum + responseBodySize, 0)
      const opened = { 'from click to use': usable, 'kB read in all': bytes / 1000 }
      if (!search) return opened
      const found = await timeOf({ at: '.search input', text: search, enter: true, changes: 'main tbody' })
      return { ...opened, 'from key to rows': found }
    },
  }
}
