/*
 * Checks financial statements at two levels. The first tests call the row functions directly:
 * amounts are typed into empty rows, and the sums, balance months, request bodies and openings
 * that come out are compared. The later tests open pages through a test client and then look at
 * the tables of the backend behind it, so they cover what the user sees as well as what is stored.
 * Most of those walk a form through income, expense, assets and liabilities in that order, because
 * the closing stock entered under expenses is carried into the assets before the balance is
 * compared. Failures are set up just before the click whose request they should hit.
 */
import { expect, it, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { $tenant } from '@/frame/requests/http'
import { bookedAmount } from './booked-amount'
import { withOpenings } from './openings'
import { previousYear } from './reports/previous-year'
import { editRow, entryRow, historyRow } from './row-bodies'
import {
  balanceMessage,
  closingStock_alias_inventory,
  computedCell,
  emptyRows,
  enter,
  unbalancedMonths,
  type Amount,
  type Month,
  type Section,
  type StatementRow,
} from './statement'
import { statementKinds } from './statement-kinds'

/**
 * Amounts by the `particular` of a row, then by month. Months that are left out stay as
 * `emptyRows` made them.
 */
type Typed = Record<string, Partial<Record<Month, Amount>>>

/** Returns the rows of a section with these amounts. */
function filled(section: Section, typed: Typed): StatementRow[] {
  // Names that the section does not have are ignored without an error. A misspelt name in a test
  // therefore leaves its amount out of the sums instead of failing here.
  const rows = emptyRows(section)
  for (const row of rows) if (typed[row.particular]) enter(row, typed[row.particular]!)
  return rows
}

test('adds up the rows of a group, and deducts the closing stock from the cost of goods', () => {
  // April is 50 + 200 - 100.5 = 149.5. In May, "1.2.3" is no number and counts as 0, which leaves
  // -7. The total column adds the totals of the rows: that of Purchases is NaN and drops out with
  // its valid 200 from April, so 50 - 107.5 = -57.5 remains.
  const expense = filled('expense', {
    'Opening Stock': { apr: '50' },
    Purchases: { apr: '200', may: '1.2.3' },
    'Closing Stock': { apr: '100.5', may: '7' },
    'Man Power': { apr: '0.1' },
    'Other Expenses': { apr: '0.2' },
  })
  const row = (name: string) => expense.find(({ particular }) => particular === name)!
  const cells = (name: string) =>
    (['apr', 'may', 'total'] as const).map((column) => computedCell(expense, row(name), column))
  expect(cells('Total')).toEqual([149.5, -7, -57.5])
  // Plain floating point addition of 0.1 and 0.2 gives 0.30000000000000004, and `toEqual` compares
  // numbers exactly, so the sum has to be rounded.
  expect(cells('Indirect Total')).toEqual([0.3, 0, 0.3])
  expect(row('Purchases').total).toBe('NaN')
})

// 100.4 against 100 counts as equal, and 100.5 does not. The number 1 and the string "2" must add
// up to 3 rather than join to "12". Texts that are no numbers count as 0 on both sides. The last
// case types April, January and December, and expects them in calendar order.
test.each<[string, Typed, Typed, string[]]>([
  ['nothing at all', {}, {}, []],
  ['less than half apart', { Cash: { apr: '100.4' } }, { Payables: { apr: '100' } }, []],
  ['half apart', { Cash: { apr: '100.5' } }, { Payables: { apr: '100' } }, ['apr']],
  ['spread over groups', { Cash: { mar: 1 }, Investments: { mar: '2' } }, { Overdraft: { mar: '3' } }, []],
  ['no number', { Cash: { jun: '-' } }, { Provision: { jun: '1.2.3' } }, []],
  ['as the calendar goes', { Bank: { apr: '5', jan: '-5', dec: '1' } }, {}, ['jan', 'apr', 'dec']],
])('compares assets and liabilities as whole numbers: %s', (_, assets, owed, months) => {
  expect(unbalancedMonths(filled('assets', assets), filled('liabilities', owed))).toEqual(months)
})

// A lone dash means zero, even with a currency sign and spaces around it. An amount in brackets
// passes through as text, with its brackets and commas.
test.each([
  ['-', '0'],
  [' ₹ - ', '0'],
  ['(2,500.00)', '(2,500.00)'],
])('reads a pasted "%s" as "%s"', (text, amount) => {
  expect(bookedAmount(text)).toBe(amount)
})

test('counts the closing stock as an asset', () => {
  const assets = emptyRows('assets')
  // Serial numbers are per section, and number 3 among the expenses is the closing stock.
  const [stock] = filled('expense', { 'Closing Stock': { jun: '250' } }).filter(({ sno }) => sno === 3)
  closingStock_alias_inventory(stock!, assets)
  // An empty list of liabilities counts as zero in every month, so only June, with the 250 that
  // was carried over, differs.
  expect(unbalancedMonths(assets, [])).toEqual(['jun'])
  // The browser tests below look for this wording, with its spelling and with no space after the
  // comma, so a change to the message has to be made there, too.
  expect(balanceMessage(['jan', 'apr'])).toBe('Balance Sheet jan,apr is Not Maching For Assets & Liabilites')
})

test('saves a typed "0", but no empty cell and no number 0', () => {
  // Index 3 is the row "Bank". Its serial number is the index plus one, which is why the bodies
  // below contain `sno: 4`.
  const row = emptyRows('assets')[3]!
  // Only the string "0" survives as a zero. The number 0 and the empty string both become null in
  // the bodies, and the total of 5 is a number although the amounts are strings.
  enter(row, { apr: '0', may: 0, jun: '', jul: '5' })
  const amounts = { apr: '0', may: null, jun: null, jul: '5', total: 5 }
  const header = { id: 7, company: 'Hill Works', fin_year: '2031-32', name_id: 2 }
  const place = { particular: 'Bank', assets: 'Current Assets', flag: 2 }
  expect(entryRow('assets', row, header)).toMatchObject({
    ...amounts,
    ...place,
    sno: 4,
    type: 7,
    name_id: '2',
  })
  // A copy in the history has flag 0, whereas the entry itself has the flag of its section, which
  // is 2 for assets.
  expect(historyRow(row, 7)).toMatchObject({ ...amounts, sno: 4, type: 7, flag: 0 })
  expect(editRow('assets', row, 3, statementKinds.budget)).toMatchObject({ ...amounts, ...place, sno: 4 })
  // The two kinds of statement differ here: an edit of a budget row sends the serial number, an
  // edit of an actual row does not.
  expect(editRow('assets', row, 3, statementKinds.actual)).not.toHaveProperty('sno')
})

test('groups the copies of a statement by the time at which it was opened', () => {
  const copy = (particular: string, minute: number) => ({
    ...emptyRows('income')[0]!,
    particular,
    inserted_at: `2026-12-24T10:0${minute}:00Z`,
  })
  // Characters 14 and 15 of the timestamp are the minutes, which is enough to tell the openings
  // apart.
  const openedAt = (copies: object[]) =>
    withOpenings(copies as ReturnType<typeof copy>[]).map(({ opened }) => opened?.slice(14, 16) ?? null)
  // Sorted by time, the copies are Bank 1, Cash 2, Cash 5 and Bank 6. The second Cash cannot
  // belong to the same opening, so a new one starts at minute 5. Bank 6 joins it, because that
  // opening has no Bank yet.
  expect(openedAt([copy('Cash', 5), copy('Bank', 1), copy('Cash', 2), copy('Bank', 6)])).toEqual([
    '01',
    '01',
    '05',
    '05',
  ])
  // Copies without a time get no opening, even if their names repeat.
  expect(openedAt([{ particular: 'Cash' }, { particular: 'Cash' }])).toEqual([null, null])
})

test('finds the previous year in any order of the years', () => {
  const years = ['2026-27', '2024-25', '2025-26']
  // The year before is found by its value, not by its place in the list. The earliest year has
  // none and gives 0, as does an empty choice.
  expect(years.map((year) => previousYear(years, year))).toEqual(['2025-26', 0, '2024-25'])
  expect(previousYear(years, '')).toBe(0)
})

/** Creates a budget with assets of 100 in April and June, and continues to its liabilities. */
async function beginBudget() {
  const backend = createBackend()
  // The new header is appended to the table, so the old number of rows is its index once "Save"
  // has stored it.
  const before = backend.rows('budget').length
  const client = await openClient('/budget/add', { backend })
  await client.choose('Company', 'South Plant')
  await client.click('Save')
  const form = await client.beside('Fin year')
  await form.click('Next')
  // This becomes the Inventory row among the assets. Together with the 40 for Bank below, June
  // comes to 100.
  await form.fill('Closing Stock, jun', '60')
  await form.click('Next')
  await form.fill('Bank, Apr', '100')
  await form.fill('Bank, jun', '40')
  await form.click('Next')
  // Both are functions, so that each call reads the tables as they are at that moment, not as they
  // were when the budget was begun.
  const header = () => backend.rows('budget')[before]!
  const rows = () => backend.rows('budget_entry').filter(({ type }) => type === header().id)
  return { client, form, header, rows }
}

it('creates actual figures although nothing has been chosen', async () => {
  const client = await openClient('/actual/add')
  await client.click('Save')
  await client.see('Fin year')
  expect(client.backend.rows('actual').at(-1)).toMatchObject({ company: null, fin_year: null, name_id: null })
})

it('names the months that differ, saves corrected rows, and marks the budget as balanced', async () => {
  const { client, form, header, rows } = await beginBudget()
  // April now balances at 100, but June has assets of 100 and no liabilities.
  await form.fill('Payables, Apr', '100')
  await form.click('Save')
  const alert = await client.beside('Balance Sheet jun is Not Maching For Assets & Liabilites')
  expect(header()).toMatchObject({ company: 'South Plant', fin_year: null, flag: 1 })
  // The alert appears before everything is stored: nine of the 36 rows are still missing.
  expect(rows()).toHaveLength(27)
  await alert.click('Close')

  // Rows that are already saved can be corrected, too.
  await form.click('Previous')
  // June assets rise to 60 + 50 = 110, so the balance still differs and the alert has to come
  // again.
  await form.fill('Bank, jun', '50')
  await form.click('Next')
  await form.click('Save')
  await client.see('Balance Sheet jun')
  // "Save" has been clicked twice by now, but the header was already marked as differing, so the
  // second click sends no further request.
  expect(client.sent('PUT', `tapi/budget/${header().id}`)).toHaveLength(1)
  await (await client.beside('Balance Sheet jun is')).click('Close')
  await form.fill('Payables, jun', '110')
  // The rows get through, but the mark in the header fails. The form has to stay open, so that the
  // next "Save" can set the flag to 0.
  client.fail('PUT', `tapi/budget/${header().id}`)
  await form.click('Save')
  await client.see('does not show yet')
  await form.click('Save')
  await client.at('/budget')
  expect(header().flag).toBe(0)
  expect(rows()).toHaveLength(36)
  const stored = (name: string) => rows().find(({ particular }) => particular === name)
  expect(stored('Inventory')).toMatchObject({ jun: '60', total: 60 })
  expect(stored('Bank')).toMatchObject({ jun: '50', total: 150 })
})

it('saves the missing rows after a failure, and none twice', async () => {
  const { client, form, rows } = await beginBudget()
  await form.fill('Payables, Apr', '100')
  await form.fill('Payables, jun', '100')
  // The first row sent, Fixed Assets, is stored but its response is lost. The next one,
  // Investments, fails without being stored. The messages have to tell the uncertain case from the
  // certain one, and 35 of 36 rows exist.
  client.loseResponse('POST', 'tapi/budget_entry')
  client.fail('POST', 'tapi/budget_entry')
  await form.click('Save')
  await client.see('This may not have been saved: Fixed Assets.')
  expect(client.reads('Not saved: Investments.')).toBe(true)
  expect(rows()).toHaveLength(35)

  // One of the two was saved, but not with the amounts that are entered now.
  await form.click('Previous')
  // The amounts 5 and -5 cancel out, so April stays balanced at 100 and no alert gets in the way.
  // Fixed Assets must now be found by its name and updated, while Investments must be added.
  await form.fill('Fixed Assets, Apr', '5')
  await form.fill('Investments, Apr', '-5')
  await form.click('Next')
  await form.click('Save')
  await client.at('/budget')
  const stored = rows()
  // A count of 37 would mean that the row with the lost response had been added a second time.
  expect(stored).toHaveLength(36)
  expect(stored.filter(({ flag }) => flag === 2).map(({ apr }) => apr)).toContain('-5')
  expect(stored.find(({ particular }) => particular === 'Fixed Assets')!.apr).toBe('5')
})

it('returns to the list when a new budget is left, so that it is not created again', async () => {
  const { client, form } = await beginBudget()
  await form.click('Back')
  await client.click('Leave')
  await client.at('/budget')
})

it('restores a row that was cleared, and asks before leaving without it', async () => {
  const client = await openClient('/budget')
  await client.click('Edit North Plant')
  // The list has a "Fin year", too.
  await client.see('Other Services')
  const form = await client.beside('Fin year')
  // Reads the field anew on each call, as its value changes twice below.
  const amount = () => form.valueOf('Other Services, Apr')
  const before = await amount()
  await form.click('Clear row: Other Services')
  expect(await amount()).toBe('')
  // Clearing counts as an unsaved change, so going back has to ask.
  await form.click('Back')
  await client.see('Leave without saving?')
  await client.click('Stay')
  await form.click('Restore row: Other Services')
  // Comparing with the literal amount as well rules out that the field was empty from the start.
  expect([before, await amount()]).toEqual(['120000', '120000'])
})

it.each(['budget', 'actual'])('inactivates and activates a record of "%s"', async (table) => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient(`/${table}`, { backend })
  await client.click('Inactivate North Plant')
  await (await client.beside('Do you want to inactivate')).click('Inactivate')
  await client.see('Inactivated successfully')
  // The record stays in the table and only its `active` changes, so it can be brought back.
  expect(backend.row(table, { id: 1 }).active).toBe(false)
  // The inactivated record is now offered in the list of inactive ones, which has to be opened
  // before it can be activated.
  await client.click('Inactive')
  await client.click('Activate North Plant')
  await (await client.beside('Do you want to activate')).click('Activate')
  await client.see('Activated successfully')
  expect(backend.row(table, { id: 1 }).active).toBe(true)
})

