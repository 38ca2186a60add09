/*
 * Walks quotations and contracts through creation, editing, approval, cancellation and demerging
 * on a client connected to a simulated backend, which is created with `withProposals: false` for
 * every test. The first two tests compare the stored rows after the pages have acted, while the
 * demerge test relies on what the pages show. Within a test the steps build on each other: the
 * contract is made from the quotation saved just before, and that same contract is then cancelled.
 */
import { expect, test } from 'vitest'
import { createBackend, type Backend } from '../../../backend/backend'
import { typePeriods } from '../../../test/amc-periods'
import { openClient } from '../../../test/client'
import { Person } from '../../../test/person'
import { shownDate, today } from '@/kit/values/dates'

const promising = () => createBackend({ withProposals: false })
const idOf = (backend: Backend, table: string, status: string) => backend.row(table, { status }).id

test('creates a quotation and a contract, and cancels it, using only calls that the real server promises', async () => {
  const backend = promising()
  // Takes the last row at the moment of the call, so it may only be called once the page has
  // finished saving.
  const newest = (table: string) => backend.rows(table).at(-1)!
  const client = await openClient('/Quotation/Create?customer_Id=1&lift_id=3,5', { backend })
  const year = { 'No of Years': '1', 'AMC Start Date': '01-04-2026', 'Basic Value': '12000' }
  await (await typePeriods(client, year)).click('Save')
  await client.click('Next')
  await client.choose('Payment Frequency', 'Annual')
  await client.choose('Payment Term', 'In Advance')
  await client.choose('Tax %', '18')
  for (const step of ['Next', 'Next', 'Next', 'Submit']) await client.click(step)
  // Waits for the list to open before the row is read; otherwise `newest` could return a quotation
  // that was there before.
  await client.at('/Quotation')
  const quotation = newest('quotation_details')
  expect(quotation).toMatchObject({ status: 'Quotation Approved', lift_ids: [3, 5] })

  await client.goTo(`/Contract/FromQuotation/${quotation.id}`)
  for (const step of ['Next', 'Next', 'Next', 'Next', 'Submit']) await client.click(step)
  await client.at('/Contract')
  const contract = newest('contract_details')
  expect(contract).toMatchObject({ status: 'Contract Approved', quotation_detail_id: quotation.id })

  await client.goTo(`/Contract/View/${contract.id}?router_cancel_flag=1`)
  await client.click('Cancel Contract')
  const dialog = await client.beside('Reason for Cancellation')
  await client.choose('Reason for Cancellation', 'Price too high')
  // The button that opened the dialog has the same label, so this click is limited to the dialog.
  await dialog.click('Cancel Contract')
  await client.see('Status Updated Successfully')
  expect(newest('contract_details').status).toBe('Contract Cancelled')
  // Lift 3 comes from `lift_id=3,5` in the first address, so this shows that the cancellation
  // reaches the lifts too.
  expect(backend.row('lift', { id: 3 }).status).toBe('Cancelled')
})

test('changes a saved quotation and a saved contract, and approves a quotation', async () => {
  const backend = promising()
  const client = await openClient('/', { backend })
  for (const [page, table, status] of [
    ['Quotation', 'quotation_details', 'Quotation Resubmitted'],
    ['Contract', 'contract_details', 'Contract Resubmitted'],
  ] as const) {
    await client.goTo(`/${page}/Edit/${idOf(backend, table, status)}`)
    await client.click('Update')
    await client.at(`/${page}`)
  }

  // The number also contains the current year.
  const { id } = backend
    .rows('quotation_details')
    .find(({ quotation_no }) => /^KRV\/C-1101\/\d{4}\/3$/.test(String(quotation_no)))!
  await client.goTo(`/Quotation/Edit/${id}?approve_flag=true`)
  await client.click('Approve')
  await client.at('/Quotation')
  expect(backend.row('quotation_details', { id }).status).toBe('Quotation Approved')
})

test('requests and reviews a demerge', async () => {
  const backend = promising()
  const { id, lift_ids } = backend.row('contract_details', { contract_no: 'CN-1201' })
  const { lift_code } = backend.row('lift', { id: (lift_ids as number[])[0] })
  const client = await openClient(`/Contract/Demerge/${id}`, { backend })
  await client.click(`Demerge ${lift_code}`)
  await client.see('Reason For Demerge')
  await client.fill(`${lift_code}, Demerge Date`, shownDate(today()))
  await client.choose(`${lift_code}, Reason For Demerge`, 'Owner changed')
  // The page has a "Save" button as well. The dialog must be saved first, which raises the count
  // to "Details (1)", and only then the page.
  await new Person(document.querySelector('[role="dialog"]')!).click('Save')
  await client.see('Details (1)')
  await client.click('Save')
  await client.at('/Contract')
  await client.goTo(`/Contract/DemergeReview/${id}`)
  await client.see(String(lift_code))
  await client.click('Send for Approval')
  await client.see('If they have already been asked, they will be asked again.')
})
