/*
 * Exercises the page for a saved quotation in its two roles: authors change it and ask for
 * approval, approvers decide on it. Sample quotations from the test server are opened by id, and
 * the address flags determine the role. Where several people act in turn, the `backend` of one
 * client is handed to the next, so that the second person finds what the first has stored. The
 * tests compare the requests sent, the buttons offered and the status stored afterwards.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { Person } from '../../../../test/person'
import { $api } from '@/frame/requests/http'
import { fixtwo_Values_amt } from '@/kit/values/amounts'
import { readQuotationRecord } from '../stored-quotation'

type Client = Awaited<ReturnType<typeof openClient>>

/** The ids of sample quotations. The first two are waiting for the manager and the administrator. */
const [WAITING, HALF_APPROVED, RESUBMITTED] = [2, 3, 7]
const SET = (name: string) => `tapi/multipleInsert/${name}`
const HEAD = (id: number) => `tapi/quotation_details/${id}`
/**
 * Asking the approvers shows up as a request to this path, so its count tells how often they were
 * asked.
 */
const ROWS = 'tapi/approval_process__multiple_insert'

/**
 * The text has to appear before the dialog is looked up, because the query runs once and expects
 * to find it. The returned person acts on the dialog element, while the client still acts on the
 * whole page.
 */
async function openPeriods(client: Client) {
  await client.click('Edit AMC Details')
  await client.see('For all lifts')
  return new Person(document.querySelector('[role="dialog"]')!)
}
/**
 * Reads the record with the reader of the application instead of relying on what the page
 * displays.
 */
const statusOf = async (id: number) => (await readQuotationRecord(id)).status

test('creates the next version after a change, and asks for approval once', async () => {
  const client = await openClient(`/Quotation/Edit/${RESUBMITTED}`)
  const dialog = await openPeriods(client)
  // Nothing is due yet, so the press sends no periods and the dialog stays open for the change
  // that follows.
  await dialog.click('Save')
  await client.see('No changes were made')
  expect(client.sent('POST', SET('AmcPeriod'))).toHaveLength(0)

  await dialog.fill('L-419, Basic Value', '48000')
  await dialog.click('Save')
  await client.see('AMC saved successfully')
  const [periods] = client.sent('POST', SET('AmcPeriod'))
  // The stored version is 1, so the changed periods are written as version 2. The visits did not
  // change and are not sent at all.
  expect(periods!.body).toMatchObject({ creation_flag: 'false', nextVersion: 2 })
  expect(client.sent('POST', SET('VisitSchedule'))).toHaveLength(0)
  expect(client.sent('POST', ROWS)).toHaveLength(1)

  await client.click('Update')
  await client.at('/Quotation')
  // The dialog has already saved the periods and asked the approvers. Update must not do either
  // again; it only refreshes the status, which accounts for the second request to that path.
  expect(client.sent('POST', SET('AmcPeriod'))).toHaveLength(1)
  expect(client.sent('POST', ROWS)).toHaveLength(1)
  expect(client.sent('GET', 'tapi/update_quotation_status/')).toHaveLength(2)
})

test('focuses an added period', async () => {
  const client = await openClient(`/Quotation/Edit/${RESUBMITTED}`)
  const dialog = await openPeriods(client)
  const add = document.querySelector<HTMLElement>('[aria-label^="Add period"], [title^="Add period"]')!
  // Focus starts on the button, so the test proves that adding a period moves it on to the new
  // line.
  add.focus()
  await dialog.click('Add period L-419')
  const line = () => document.activeElement!.closest<HTMLElement>('[data-line]')?.dataset.line
  // Polled, because the new line only takes the focus once it has been rendered.
  await expect.poll(line).toBe('2')
})

test('saves the instalments with a new price, because the approvers may decide in the inbox', async () => {
  const client = await openClient(`/Quotation/Edit/${RESUBMITTED}`)
  const dialog = await openPeriods(client)
  await dialog.fill('L-419, Basic Value', '48000')
  await dialog.click('Save')
  await client.see('AMC saved successfully')
  const [payments] = client.sent('POST', SET('PaymentDetails'))
  const { payment_detail_bulk: paid } = payments!.body as { payment_detail_bulk: { basic_value: number }[] }
  // L-419 now costs 48000, and the remaining 39,600 belongs to the rest of the quotation. The
  // instalments must add up to the new price although Update has not been pressed.
  expect(paid.reduce((sum, { basic_value }) => sum + basic_value, 0)).toBe(39_600 + 48_000)
  void client.goTo('/Quotation')
  await client.at('/Quotation')
})