it('copies a budget into the history before it is changed, once all of it is loaded', async () => {
  const client = await openClient('/budget')
  const [header] = client.backend.rows('budget').slice(-1)
  const stored = (table: string, particular: string) =>
    client.backend.rows(table).find((row) => row.type === header!.id && row.particular === particular)!
  // Taken before the edit, as the history must hold this old amount afterwards.
  const { apr } = stored('budget_entry', 'Man Power')

  client.fail('GET', 'tapi/budget_view')
  await (await client.beside(String(header!.fin_year))).click('Edit')
  await client.see('could not be loaded')
  const form = await client.beside('Fin year')
  // Going on with a partly loaded budget is not offered, since the copy for the history would be
  // incomplete.
  expect(form.offers('Next')).toBe(false)
  await form.click('Try again')
  await form.see('Revenue from Products')
  await form.click('Next')
  await form.fill('Man Power, Apr', '7')
  // One row of the section fails, so the first "Next" stays on the page and the second one sends
  // what is missing.
  client.fail('PUT', `tapi/budget_entry/${stored('budget_entry', 'Taxes').id}`)
  await form.click('Next')
  await client.see('Not saved: Taxes.')
  await form.click('Next')
  await form.see('Fixed Assets')
  await form.click('Next')
  await form.see('Payables')
  await form.click('Save')
  // The alert has its own "save", which stores the budget although January and August differ.
  await (await client.beside('Balance Sheet jan,aug is Not Maching')).click('save')
  await client.missAfterwards('Payables')

  const history = client.backend.rows('history_budget_entry').filter(({ type }) => type === header!.id)
  // The expenses were sent in two attempts, yet the history has one copy of each of the 36 rows.
  expect(history).toHaveLength(36)
  expect(stored('history_budget_entry', 'Man Power')).toMatchObject({ apr, flag: 0 })
  expect(stored('budget_entry', 'Man Power')).toMatchObject({ apr: '7', flag: 1, sno: 6 })
  // Nothing was typed into Dividend, but it is sent all the same, and just once: the retry for
  // Taxes does not repeat it.
  expect(client.sent('PUT', `tapi/budget_entry/${stored('budget_entry', 'Dividend').id}`)).toHaveLength(1)
})

