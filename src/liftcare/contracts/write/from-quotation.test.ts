/*
 * Drives the pages that create and edit a contract against an in-memory backend, and checks both
 * the requests sent and the rows left behind. Most cases interrupt or disturb the first save, by a
 * failed request, a closed page or a contract changed meanwhile, and then look at what a second
 * attempt does. Quotations are picked by whether they merge contracts, because a merger adds a
 * warning that needs another press of Next.
 */
import { expect, test } from 'vitest'
import { createBackend, type Backend } from '../../../../backend/backend'
import { approvalRequest, signIn } from '../../../../backend/testing'
import { openClient } from '../../../../test/client'
import { eachRow, withChangedResponse } from '../../../../test/changed-response'
import { $api } from '@/frame/requests/http'

/**
 * The creation of a contract is a POST to this path with a slash at the end. Counting those
 * requests shows whether a contract was created, and how often.
 */
const HEAD = 'tapi/contract_details'
const CONTRACTS = 'contract_details'
const ENDING = 'tapi/updateContract/multiple'

/**
 * Reads the table on every call, so a second call shows the status after later saves. It relies on
 * new rows being added at the end.
 */
const newest = (backend: Backend) => backend.rows('contract_details').at(-1)!

/** Returns an approved quotation that merges contracts, or one that does not. */
function approved(backend: Backend, merges: boolean) {
  // A missing list and an empty one both mean that nothing is merged. The comparison with `merges`
  // comes after `> 0`, so the same test serves both kinds.
  const found = backend.rows('quotation_details').find(({ status, merger_contract_ids }) => {
    const merged = (merger_contract_ids as number[] | null) ?? []
    return status === 'Quotation Approved' && merged.length > 0 === merges
  })
  return found as { id: number; customer_id: number; lift_ids: number[]; merger_contract_ids: number[] }
}

/** Leaves the first step of a merger, which ends the previous contracts. */
async function endPrevious(client: Awaited<ReturnType<typeof openClient>>) {
  // The first press shows the warning and must not create anything yet. The second one confirms it
  // and starts the save.
  await client.click('Next')
  await client.see(
    'Continuing ends these contracts and their pending payments, even if the new one is rejected',
  )
  expect(client.sent('POST', `${HEAD}/`)).toHaveLength(0)
  await client.click('Next')
}

test('creates one contract from a quotation, and finishes an interrupted save on the next attempt', async () => {
  const backend = createBackend()
  const { id } = approved(backend, false)
  const client = await openClient(`/Contract/FromQuotation/${id}`, { backend })
  await client.see('Maintenance')
  // Closing the quotation is the last step of the first save, so at this failure the contract and
  // its id exist already.
  client.fail('PUT', `tapi/quotation_details/${id}`)
  await client.click('Next')
  await client.see('The contract is saved, but its quotation is still open.')
  await client.click('Next')
  await client.see('Payment Schedule')
  // Two presses, but one POST: the retry resumes after the creation. It also skips the check of
  // the quotation, which applies only while there is no contract id.
  expect(client.sent('POST', `${HEAD}/`)).toHaveLength(1)
  expect(client.sent('POST', 'tapi/multipleInsert/ContractAmcPeriod')).toHaveLength(1)
  expect(newest(backend)).toMatchObject({ quotation_detail_id: id, status: 'Contract Incomplete' })

  // A fresh page has no contract id to resume with and finds the quotation closed, so it refuses.
  const again = await openClient(`/Contract/FromQuotation/${id}`, { backend })
  await again.see('This quotation already has a contract.')

  const contract_detail_id = newest(backend).id
  // The periods were saved but the payment step was never left. The edit page therefore keeps the
  // lifts of the contract and takes the payment choices from the quotation.
  const reopened = await openClient(`/Contract/Edit/${contract_detail_id}`, { backend })
  await reopened.click('Update')
  await reopened.at('/Contract')
  const agreed = backend.row('payment_schedule', { quotation_detail_id: id })
  const { payment_frequency, payment_term_id, tax_id, total_value_with_tax } = agreed
  expect(backend.row('contract_payment_schedule', { contract_detail_id })).toMatchObject({
    payment_frequency,
    payment_term_id,
    tax_id,
    total_value_with_tax,
  })
})

