import type { Browser } from 'playwright-core'
import { signIn } from '../e2e/acme'
import { launchBrowser } from '../e2e/browser'
import { serveBuiltClient } from '../e2e/built-client'
import { bytesOf, watchCode } from '../e2e/loaded-code'
import { measureAnswers } from './bench-answers'
import { measureRatings, measureReportees } from './bench-appraisals'
import { measureAssignments } from './bench-assignments'
import { measureEverybody } from './bench-everybody'
import { measureBusinessPlan } from './bench-business-plan'
import { measureMonths } from './bench-calendar'
import { measureChecklists, measureEditor } from './bench-checklists'
import { measureContract, measureContracts } from './bench-contract'
import { measureCustomers } from './bench-customers'
import { measureDashboard, measureSalesTree } from './bench-dashboards'
import { measureFilters } from './bench-filters'
import { measureForms } from './bench-form'
import { measureLanding } from './bench-landing'
import { measureLibrary } from './bench-library'
import { measurePayOuts } from './bench-payouts'
import { measureChart, measureScorecard } from './bench-people'
import { measureInstalments, measureQuotations } from './bench-quotation'
import { measureReceipts } from './bench-receipts'
import { measureOpenings, middle, type OpeningTimes } from './bench-screens'
import { measureHistory } from './bench-statements'
import { measureTicketWork } from './bench-ticket-work'
import { measureDays, measureTargets } from './bench-targets'
import { measureSorting } from './bench-upload'

/** Measures what people wait for. Times are compared within one run, because machines differ. */
const RUNS = 7

/** So many records are stored while a screen is opened. */
const SIZES = [100, 10_000]

/** A list opened by the menu. */
const list = (path: string) => ({
  click: `nav a[href="${path}"]`,
  awaited: 'tbody:not([aria-hidden]) tr',
  search: '99',
})

const masters = {
  openings: [{ title: 'Regions', from: '/branch', to: '/region', ...list('/region') }],
  records: {
    store: 'region_upload',
    wrapper: 'region',
    record: (number: number) => ({ name: `Region ${number}` }),
  },
}

const people = {
  openings: [
    { title: 'Employees', from: '/role', to: '/employee', ...list('/employee') },
    {
      title: 'The form of an employee',
      from: '/employee',
      to: '/employee_mstr/edit/',
      click: 'tbody a[href^="/employee_mstr/edit/"]',
      awaited: 'main form [data-tab] input',
    },
  ],
  records: {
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
  },
}

