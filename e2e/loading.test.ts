import type { Browser } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { openAsAdministrator } from './acme'
import { watchWork } from './at-rest'
import { launchBrowser } from './browser'
import { bytesOf, watchCode, type LoadedCode } from './loaded-code'

let browser: Browser
beforeAll(async () => (browser = await launchBrowser()))
afterAll(() => browser.close())

const MOST_FILES = 25
const MOST_BYTES = 150_000

test('a screen loads few files and little code beyond what signing in has loaded', async () => {
  const guest = await browser.newPage()
  const signIn = watchCode(guest)
  await guest.goto(`http://acme.localhost:${inject('port')}/login`, { waitUntil: 'networkidle' })
  const known = await signIn()

  const home = await openAsAdministrator(await browser.newContext(), inject('port'))
  const heavy: string[] = []
  for (const path of [
    '/region',
    '/branch/add',
    '/users',

    '/customer',

    '/lead_landing',
    '/slab',
    '/welcome',
  ]) {
    const page = await home.context().newPage()
    const loaded = watchCode(page)
    const isAtRest = watchWork(page)
    await page.goto(new URL(path, home.url()).href)
    await isAtRest(20_000)
    const added: LoadedCode = new Map([...(await loaded())].filter(([address]) => !known.has(address)))
    if (added.size > MOST_FILES || bytesOf(added) > MOST_BYTES)
      heavy.push(`${path}: ${added.size} files, ${bytesOf(added)} bytes`)
    await page.close()
  }
  expect(heavy).toEqual([])
})