it('completes a budget that was left before all of its rows were saved', async () => {
  const backend = createBackend()
  // Written straight into the tables, this is a budget with a header and only two of its rows.
  const { id } = backend.insert('budget', { company: 'Hill Works', fin_year: '2031-32', entity_id: 1 })
  const stored = { type: id, entity_id: 1, apr: '8' }
  backend.insert('budget_entry', { ...stored, flag: 1, sno: 3, particular: 'Closing Stock', expense: 'COGS' })
  backend.insert('budget_entry', { ...stored, flag: 2, sno: 1, particular: 'Fixed Assets', assets: '' })
  const client = await openClient('/budget', { backend })
  await (await client.beside('Hill Works')).click('Edit')
  const form = await client.beside('Fin year')
  // Waiting for a row of the next section makes sure that the step is complete before "Next" is
  // clicked again.
  for (const next of ['Purchases', 'Fixed Assets', 'Payables']) {
    await form.click('Next')
    await form.see(next)
  }
  // The stored closing stock of 8 becomes the missing Inventory row. With Fixed Assets of 8, the
  // assets are 16.
  await form.fill('Payables, Apr', '16')
  await form.click('Save')
  await client.missAfterwards('Payables')
  const rows = backend.rows('budget_entry').filter(({ type }) => type === id)
  expect(rows).toHaveLength(36)
  expect(rows.filter(({ apr }) => apr).map(({ particular, apr }) => `${particular} ${apr}`)).toEqual([
    'Closing Stock 8',
    'Fixed Assets 8',
    'Inventory 8',
    'Payables 16',
  ])
})

