import type { Page } from 'playwright-core'
import { accessFaults } from './access-faults'
import { isDone, watchWork } from './at-rest'
import { pageFaults } from './page-faults'

interface Router {
  isReady(): Promise<unknown>
  push(to: string): Promise<unknown>
  currentRoute: { value: { fullPath: string } }
  getRoutes(): { path: string; name?: unknown; redirect?: unknown; meta: Record<string, unknown> }[]
}

declare global {
  interface HTMLElement {
    /** Vue sets this on the element in which the client is mounted. */
    __vue_app__?: { config: { globalProperties: { $router: Router } } }
  }
}

export interface Screen {
  path: string
  meta: Record<string, unknown>
}

/** What counts as a fault, which depends on how the back end responds. */
export interface Expected {
  /** Matches the lines of the browser's log that are faults. */
  log: RegExp
  /** Whether no data can be loaded. */
  unread: boolean
  /** Whether the pages must also be accessible. */
  usable?: boolean
}

/** Returns all screens of the client, which the page must have open. */
export const listScreens = (page: Page): Promise<Screen[]> =>
  page.evaluate(() =>
    document
      .querySelector<HTMLElement>('#app')!
      .__vue_app__!.config.globalProperties.$router.getRoutes()
      .filter(({ name, redirect }) => name && !redirect)
      .map(({ path, meta }) => ({ path, meta: { ...meta } })),
  )

/** Screens whose list is always the same, so that it is shown even if no data can be loaded. */
const FIXED_LISTS = new Set(['/reason', '/terms_and_conditions'])

/** Long enough for a busy machine, so only something that hangs takes longer. */
const LONGEST_WAIT = 60_000

/** Goes to a screen without reloading the client. Returns its address, or undefined after a timeout. */
async function goTo(page: Page, path: string): Promise<string | undefined> {
  await page.evaluate((to) => {
    const router = document.querySelector<HTMLElement>('#app')!.__vue_app__!.config.globalProperties.$router
    window.isDone = false
    void router
      .isReady()
      .then(() => router.push(to))
      .finally(() => (window.isDone = true))
  }, path)
  if (!(await isDone(page, LONGEST_WAIT))) return undefined
  return page.evaluate(
    () =>
      document.querySelector<HTMLElement>('#app')!.__vue_app__!.config.globalProperties.$router.currentRoute
        .value.fullPath,
  )
}

/** Opens screens one after another in a page that shows the client, and returns the faults of each. */
export function screenVisitor(page: Page, expected: Expected) {
  let faults: string[] = []
  const isAtRest = watchWork(page)
  page.on('pageerror', ({ message }) => faults.push(`has an uncaught error: ${message}`))
  page.on('console', (message) => {
    const [text = ''] = message.text().split('\n')
    if (message.type() === 'error' && expected.log.test(text)) faults.push(`logs: ${text}`)
  })

  return {
    note: (fault: string) => faults.push(fault),

    async visit(path: string): Promise<string[]> {
      faults = []
      const home = new URL(page.url()).pathname
      const reached = await goTo(page, path)
      if (reached === path) {
        if (!(await isAtRest(LONGEST_WAIT))) faults.push('waits without end')
        faults.push(...(await page.evaluate(pageFaults, expected.unread && !FIXED_LISTS.has(path))))
        if (expected.usable) faults.push(...(await accessFaults(page)))
      } else {
        faults.push(reached ? `leads to ${reached}` : 'is not loaded in time')
      }
      if ((await goTo(page, home)) !== home) {
        faults.push('cannot be left, though nothing was entered')
        await page.goto(new URL(home, page.url()).href)
      }
      return faults
    },
  }
}
