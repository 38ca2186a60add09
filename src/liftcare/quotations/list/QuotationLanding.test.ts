/*
 * Checks the lists of quotations from two sides. Some tests call the list definitions directly, to
 * see which buttons a row gets and what a workbook cell contains. The others click through the
 * page: saved columns, the questions before a print, and the start of a new quotation.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../../test/client'
import { sheetColumns } from '@/kit/lists/sheet-columns'
import { approvedQuotations, pendingQuotations, type ListedQuotation } from './quotation-lists'

test('offers only the actions that are possible for an approved quotation', async () => {
  await openClient('/Quotation')
  const offered = (fields: Partial<ListedQuotation>) => {
    const row = { id: 1, status: 'Quotation Approved', quotation_no: 'KRV/C-1/2026/1', ...fields }
    const buttons = approvedQuotations(() => {}).buttons!
    // `when` may return a number or undefined instead of a boolean, so the result is judged by its
    // truthiness.
    return buttons.filter(({ when }) => !when || when(row)).map(({ name }) => name)
  }
  const always = ['View', 'Convert to pdf']
  const open = ['Edit', 'View', 'Cancel', 'Create Contract', 'Convert to pdf']
  expect(offered({ contract_count: 0 })).toEqual(open)
  expect(offered({ contract_count: '0', renewal_contract_ids: [], pending_count: '0' })).toEqual(open)
  // `toSpliced` returns a copy, so `open` stays usable. Position 3 is right after "Cancel".
  expect(offered({ contract_count: 0, renewal_contract_ids: [7] })).toEqual(
    open.toSpliced(3, 0, 'Amc Cancellation'),
  )
  expect(offered({ contract_count: 1, pending_count: '3' })).toEqual(always.toSpliced(1, 0, 'Review Merge'))
  // An unknown number of contracts counts as a reason to withhold the actions, not as zero.
  expect(offered({})).toEqual(always)
})

test('shows the buttons of pending quotations with any saved choice of columns, and their progress in workbooks', async () => {
  const client = await openClient('/region')
  // The saved choice leaves out the column of actions, yet the buttons must appear. It is stored
  // before the page with the list is opened.
  localStorage.setItem('quotationPendingHeader', '[{"value":"id"},{"value":"quotation_no"}]')
  await client.goTo('/Quotation')
  await client.click('Pending')
  await client.see(/KRV\/C-1101\/\d+\/3/)
  expect(client.offers('View KRV/C-1101')).toBe(true)

  // Two approval rows with one approved give "1 of 2 approved" in the last column.
  const row = { id: 3, status: '', quotation_no: '', approval_process: [{}, {}], approved_count: 1 }
  const cells = sheetColumns(pendingQuotations().columns).map(({ value }) =>
    typeof value === 'function' ? value(row, 0) : value,
  )
  expect(cells.at(-1)).toBe('1 of 2 approved')
})

test('asks for the address before it opens the print, and lets the user add a salutation', async () => {
  const client = await openClient('/Quotation')
  await client.click('Convert to pdf KRV/C-1101')
  await client.see(/\d,Harbour Road,Delhi/)
  await client.click('Confirm')
  await client.see('required')
  await client.click('Add Salutation')
  const form = await client.beside('Add Salutation')
  // The surrounding spaces are typed on purpose: the text expected below has a single space before
  // the customer's name.
  await form.fill('Salutation', ' The Secretary of ')
  await form.click('Add')
  await client.missAfterwards('Add Salutation')
  await client.click('Confirm')
  await client.see('The Secretary of Harbour Heights')
  // The path has no host, which `URL` requires, so a base is added.
  const { searchParams } = new URL(client.path, 'http://acme.localhost')
  expect(Object.fromEntries(searchParams)).toMatchObject({
    buildingid: 'no_buildingid',
    transaction_type: 'Salutation',
    code: expect.stringMatching(/^KRV\/C-1101\//),
  })
})

test('begins a quotation in the list of lifts, with the action already chosen', async () => {
  const client = await openClient('/Quotation')
  await client.click('Create Quotation')
  await client.at('/lift')
  await client.click('Select L-001')
  await client.click('Proceed')
  await client.see('Add Quotation')
  await client.goTo('/lift')
  await client.see('L-001')
  // The action belongs to the first visit. Opening the list of lifts again directly must not offer
  // the selection.
  expect(client.offers('Select L-001')).toBe(false)
})