test('keeps the agreed periods if the page was closed before they were saved with the contract', async () => {
  const backend = createBackend()
  const { id } = approved(backend, false)
  const client = await openClient(`/Contract/FromQuotation/${id}`, { backend })
  // The contract exists at this point, but without periods. The edit page then fills the lifts
  // from the quotation, with their instalments emptied.
  client.fail('POST', 'tapi/multipleInsert/ContractAmcPeriod')
  await client.click('Next')
  await client.see('The maintenance periods were not saved.')

  const contract_detail_id = newest(backend).id
  const later = await openClient(`/Contract/Edit/${contract_detail_id}`, { backend })
  await later.click('Update')
  await later.at('/Contract')
  // Keeps the rows that match every pair in `owner` and compares four columns, so different row
  // ids and owner columns in the two tables do not matter.
  const periods = (table: string, owner: object) =>
    backend
      .rows(table)
      .filter((row) => Object.entries(owner).every(([name, value]) => row[name] === value))
      .map(({ lift_id, start_date, end_date, basic_value }) => [lift_id, start_date, end_date, basic_value])
  const saved = periods('contract_amc_period', { contract_detail_id })
  expect(saved).toEqual(periods('amc_period', { quotation_detail_id: id }))
  // Two empty lists would be equal as well, so the comparison above needs this one.
  expect(saved).not.toEqual([])
})

test('has the terms of the quotation, also if the page was closed before the submission', async () => {
  const samples = createBackend()
  const [first, second] = samples
    .rows('quotation_details')
    .filter((row) => row.status === 'Quotation Approved')
  // Leaves the first entry of the terms in every quotation, so both quotations in this test lead
  // to the same expected wordings.
  const backend = withChangedResponse(samples, 'quotation_details_edit', ({ terms, ...answer }) => ({
    ...answer,
    terms: (terms as object[]).slice(0, 1),
  }))
  // Compares wordings and not ids, because the contract stores the ids of terms that belong to the
  // module 'Contract'. An id from another module would not be found here.
  const chosen = () =>
    (newest(backend).terms_and_condition_ids as number[]).map(
      (id) => backend.row('terms_and_conditions', { id, module: 'Contract' }).term,
    )
  const quoted = ['Payment within 30 days', 'Work on weekdays from 9 to 18']

  const client = await openClient(`/Contract/FromQuotation/${first!.id}`, { backend })
  // Waits for a text of each next step before pressing again, so that no press falls into a save
  // that is still running.
  for (const step of ['Payment Schedule', 'Visit Schedule', 'Scope Of Work', 'Taxes are extra']) {
    await client.click('Next')
    await client.see(step)
  }
  await client.click('Submit')
  await client.at('/Contract')
  expect(chosen()).toEqual(quoted)

  // This page is left after the first step. The draft has no terms of its own, and the edit page
  // has to take them from the quotation.
  const closed = await openClient(`/Contract/FromQuotation/${second!.id}`, { backend })
  await closed.click('Next')
  await closed.see('Payment Schedule')
  const later = await openClient(`/Contract/Edit/${newest(backend).id}?flag=true`, { backend })
  for (const step of ['Deposit Type', 'Taxes are extra']) {
    await later.click('Next')
    await later.see(step)
  }
  // Clears each quoted term and later selects it again. In between, the page must not say that the
  // contract keeps its terms, because this draft has none saved.
  for (const term of quoted) await later.click(term)
  expect(later.reads('the contract keeps the ones that it has')).toBe(false)
  for (const term of quoted) await later.click(term)
  await later.click('Update')
  await later.at('/Contract')
  expect(chosen()).toEqual(quoted)
})