it('keeps what others enter in the same section, and counts the closing stock as an asset', async () => {
  const client = await openClient('/budget')
  const [header] = client.backend.rows('budget').slice(-1)
  const stored = (particular: string) =>
    client.backend
      .rows('budget_entry')
      .find((row) => row.type === header!.id && row.particular === particular)!
  // Writes past the open form, as another user would, so the form only learns of it when it reads
  // the rows again.
  const enterElsewhere = (particular: string, budget_entry: object) =>
    $tenant.put(`budget_entry/${stored(particular).id}`, { budget_entry })
  await enterElsewhere('Closing Stock', { apr: '77' })

  await (await client.beside(String(header!.fin_year))).click('Edit')
  const form = await client.beside('Fin year')
  await form.see('Revenue from Products')
  await form.click('Next')
  // Man Power is changed in different months by the two users, so both amounts can be kept. Taxes
  // is changed by both in May, which is a conflict.
  await form.fill('Man Power, Apr', '7')
  await form.fill('Taxes, May', '8')
  await enterElsewhere('Man Power', { may: '70' })
  await enterElsewhere('Taxes', { may: '80' })
  await form.click('Next')
  await client.see('Someone else has changed Taxes, May in the meantime')
  // The second "Next" confirms the user's own amount: May of Taxes ends as 8, not 80.
  await form.click('Next')
  await form.see('Fixed Assets')
  expect(stored('Man Power')).toMatchObject({ apr: '7', may: '70' })
  expect(stored('Taxes').may).toBe('8')
  // The stock was 77 when the budget was opened. Inventory must follow the 99 that is stored when
  // the assets are left.
  await enterElsewhere('Closing Stock', { apr: '99' })
  await form.click('Next')
  await form.see('Payables')
  expect(stored('Inventory').apr).toBe('99')
  // Assets that others have changed in the meantime count in the balance.
  await enterElsewhere('Bank', { feb: '123456' })
  await form.click('Save')
  // Other months may differ, too, so the pattern only requires February to be among them.
  await client.see(/Balance Sheet .*feb/)
})