test('shows approvers what a quotation cost before it was corrected', async () => {
  const client = await openClient(`/Quotation/Edit/${RESUBMITTED}`, { as: 'technician' })
  const { backend } = client
  // Read before the change, since the approver is to see the earlier total and not the corrected
  // one.
  const agreed = backend.row('payment_schedule', { quotation_detail_id: RESUBMITTED })
  const dialog = await openPeriods(client)
  await dialog.fill('L-419, Basic Value', '48000')
  await dialog.click('Save')
  await client.see('AMC saved successfully')
  await client.click('Update')
  await client.see('Payment Details saved successfully. The quotation is now under "Pending".')
  await client.at('/Quotation')
  // The manager works on the same backend and therefore opens the version the technician has just
  // saved.
  const approver = await openClient(`/Quotation/Edit/${RESUBMITTED}?approve_flag=true`, {
    as: 'manager',
    backend,
  })
  const before = fixtwo_Values_amt(agreed.total_value_with_tax)
  await approver.see(`Before the last change: ${before} with tax`)
})

test('keeps a quotation in its entity if someone corrects it while working in another one', async () => {
  const backend = createBackend()
  const quotation = backend.row('quotation_details', { id: RESUBMITTED })
  // The row keeps its id and only moves to entity 2, which is not the one the user works in. The
  // request must carry the entity of the record, not that of the session.
  backend.insert('quotation_details', { ...quotation, entity_id: 2 })
  const client = await openClient(`/Quotation/Edit/${RESUBMITTED}`, { backend })
  await client.click('Update')
  await client.at('/Quotation')
  expect(client.sent('PUT', HEAD(RESUBMITTED))[0]!.body).toMatchObject({
    quotation_details: { entity_id: 2 },
  })
})

test('only saves what is missing when an interrupted update is repeated', async () => {
  const client = await openClient(`/Quotation/Edit/${RESUBMITTED}`)
  await client.see('Update')
  // Update saves the payments before the quotation itself, so at this failure the payments are
  // already stored.
  client.fail('PUT', HEAD(RESUBMITTED))
  await client.click('Update')
  await client.see('The quotation itself was not saved.')
  await client.click('Update')
  await client.at('/Quotation')
  // The second press resumes at the step that failed. The payments are therefore sent once, the
  // quotation twice.
  expect(client.sent('POST', 'tapi/payment_schedule')).toHaveLength(1)
  expect(client.sent('PUT', HEAD(RESUBMITTED))).toHaveLength(2)
})

test.each([
  ['before the first save', 2],
  ['after a save of one’s own', 3],
])('does not overwrite a version that someone else has saved %s', async (_, nextVersion) => {
  const client = await openClient(`/Quotation/Edit/${RESUBMITTED}`)
  await client.see('Update')
  // The stored version is 1. A save of one's own makes it 2, so the other person's save then has
  // to be version 3; without one it is version 2.
  if (nextVersion === 3) {
    const dialog = await openPeriods(client)
    await dialog.fill('L-419, Basic Value', '48000')
    await dialog.click('Save')
    await client.see('AMC saved successfully')
  }
  // Sent past the page, which therefore knows nothing of the new version until it checks on
  // Update.
  await $api.post('multipleInsertConsolidate', {
    consolidate_payment_bulk: [],
    quotation_detail_id: RESUBMITTED,
    nextVersion,
  })
  await client.click('Update')
  await client.see('Someone else has changed this in the meantime')
  expect(client.offers('Load again')).toBe(true)
  // The check comes before the writing steps, so the quotation of the other person is left as it
  // is.
  expect(client.sent('PUT', HEAD(RESUBMITTED))).toHaveLength(0)
})

test('lets approvers decide one after the other', async () => {
  const first = await openClient(`/Quotation/Edit/${WAITING}?approve_flag=true`, { as: 'manager' })
  await first.click('Approve')
  await first.at('/Quotation')
  // One approval of two leaves the status unchanged. Only the second one turns it into "Quotation
  // Approved".
  expect(await statusOf(WAITING)).toBe('Quotation Generated')
  const second = await openClient(`/Quotation/Edit/${WAITING}?approve_flag=true`, { backend: first.backend })
  await second.click('Approve')
  await second.at('/Quotation')
  expect(await statusOf(WAITING)).toBe('Quotation Approved')
})