const tickets = {
  openings: [{ title: 'Tickets', from: '/meetings', to: '/ticket', ...list('/ticket') }],
  records: {
    store: 'tickets_bulk',
    wrapper: 'ticket',
    record: (number: number) => ({
      ...{ tkt_id: `B${number}`, service_id: 1, service_category_id: 1, entity: 1, raised_by: 1 },
      ...{ raised_date: new Date().toISOString().slice(0, 10), ticket_status: 'Assigned', assigned_to: [1] },
    }),
  },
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
  console.log(
    `Screens on a line of 20 Mbit/s (aim: with ${SIZES.at(-1)} records at most three times as long)\n`,
  )
  const ports = { pages: client.port, backend: client.backend.port }
  // The form of an employee reads the regions too, so they grow last.
  for (const { openings, records } of [people, masters, tickets]) {
    const times = await measureOpenings(browser, ports, openings, records, SIZES)
    for (const [index, { title }] of openings.entries()) console.log(table(title, times[index]!))
  }
  console.log(table('Quotations', await measureQuotations(browser, ports, client.backend.insert, SIZES)))
  console.log(table('Contracts', await measureContracts(browser, ports, client.backend.insert, SIZES)))
  const items = [50, 1000]
  const landing = await measureLanding(browser, ports, items)
  console.log(`My Tasks
  script and style beyond the frame, compressed  ${kilobytes(landing.code)}   (aim: below 150 kB)
  with ${items.join(' and with ')} open items (aim: at most three times as long)
${growth('from answer to cards', landing.times)}
`)
  const { before, opened } = await measureDashboard(browser, ports)
  const sold = [1000, 10_000]
  console.log(`Dashboards
  My Tasks before its dashboard is opened  ${kilobytes(before)}   (aim: below 150 kB, without any charts)
  the dashboard, in addition               ${kilobytes(opened)}
  sales of ${sold.join(' and of ')} rows (aim: at most fifteen times as long)
${growth('from rows to tree', measureSalesTree(sold))}
`)
  const [few, many] = (await measureMonths(browser, ports, SIZES)) as [number, number]
  console.log(`The calendar's next month (aim: with ${SIZES.at(-1)} occurrences at most twice as long)
                    ${milliseconds(few)}${milliseconds(many)}${(many / few).toFixed(1).padStart(8)} times
`)

  const checklists = [50, 2000]
  const listed = await measureChecklists(browser, ports, checklists)
  const tasks = [10, 300]
  const typed = await measureEditor(browser, ports, tasks)
  console.log(`Checklists
  with ${checklists.join(' and with ')} of them (aim: at most three times as long)
${growth('from answer to rows', listed)}
  the editor with ${tasks.join(' and with ')} tasks (aim: at most one and a half times as long)
${growth('from key to letter', typed)}
`)

  const rows = [20, 1000]
  const forms = await measureForms(browser, ports, rows)
  console.log(`A form of 20 fields with ${rows.join(' and with ')} rows (aim: at most twice as long)
${growth('from answer to cells', forms.cells)}
${growth('from key to letter', forms.letter)}
`)
  const entries = [50, 5000]
  console.log(`The answers to a form with ${entries.join(' and with ')} entries (aim: at most three times as long)
${growth('from answer to rows', await measureAnswers(browser, ports, entries))}
`)
  const customers = await measureCustomers(browser, ports, SIZES)
  console.log(`The customers of a survey, ${SIZES.join(' and ')} of them (aim: at most three times as long)
${growth('from answer to rows', customers.rows)}
${growth('to tick them all', customers.ticks)}
`)
  const scored = [20, 200]
  console.log(`A scorecard of ${scored.join(' and of ')} KPIs, half of them formulas (aim: below 300 ms)
${growth('from answer to rows', await measureScorecard(browser, ports, scored))}
`)
  const staff = [20, 2000]
  console.log(`The org chart with ${staff.join(' and with ')} people (aim: at most three times as long)
${growth('from answer to people', await measureChart(browser, ports, staff))}
`)
  const assigned = await measureAssignments(browser, ports, SIZES)
  console.log(`The KPIs of employees, ${SIZES.join(' and ')} of them (aim: at most three times as long)
${growth('from answer to rows', assigned.rows)}
${growth('from key to rows', assigned.found)}
`)
  const targets = [10, 100]
  const monthly = await measureTargets(browser, ports, targets)
  console.log(`The monthly targets of ${targets.join(' and of ')} employee KPIs (aim: at most three times as long)
${growth('from answer to rows', monthly.rows)}
${growth('from key to levels', monthly.steps)}
  every day of a year for 20 of them  ${milliseconds(await measureDays(browser, ports, 20))}
`)
  const employees = [100, 5000]
  const everybody = await measureEverybody(browser, ports, client.backend.insert, employees)
  console.log(`Everybody, ${employees.join(' and ')} of them, from the click (aim: at most three times as long)
${Object.entries(everybody)
  .map(([title, times]) => growth(title, times))
  .join('\n')}
`)
  const entered = [200, 20_000]
  const filters = await measureFilters(browser, ports, entered)
  console.log(`A column's filter with ${entered.join(' and with ')} entries (aim: at most three times as long)
${Object.entries(filters)
  .map(([title, times]) => growth(title, times))
  .join('\n')}
`)
  const history = [360, 10_800]
  console.log(`The history of a budget with ${history.join(' and with ')} rows (aim: at most three times as long)
${growth('from answer to rows', await measureHistory(browser, ports, history))}
`)
  const goals = [50, 1000]
  console.log(`The report of ${goals.join(' and of ')} goals over twelve months (aim: at most three times as long)
${growth('from answer to rows', await measureBusinessPlan(browser, ports, goals))}
`)
  const ratings = [15, 150]
  const reportees = [100, 3000]
  console.log(`Appraisals (aim: at most three times as long)
  a scorecard of ${ratings.join(' and of ')} KPIs
${growth('from key to totals', await measureRatings(browser, ports, ratings))}
  pending for ${reportees.join(' and for ')} reportees
${growth('from answer to rows', await measureReportees(browser, ports, reportees))}
`)
  const amounts = [100, 10_000]
  const paid = await measurePayOuts(browser, ports, amounts)
  console.log(`The pay-out report with ${amounts.join(' and with ')} amounts (aim: at most three times as long)
${growth('from answer to rows', paid.rows)}
${growth('from key to rows', paid.found)}
${growth('from key to sums', paid.totals)}
`)
  const templates = [30, 3000]
  const library = await measureLibrary(browser, ports, client.backend.insert, templates)
  console.log(`The library with ${templates.join(' and with ')} templates (aim: at most three times as long)
${growth('from answer to cards', library.cards)}
${growth('from key to cards', library.found)}
`)
  const calls = [50, 5000]
  const work = await measureTicketWork(browser, ports, client.backend.insert, calls)
  console.log(`The ticket work of one day, ${calls.join(' and ')} tickets (aim: at most three times as long)
${growth('from answer to cards', work.cards)}
${growth('from key to cards', work.found)}
`)
  const lifts = [30, 300]
  console.log(`The quotation of ${lifts.join(' and of ')} lifts, three years each (aim: at most ten times as long)
${growth('from price to payments', measureInstalments(lifts))}
  the contract of as many lifts
${growth('from answer to lifts', await measureContract(browser, ports, client.backend.insert, lifts))}
`)
  const open = [10, 500]
  console.log(`A receipt for a contract with ${open.join(' and with ')} open bills (aim: at most three times as long)
${growth('from key to shares', await measureReceipts(browser, ports, client.backend.insert, open))}
`)
  const uploaded = [500, 5000]
  console.log(`Sorting an upload of ${uploaded.join(' and of ')} items against ten times as many (aim: at most fifteen times as long)
${growth('from rows to refusals', measureSorting(uploaded))}
`)
} finally {
  await browser.close()
  await client.close()
}