test('calculates the payments if the quotation has no instalments', async () => {
  const samples = createBackend()
  const { id } = approved(samples, false)
  // Without both fields the quotation brings no instalments, so those that the payment step saves
  // must have been calculated by the page.
  const none = { payment_details: null, consolidate_payment: null }
  const backend = withChangedResponse(samples, 'quotation_details_edit', (answer) => ({ ...answer, ...none }))
  const client = await openClient(`/Contract/FromQuotation/${id}`, { backend })
  await client.click('Next')
  await client.see('Payment Schedule')
  await client.click('Next')
  await client.see('Payment Details saved successfully')
})

test('includes a visit on the last day if the quotation was not changed', async () => {
  const backend = createBackend()
  const { id } = approved(backend, false)
  // The id is left out because the remaining columns serve as a pattern for new rows.
  const { id: _, ...visit } = backend.row('quotation_visit_schedule', { quotation_detail_id: id })
  const { lift_id, start_date, end_date } = visit as Record<string, unknown>
  const { id: rare } = backend.row('schedule_visit_mstr', { visit: 'Quarterly' })
  const { policy_id } = backend.row('scope_of_work', { lift_id })
  // The number of days from the first to the last day, so that start plus `amc_date_add` is
  // exactly the end date. From 2026-04-01 to 2027-03-31 this is 364.
  const amc_date_add = (Date.parse(String(end_date)) - Date.parse(String(start_date))) / 86_400_000
  backend.insert('ticket_definition', { ...visit, policy_id, frequency_ids: [rare], amc_date_add })
  backend.insert('quotation_visit_schedule', { ...visit, frequency_id: rare })
  const client = await openClient(`/Contract/FromQuotation/${id}`, { backend })
  await client.see('Maintenance')
  await client.click('Next')
  await client.see('Payment Schedule')
  // Exactly one quarterly visit is expected, on the end date. An empty list would mean that the
  // last day was cut off.
  const planned = backend.rows('visit_frequency').filter(({ frequency }) => frequency === rare)
  expect(planned.map((row) => row.start_date)).toEqual([end_date])
})

// Discarding undoes the first save on three sides: the contract stays as a rejected row, the
// quotation is approved again, and its lifts return to 'Quotation Created'.
test('discards a contract that was begun from the wrong quotation', async () => {
  const backend = createBackend()
  const { id, lift_ids } = approved(backend, false)
  const client = await openClient(`/Contract/FromQuotation/${id}`, { backend })
  await client.see('Maintenance')
  await client.click('Next')
  await client.see('Payment Schedule')
  const contract = newest(backend)
  await client.goTo(`/Contract/Edit/${contract.id}`)
  await client.click('Discard')
  // The first press opens a question, and the button beside its text confirms.
  await (await client.beside('Its quotation is then open again')).click('Discard')
  await client.at('/Contract')
  expect(newest(backend)).toMatchObject({ id: contract.id, status: 'Contract Rejected' })
  expect(backend.row('quotation_details', { id }).status).toBe('Quotation Approved')
  for (const lift of lift_ids as number[])
    expect(backend.row('lift', { id: lift }).status).toBe('Quotation Created')
})

test('continues an interrupted contract from its quotation', async () => {
  const backend = createBackend()
  const { id } = approved(backend, true)
  const client = await openClient(`/Contract/FromQuotation/${id}`, { backend })
  await client.see('Maintenance')
  // Ending the previous contracts comes after the creation and before the quotation is closed. The
  // failure leaves a draft whose quotation is still approved.
  client.fail('PUT', ENDING)
  await endPrevious(client)
  await client.see('but the previous ones are still in force')
  const contract = newest(backend)

  // The edit page refuses such a draft, because the contracts it replaces may still be in force,
  // and sends the user back to the quotation.
  const change = await openClient(`/Contract/Edit/${contract.id}`, { backend })
  await change.see('This contract is not complete yet.')
  const later = await openClient(`/Contract/FromQuotation/${id}`, { backend })
  await later.see('Maintenance')
  await endPrevious(later)
  await later.see('Payment Schedule')
  // The same id shows that the second page continued the draft and did not create another
  // contract.
  expect(newest(backend)).toMatchObject({ id: contract.id, quotation_detail_id: id })
  expect(backend.row('contract_details', { new_contract_id: contract.id }).status).toBe('Merged with O/S')
})

