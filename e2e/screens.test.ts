import type { Browser, BrowserContext } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { openAsAdministrator, openAsOwner } from './acme'
import { answeringBackend, type Alteration } from './answering-backend'
import { launchBrowser } from './browser'
import { listScreens, screenVisitor, type Expected, type Screen } from './screen-visit'

/** How many pages are used at the same time. Loading one takes longer than opening a few screens. */
const PAGES = 8
const LEAST_SCREENS_OF_A_PAGE = 10

/** Addresses of screens that need more than the id of a record. All others are opened with the id 1. */
const ADDRESSES: Record<string, string> = {
  '/:rest(.*)*': '/nowhere',
  '/chcklist_subtasks/add/:id': '/chcklist_subtasks/add/1?chk_id=1',
  '/reason/edit/:id': '/reason/edit/Cancellation',
  '/terms_and_conditions/edit/:id': '/terms_and_conditions/edit/Contract',
  '/section_landing/add_edit': '/section_landing/add_edit?section_id=1&typ_of_status=Edit',
  '/Quotation/Create': '/Quotation/Create?customer_Id=1&lift_id=3',
  '/Contract/Create': '/Contract/Create?customer_Id=1&lift_id=3',
  '/deposits/add': '/deposits/add?cont_id=1&contract_no=CN-1001',
  '/receipt/add': '/receipt/add?cont_id=1&contract_no=CN-1001',
  '/Quotation/Merge': '/Quotation/Merge?customer_ids=1&lift_ids=8,9',
  '/Quotation/Renew': '/Quotation/Renew?lift_ids=8,9',
  '/hs_code_landing/add_edit': '/hs_code_landing/add_edit?hs_code_id=1&typ_of_status=View',
  '/shelf_life_landing/add_edit': '/shelf_life_landing/add_edit?shelf_life_id=1&typ_of_status=Edit',
  '/warehouse_mstr/site_mstr/add_edit':
    '/warehouse_mstr/site_mstr/add_edit?site_point_id=1&typ_of_status=Edit',
  '/warehouse_mstr/bin_mstr/add_edit': '/warehouse_mstr/bin_mstr/add_edit?bin_mstr_id=11&typ_of_status=Edit',
}

/** Long enough for a busy machine, which needs minutes for all screens. */
const LONGEST_VISIT = 1_200_000

const addressOf = ({ path }: Screen) => ADDRESSES[path] ?? path.replace(/:\w+/g, '1')

/** `SCREENS=receipt` opens only the screens with "receipt" in their path. */
const ONLY = new RegExp(process.env.SCREENS ?? '', 'i')

/** Opening a budget or actual figures for editing first copies them into the history. */
const COPIES = /^POST \/tapi\/history_(budget|actual)_entry$/

const asTheyAre: Alteration = (answer) => answer

const refused: Alteration = (answer) => ({ ...answer, status: 500, body: '{"message":"Out of order"}' })

/** Empties every response, as a proxy or a changed back end might. */
const hollow: Alteration = (answer) => ({ ...answer, body: '{}' })

const MARKUP = `"'><img src="" onerror="ranAsMarkup = 1"> & ${'letters'.repeat(572)}`

/** Adds HTML to every name, title and description. */
const withMarkup: Alteration = (answer) => {
  if (!answer.headers['Content-Type']?.includes('json')) return answer
  const spoil = (key: string, value: unknown) =>
    typeof value === 'string' && /(name|title|description)$/.test(key) ? value + MARKUP : value
  return { ...answer, body: JSON.stringify(JSON.parse(String(answer.body), spoil)) }
}

interface Visitor {
  browser: BrowserContext
  /** A simple page of the client, from which the screens are opened. */
  home: string
  screens: Screen[]
}

const answerTo = answeringBackend(`http://localhost:${inject('backendPort')}`)

let browser: Browser
let visitors: Visitor[]

beforeAll(async () => {
  browser = await launchBrowser()
  const [administrator, owner, guest] = await Promise.all([newVisitor(), newVisitor(), newVisitor()])
  const page = await openAsAdministrator(administrator, inject('port'))
  await openAsOwner(owner, inject('port'))

  const screens = (await listScreens(page)).filter(({ path }) => ONLY.test(path))
  const open = screens.filter(({ meta }) => meta.auth)
  const tenants = `http://acme.localhost:${inject('port')}`
  visitors = [
    {
      browser: administrator,
      home: `${tenants}/welcome`,
      screens: open.filter(({ meta }) => meta.page_code || meta.isnoadmintoshow),
    },
    {
      browser: owner,
      home: `http://admin.localhost:${inject('port')}/welcome`,
      screens: open.filter(({ meta }) => meta.iscommontoshow),
    },
    { browser: guest, home: `${tenants}/login`, screens: screens.filter(({ meta }) => !meta.auth) },
  ]
})
afterAll(() => browser.close())

async function newVisitor() {
  const context = await browser.newContext()
  context.setDefaultTimeout(LONGEST_VISIT)
  await answerTo(context, asTheyAre)
  return context
}

const failures = /./
const mistakes = /\b(Type|Reference|Range|Syntax)Error\b/
/** If a screen cannot be rendered, the log names its path. */
const undrawn = /^\/.*Error: (?!The response contains no list)/

test.each<[string, Alteration, Expected, withProposals?: boolean]>([
  ['a back end that rejects every request', refused, { log: mistakes, unread: true }],
  ['empty responses', hollow, { log: undrawn, unread: true }],
  // Also covers the samples as they are.
  ['HTML in all names', withMarkup, { log: failures, unread: false }],
  [
    'only the calls that the service has promised',
    asTheyAre,
    { log: mistakes, unread: false, usable: true },
    false,
  ],
])(
  'every screen opens with %s',
  async (_, alter, expected, withProposals) => {
    const faults = await Promise.all(
      visitors.map((visitor) => openAll(visitor, alter, expected, withProposals)),
    )
    expect(faults.flat().join('\n')).toBe('')
  },
  LONGEST_VISIT,
)

/** Opens the screens in several pages at once and returns their faults. */
async function openAll(
  { browser, home, screens }: Visitor,
  alter: Alteration,
  expected: Expected,
  withProposals?: boolean,
) {
  const waiting = screens.map(addressOf)
  const faults: string[] = []

  async function work() {
    const page = await browser.newPage()
    const visitor = screenVisitor(page, expected)
    const wrote = (request: string) => {
      if (!COPIES.test(request)) visitor.note(`writes by itself: ${request}`)
    }
    await answerTo(page, alter, wrote, withProposals)
    await page.goto(home)
    for (let address = waiting.shift(); address; address = waiting.shift()) {
      for (const fault of await visitor.visit(address)) faults.push(`${address} ${fault}`)
    }
    await page.close()
  }
  const pages = Math.min(PAGES, Math.ceil(screens.length / LEAST_SCREENS_OF_A_PAGE))
  await Promise.all(Array.from({ length: pages }, work))
  return faults
}