test('makes the decision page read-only after a decision, but still lets authors edit the quotation', async () => {
  const link = `/Quotation/Edit/${HALF_APPROVED}`
  const client = await openClient(`${link}?approve_flag=true`)
  await client.click('Approve')
  await client.at('/Quotation')
  // The approver's turn is over, so the decision page offers neither button. The address without
  // the flag opens the same quotation for editing.
  await client.goTo(`${link}?approve_flag=true`)
  await client.see('Maintenance')
  expect([client.offers('Approve'), client.offers('Update')]).toEqual([false, false])
  await client.goTo('/Quotation')
  await client.goTo(link)
  await client.see('Update')
})

test('sends a quotation back, and rejects one with a reason', async () => {
  const client = await openClient('/approval_inbox', { as: 'manager' })
  const { quotation_no } = client.backend.row('quotation_details', { id: WAITING })
  await client.click(`Approve ${String(quotation_no)}`)
  await client.click('Resubmit')
  await client.fill('What has to be corrected', 'Two lifts are missing')
  // Two buttons are now called "Resubmit": one opened the question, the other confirms it. The
  // second is found by its place beside the reason.
  await (await client.beside('What has to be corrected')).click('Resubmit')
  await client.at('/approval_inbox')
  expect(await statusOf(WAITING)).toBe('Quotation Resubmitted')
  await client.goTo(`/Quotation/Edit/${WAITING}`)
  await client.see('Two lifts are missing')

  const next = await openClient(`/Quotation/Edit/${HALF_APPROVED}?approve_flag=true`, {
    backend: client.backend,
  })
  await next.click('Reject')
  await next.fill('Please enter reason for Rejection', 'Too cheap')
  await (await next.beside('Please enter reason')).click('Reject')
  await next.at('/Quotation')
  // The quotation can be put more than once while a decision is saved, so the last request is the
  // one examined.
  expect(next.sent('PUT', HEAD(HALF_APPROVED)).at(-1)!.body).toMatchObject({
    quotation_details: { status: 'Quotation Rejected', reason_for_rejection: 'Too cheap' },
  })
})

test('lets approvers decide after they have viewed a lift', async () => {
  const client = await openClient(`/Quotation/Edit/${WAITING}?flag=true`, { as: 'manager' })
  await client.see('Scope Of Work')
  await client.see('L-412')
  expect([client.offers('Approve'), client.offers('Update')]).toEqual([true, false])
  // The address was opened without `approve_flag`. The page adds it by itself when it is the
  // user's turn to decide.
  await client.at(`/Quotation/Edit/${WAITING}?flag=true&approve_flag=true`)
  await client.click('Approve')
  await client.at('/Quotation')
  await client.see('Approved Successfully')
  await client.goTo(`/Quotation/Edit/${WAITING}?flag=true&approve_flag=true`)
  await client.see('Scope Of Work')
  expect([client.offers('Approve'), client.offers('Update')]).toEqual([false, false])

  const author = await openClient(`/Quotation/Edit/${WAITING}?flag=true&approve_flag=false`, {
    as: 'manager',
  })
  await author.see('L-412')
  // With the flag set to false the same role gets the author's view, even though a decision is
  // pending.
  expect([author.offers('Approve'), author.offers('Update')]).toEqual([false, true])
})

test('keeps a tax and a payment term that are no longer in use', async () => {
  // Opened only to have a backend on which the tax and the payment term can be withdrawn before
  // the quotation page loads its lists.
  const before = await openClient('/lift')
  const { payment_schedule } = (
    await $api.get<{ payment_schedule: { tax_id: number; payment_term_id: number } }>(
      `quotation_details_edit?quotation_detail_id=${RESUBMITTED}&version=0`,
    )
  ).data
  const { tax_id, payment_term_id } = payment_schedule
  await $api.put(`tax_mstr/${tax_id}/inactivate`)
  await $api.put(`payment_term_mstr/${payment_term_id}/inactivate`)
  const client = await openClient(`/Quotation/Edit/${RESUBMITTED}`, { backend: before.backend })
  await client.click('Update')
  await client.at('/Quotation')
  // The lists may no longer offer the two entries, yet saving must keep their ids rather than drop
  // or replace them.
  expect(client.sent('POST', 'tapi/payment_schedule')[0]!.body).toMatchObject({
    payment_schedule: { tax_id, payment_term_id },
  })
})