test('does not replace a contract that has a request waiting for approval', async () => {
  const backend = createBackend()
  const quotation = approved(backend, true)
  const [id] = quotation.merger_contract_ids
  const { contract_no, lift_ids } = backend.row('contract_details', { id })
  const client = await openClient(`/Contract/FromQuotation/${quotation.id}`, { backend })
  await client.see('Maintenance')
  // The request is made after the page has loaded, so the refusal depends on a check at the moment
  // of saving.
  const contract_details = { new_demerged_ids: [(lift_ids as number[])[0]] }
  await $api.put(`contract_details/${id}`, { contract_details })
  const manager = await signIn('Manager', 'acme', backend)
  const request = approvalRequest(backend, 'Contract', id!, 'Manager')
  // With a request really waiting for the manager, the page refuses outright, unlike the next
  // test, where a second press continues.
  await manager('POST', '/tapi/approval_process__multiple_insert', request)
  await client.click('Next')
  await client.see(`${contract_no}: Lifts of this contract are waiting to be demerged.`)
  expect(client.sent('POST', `${HEAD}/`)).toHaveLength(0)
})

test('asks once before it replaces a contract whose lifts may still be waiting to be demerged', async () => {
  const backend = createBackend({ withProposals: false })
  const quotation = approved(backend, true)
  const [id] = quotation.merger_contract_ids
  const { contract_no, lift_ids, ...contract } = backend.row('contract_details', { id })
  const new_demerged_ids = [(lift_ids as number[])[0]]
  // Adds a row with the same contract number and lifts that marks one lift as leaving. No approver
  // is asked here, so the page can say only that the lifts may be waiting.
  backend.insert('contract_details', { ...contract, contract_no, lift_ids, new_demerged_ids })
  const client = await openClient(`/Contract/FromQuotation/${quotation.id}`, { backend })
  await client.click('Next')
  await client.see(`${contract_no}: Lifts of this contract may still be waiting to be demerged.`)
  expect(client.sent('POST', `${HEAD}/`)).toHaveLength(0)
  // The same question does not stop the save twice.
  await client.click('Next')
  await client.see('Payment Schedule')
  expect(backend.row('contract_details', { id }).status).toBe('Merged with O/S')
})

test('asks once before it renews a contract for a lift that was demerged after the quotation', async () => {
  const backend = createBackend()
  const quotation = backend
    .rows('quotation_details')
    .find(({ renewal_contract_ids: renewed }) => (renewed as number[] | null)?.length)!
  const [id] = quotation.renewal_contract_ids as number[]
  const [leaver] = quotation.lift_ids as number[]
  // The copy lists the lift as demerged while the quotation still includes it. The page names the
  // lift and leaves the decision to the user.
  backend.insert('contract_details', { ...backend.row('contract_details', { id }), demerged_ids: [leaver] })
  const client = await openClient(`/Contract/FromQuotation/${quotation.id}`, { backend })
  await client.click('Next')
  const { lift_code } = backend.row('lift', { id: leaver })
  await client.see(`Demerged, but still in this renewal: ${lift_code}. Press again to continue.`)
  expect(client.sent('POST', `${HEAD}/`)).toHaveLength(0)
  await client.click('Next')
  await client.see('Payment Schedule')
  // A renewal ends the old contract as 'Contract Renewed', where a merger gives 'Merged with O/S'.
  expect(backend.row('contract_details', { id }).status).toBe('Contract Renewed')
})