/** The bytes that are loaded up to the sign-in page, and from there to the first screen. */
async function measureCode(browser: Browser) {
  const page = await browser.newPage()
  const loaded = watchCode(page)
  await page.goto(`${address}/login`, { waitUntil: 'networkidle' })
  const signInPage = bytesOf(await loaded())
  await signIn(page)
  await page.getByRole('navigation', { name: 'Menu' }).waitFor()
  await page.waitForLoadState('networkidle')
  const firstScreen = bytesOf(await loaded()) - signInPage
  await page.close()
  return { signInPage, firstScreen }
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

function growth(name: string, times: number[]) {
  const ratio = times.at(-1)! / times[0]!
  return `  ${name.padEnd(22)}${times.map(milliseconds).join('')}${ratio.toFixed(1).padStart(8)} times`
}

/** The times of a screen with each number of records, and how much they grow. */
function table(title: string, times: OpeningTimes[]) {
  const line = (name: string, values: (number | undefined)[], show: (value: number) => string) => {
    const [first, ...others] = values
    if (!first) return []
    return `  ${name.padEnd(18)}${values.map((value) => show(value!)).join('')}${(others.at(-1)! / first).toFixed(1).padStart(8)} times`
  }
  const column = (name: keyof OpeningTimes) => times.map((measured) => measured[name])
  return [
    title.padEnd(20) + SIZES.map((size) => String(size).padStart(11)).join(''),
    line('from click to use', column('usable'), milliseconds),
    line('read in all', column('bytes'), kilobytes),
    line('from key to rows', column('filtered'), milliseconds),
    '',
  ]
    .flat()
    .join('\n')
}

function kilobytes(bytes: number) {
  return `${(bytes / 1000).toFixed(0).padStart(8)} kB`
}

function milliseconds(time: number) {
  return `${time.toFixed(0).padStart(8)} ms`
}
