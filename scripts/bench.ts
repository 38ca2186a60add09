import { gzipSync } from 'node:zlib'
import type { Browser, Page } from 'playwright-core'
import { signIn } from '../e2e/acme'
import { launchBrowser } from '../e2e/browser'
import { serveBuiltClient } from '../e2e/built-client'
import { measureList, middle } from './bench-lists'

/** Measures what people wait for. Times are compared within one run, because machines differ. */
const RUNS = 7

const regions = {
  title: 'A master list',
  path: '/region',
  read: 'tapi/region?active=true',
  store: 'region_upload',
  wrapper: 'region',
  record: (number: number) => ({ name: `Region ${number}` }),
}

const employees = {
  title: 'Employees, searched by the back end',
  path: '/employee',
  read: 'tapi/get_employee_list_nmt_dept_desig',
  store: 'add_employee_multiple_insert',
  wrapper: 'employee',
  record: (number: number) => ({
    empno: `B${number}`,
    name: `Person ${number}`,
    email: `person${number}@example.com`,
    department_id: 1,
    designation_id: 1,
    reporting_to: 1,
    entity_id: 1,
  }),
}

const client = await serveBuiltClient()
const browser = await launchBrowser()
const address = `http://acme.localhost:${client.port}`
try {
  const code = await measureCode(browser)
  console.log(`
Script and style, compressed
  sign-in page               ${kilobytes(code.signInPage)}   (aim: below 170 kB)
  first screen, in addition  ${kilobytes(code.firstScreen)}

Time until a field can be typed into
  a page with one field      ${milliseconds(await typable(browser, 'data:text/html,<input>', 'input'))}
  sign-in page               ${milliseconds(await typable(browser, `${address}/login`, 'input[type=email]'))}
`)
  const ports = { pages: client.port, backend: client.backend.port }
  for (const list of [regions, employees]) {
    const [small, large] = await measureList(browser, ports, list, [100, 10_000])
    console.log(`${list.title}
                       ${small!.records} records  ${large!.records} records  (aim: at most three times)
  from answer to rows  ${milliseconds(small!.shown)}      ${milliseconds(large!.shown)}
  from key to rows     ${milliseconds(small!.filtered)}      ${milliseconds(large!.filtered)}
`)
  }
} finally {
  await browser.close()
  await client.close()
}

/** The bytes that are loaded up to the sign-in page, and from there to the first screen. */
async function measureCode(browser: Browser) {
  const page = await browser.newPage()
  const loaded = countCode(page)
  await page.goto(`${address}/login`, { waitUntil: 'networkidle' })
  const signInPage = await loaded()
  await signIn(page)
  await page.getByRole('navigation', { name: 'Menu' }).waitFor()
  await page.waitForLoadState('networkidle')
  const firstScreen = (await loaded()) - signInPage
  await page.close()
  return { signInPage, firstScreen }
}

function countCode(page: Page) {
  const sizes: Promise<number>[] = []
  page.on('response', (response) => {
    if (!/\.(js|css)$/.test(new URL(response.url()).pathname)) return
    sizes.push(response.body().then((body) => gzipSync(body).length))
  })
  return async () => (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0)
}

/** The middle of several visits, each with an empty cache. */
async function typable(browser: Browser, url: string, field: string): Promise<number> {
  const times: number[] = []
  for (let run = 0; run < RUNS; run++) {
    const context = await browser.newContext()
    const page = await context.newPage()
    const start = performance.now()
    await page.goto(url, { waitUntil: 'commit' })
    await page.locator(field).fill('a')
    times.push(performance.now() - start)
    await context.close()
  }
  return middle(times)
}

function kilobytes(bytes: number) {
  return `${(bytes / 1000).toFixed(0).padStart(5)} kB`
}

function milliseconds(time: number) {
  return `${time.toFixed(0).padStart(5)} ms`
}
