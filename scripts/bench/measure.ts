import type { Browser } from 'playwright-core'
import { startServer } from '../../backend/serve'
import { openAsAdministrator, openAsOwner } from '../../e2e/acme'
import { benchPage, type BenchPage } from './bench-page'
import type { Figures, Measurement } from './measurement'

const RUNS = 5
/** Ends a measurement that hangs, so that the next one can run. */
const LONGEST = 10 * 60_000

interface Ports {
  pages: number
  backend: number
}

/** Returns the fastest run for each number of records. */
export async function measure(browser: Browser, ports: Ports, measurement: Measurement): Promise<Figures[]> {
  const backend = await startServer({ port: ports.backend })
  const context = await browser.newContext()
  let timer: NodeJS.Timeout | undefined
  try {
    const signIn = measurement.byOwner ? openAsOwner : openAsAdministrator
    const page = await signIn(context, ports.pages)
    const tooLong = new Promise<never>((_, reject) => {
      timer = setTimeout(reject, LONGEST, new Error('This takes too long'))
    })
    const measured = measureAll(await benchPage(page, backend.insert), measurement)
    return await Promise.race([measured, tooLong]).catch((error: Error) => {
      throw new Error(`${error.message}\non ${page.url()}`)
    })
  } finally {
    clearTimeout(timer)
    await context.close()
    await backend.close()
  }
}

async function measureAll(page: BenchPage, { sizes = [0], runs = RUNS, store, begin }: Measurement) {
  const all: Figures[] = []
  let stored = 0
  for (const size of sizes) {
    if (store) for (; stored < size; stored++) store(page, stored)
    const run = await begin(page, size)
    // The first run also loads the code.
    await run(0)
    const figures: Figures[] = []
    for (let number = 1; number <= runs; number++) figures.push(await run(number))
    all.push(quickest(figures))
  }
  return all
}

/** The fastest run is the most reliable one. The others may have been slowed down by other programs. */
const quickest = (runs: Figures[]): Figures =>
  Object.fromEntries(
    Object.keys(runs[0]!).map((name) => [name, Math.min(...runs.map((figures) => figures[name]!))]),
  )