it('opens a report on a statement that has figures, even if it has no division', async () => {
  const backend = createBackend()
  const begun = { company: 'Hill Works', fin_year: '2031-32', name_id: null, entity_id: 1 }
  const { id } = backend.insert('budget', begun)
  backend.insert('budget_entry', { type: id, flag: 0, particular: 'Revenue from Products', apr: '4321' })
  const client = await openClient('/budget_report', { backend })
  await client.see('4,321')
  expect(await client.valueOf('Division')).toBe('No division')
  // The budget inserted above is for another year, so this choice leaves the report without
  // figures.
  await client.choose('Financial Year', String(backend.rows('budget')[0]!.fin_year))
  await client.see('No figures for this choice yet')
})

it('reloads a report for another company, but not for another unit', async () => {
  const client = await openClient('/actual_report')
  await client.see('Total Revenue')
  await client.choose('Company', 'South Plant')
  await client.see('Total Revenue')
  await client.choose('Amounts in', 'Crore')
  await client.see('Cr')
  const asked = client.sent('GET', 'tapi/stock_actual_report').map(({ query }) => Object.fromEntries(query))
  // Three views were shown with only two requests, since changing the unit just converts figures
  // that are already there.
  expect(asked.map(({ company }) => company)).toEqual(['North Plant', 'South Plant'])
  // The first four characters are the year in which a financial year starts, and the previous one
  // must start a year earlier.
  expect(Number(asked[1]!.previous_year!.slice(0, 4))).toBe(Number(asked[1]!.fin_year!.slice(0, 4)) - 1)
})

it('edits a budget that the server only sends in the list, and reports on budgets without the divisions', async () => {
  const client = await openClient('/budget')
  const { id, fin_year } = client.backend.rows('budget').at(-1)!
  // With the single record refused, the header has to come from the list, which the user can read.
  client.fail('GET', `tapi/budget/${id}`, 403)
  await (await client.beside(String(fin_year))).click('Edit')
  const form = await client.beside('Fin year')
  await form.see('Revenue from Products')
  expect(await form.valueOf('Fin year')).toBe(fin_year)
  expect(form.offers('Next')).toBe(true)

  // The names of the divisions are optional for the report, so a refusal must not keep the figures
  // from showing.
  client.fail('GET', 'tapi/division_name_dropdown', 403)
  await client.goTo('/budget_report')
  await client.see('Total Revenue')
})