test('creates no contract for a lift that has received another one since the quotation', async () => {
  const samples = createBackend()
  const { id, lift_ids, customer_id } = approved(samples, false)
  const facts = { contract_no: 'CN-77', status: 'Contract Generated' }
  // Lift 1 counts as demerged from CN-77, although the answer below still places it under that
  // contract.
  const contract = { ...facts, customer_id, lift_ids, demerged_ids: [1] }
  const { id: contract_id } = samples.insert('contract_details', {
    ...samples.rows(CONTRACTS)[0],
    ...contract,
  })
  const backend = withChangedResponse(samples, 'getLiftData/for_merge', ({ data }) => {
    const [lift] = data as object[]
    const covered = { ...lift, lift_code: 'L-7', contract_id, contract_no: 'CN-77' }
    return { data: [covered, { ...covered, id: 1, lift_code: 'L-8' }] }
  })
  const client = await openClient(`/Contract/FromQuotation/${id}`, { backend })
  await client.click('Next')
  // The full stop directly after L-7 matters: L-8 is demerged from the contract and must not be
  // listed.
  await client.see('Already under another contract: L-7 (CN-77).')
  expect(client.sent('POST', `${HEAD}/`)).toHaveLength(0)
})

// The columns are the status of the first merged contract, the ending of its replacement's status,
// and whether it is ended again. `cancel_flag` is true in all four cases, so the flag alone must
// not decide.
test.each([
  ['leaves a cancelled contract as it is', 'Contract Cancelled', '', false],
  ['leaves a contract as it is that another one has replaced', 'Merged with O/S', 'Contract Approved', false],
  ['replaces a contract again after its first replacement was rejected', 'Merged with O/S', 'Rejected', true],
  ['replaces a contract whose cancellation was rejected', 'Contract Generated', '', true],
])('%s', async (_, status, replacement, ends) => {
  const samples = createBackend()
  const { id, merger_contract_ids } = approved(samples, true)
  const [changed, other] = merger_contract_ids
  // An empty `replacement` finds no row, which leaves `new_contract_id` undefined. 'Rejected'
  // matches a status such as 'Contract Rejected'.
  const next = samples.rows(CONTRACTS).find((row) => replacement && String(row.status).endsWith(replacement))
  const backend = withChangedResponse(
    samples,
    'contract_details_edit',
    eachRow((row) =>
      row.id === changed ? { ...row, status, new_contract_id: next?.id, cancel_flag: true } : row,
    ),
  )
  const client = await openClient(`/Contract/FromQuotation/${id}`, { backend })
  await endPrevious(client)
  await expect.poll(() => client.sent('PUT', ENDING)).toHaveLength(1)
  const { contract_params } = client.sent('PUT', ENDING)[0]!.body as { contract_params: { id: number }[] }
  // The second contract is unchanged and must be ended in every case, so leaving out the first
  // does not stop the rest.
  expect(contract_params.map((row) => row.id)).toEqual(ends ? [changed, other] : [other])
})

test.each(['change_customer_ids', 'change_customer_contract_ids'])(
  'reports a change of customer when the quotation names its contracts in %s',
  async (name) => {
    const samples = createBackend()
    const { id } = approved(samples, true)
    const backend = withChangedResponse(
      samples,
      'quotation_details_edit',
      eachRow(({ change_customer_contract_ids: _, ...quotation }) => ({ ...quotation, [name]: [1] })),
    )
    const client = await openClient(`/Contract/FromQuotation/${id}`, { backend })
    await endPrevious(client)
    await client.see('Payment Schedule')
    // The flag travels in the query, so it is compared as text.
    const [request] = client.sent('GET', 'tapi/delete_pending/payments_on_merger')
    expect(request!.query.get('change_flag')).toBe('true')
  },
)
