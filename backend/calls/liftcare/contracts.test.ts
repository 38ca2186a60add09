/*
 * Takes contracts from draft through approval to cancellation or demerge by sending calls as an
 * administrator, a manager and a technician. Most tests share one backend, so what one of them
 * changes stays changed for those after it, and they pick their rows by state instead of by a
 * fixed id. Tests that move the clock or change the payment terms create a backend of their own.
 * Results are checked both in the answers and in the stored rows.
 */
import { describe, expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { approvalRequest, decisionOn, signIn, type Answer } from '../../testing'

type Caller = Awaited<ReturnType<typeof signIn>>

const backend = createBackend()
/**
 * The callers come in the order of the roles: first the administrator, then the manager, then the
 * technician. The expected refusals below depend on it.
 */
const [asha, vikram, imran] = (await Promise.all(
  ['Administrator', 'Manager', 'Technician'].map((role) => signIn(role, 'acme', backend)),
)) as [Caller, Caller, Caller]
const rows = (answer: Answer) => answer.body.data as Row[]
/**
 * Values are compared as text, so an id matches whether it is held as a number or as a string. All
 * the given fields must match.
 */
const find = (table: string, fields: object) =>
  backend
    .rows(table)
    .filter((row) => Object.entries(fields).every(([name, value]) => String(row[name]) === String(value)))
/**
 * Reads the row at the time of the call, so use it again after each change instead of keeping an
 * earlier result.
 */
const stored = (id: number) => find('contract_details', { id })[0]!
const statusOf = (lift: unknown) => find('lift', { id: lift })[0]!.status
const change = (call: Caller, id: number, contract_details: object) =>
  call('PUT', `/tapi/contract_details/${id}`, { contract_details })

/** Creates a contract for two lifts without one, and does not send it for approval. */
async function draft(maker: Caller, fields: object = {}) {
  // Only approved lifts with a customer will do. Taking them from the end means that a second
  // draft finds other lifts once the first ones have gone live.
  const free = find('lift', { status: 'Approved' }).filter((row) => row.customer_id)
  const lift_ids = free.slice(-2).map((row) => row.id)
  const { customer_id } = free.at(-1)!
  // The extra fields come last, so a test can override the status or add a quotation.
  const header = { customer_id, lift_ids, status: 'Contract Incomplete', ...fields }
  const answer = await maker('POST', '/tapi/contract_details', { contract_details: header })
  const { id } = answer.body.data as Row
  // The second call ties the lifts to the contract: one period of 1200 for each lift, and the
  // start and end dates of the year.
  const days = { amc_start_date: '2026-01-01 00:00:00', amc_end_date: '2026-12-31 00:00:00' }
  await maker('POST', '/tapi/multipleInsert/ContractAmcPeriod', {
    amc_period_bulk: lift_ids.map((lift_id) => ({ contract_detail_id: id, lift_id, basic_value: 1200 })),
    lift_details: lift_ids.map((lift) => ({ id: lift, contract_id: id, ...days })),
    contract_detail_id: id,
  })
  return { id, lift_ids }
}

const open = (call: Caller, id: number) => {
  // Callers from a test's own backend are not in this map, so they count as administrators.
  const role = new Map([
    [vikram, 'Manager'],
    [imran, 'Technician'],
  ]).get(call)
  const request = approvalRequest(backend, 'Contract', id, role ?? 'Administrator')
  return call('POST', '/tapi/approval_process__multiple_insert', request)
}
/** Updates a contract from its approval rows. */
const settle = (id: number) => asha('GET', `/tapi/update_contract_status?contract_id=${id}`)
const decide = (call: Caller, id: number, approved_status: string) =>
  call('PUT', '/tapi/approval_process_multiple_update', decisionOn(backend, 'Contract', id, approved_status))

/** Returns an approved sample contract with this number of lifts. */
const running = (lifts: number) =>
  find('contract_details', { status: 'Contract Approved' }).find(
    (row) => (row.lift_ids as number[]).length === lifts && !row.cancel_flag && !row.demerger_flag,
  )!

describe('contracts', () => {
  test('set their lifts live and plan their visits once they are approved', async () => {
    const { id, lift_ids } = await draft(vikram)
    // The number is built from the id, so contract 12 would be CN-2012.
    expect(stored(id)).toMatchObject({ contract_no: `CN-${2000 + id}`, version: 1 })
    // The client sends a contract as approved if it found no approval levels.
    await change(vikram, id, { status: 'Contract Approved' })
    // Approval is still outstanding, so the status sent by the client is not taken over and the
    // contract waits as generated.
    expect(stored(id).status).toBe('Contract Generated')
    await open(vikram, id)
    const waiting = rows(await asha('GET', '/tapi/get_to_be_approved_contract?active=true'))
    expect(waiting.find((row) => row.id === id)).toMatchObject({ status: 'Contract Generated' })
    // Three days ahead, counted in milliseconds and cut to the day in UTC, so the visit lies in
    // the future.
    const start_date = new Date(Date.now() + 3 * 86_400_000).toISOString().slice(0, 10)
    const visit = { contract_id: id, lift_id: lift_ids[0], start_date, visit_no: 1 }
    await vikram('POST', '/tapi/multipleInsert/visitFrequency', {
      visit_frequency_bulk: [visit],
      contract_id: id,
    })
    // Counts the visits scheduled for the first lift, the only one that gets a visit frequency
    // here.
    const planned = async () =>
      rows(await asha('GET', `/tapi/get_scheduledtkts_data?lift_code_id=${lift_ids[0]}`)).length
    // The frequency is stored by now, but an unapproved contract must not lead to visits.
    expect(await planned()).toBe(0)
    await decide(asha, id, 'Approved')
    expect(stored(id).status).toBe('Contract Approved')
    expect(lift_ids.map(statusOf)).toEqual(['Live', 'Live'])
    // Read twice on purpose: the second read must not plan the same visit again.
    expect([await planned(), await planned()]).toEqual([1, 1])
  })

  test('let their creator mark the quotation and replace earlier contracts', async () => {
    // Needs a quotation that merges at least one earlier contract, because that contract is marked
    // as replaced below.
    const quotation = find('quotation_details', { status: 'Quotation Approved' }).find(
      ({ merger_contract_ids }) => (merger_contract_ids as number[] | null)?.length,
    )!
    const [earlier] = quotation.merger_contract_ids as [number]
    const mark = () =>
      imran('PUT', `/tapi/quotation_details/${quotation.id}`, {
        quotation_details: { status: 'Contract Created' },
      })
    // Refused at first, because the technician has not yet made a contract from this quotation.
    // The same call succeeds at the end.
    expect((await mark()).status).toBe(403)
    const { customer_id, lift_ids } = quotation
    const contract_details = { quotation_detail_id: quotation.id, customer_id, lift_ids }
    const made = await imran('POST', '/tapi/contract_details', { contract_details })
    const new_contract_id = (made.body.data as Row).id
    const contract_params = [{ id: earlier, status: 'Merged with O/S', new_contract_id }]
    // Works without the right to edit the earlier contract: the technician created the newer one,
    // and its approved quotation lists the earlier one.
    expect((await imran('PUT', '/tapi/updateContract/multiple', { contract_params })).status).toBe(200)
    expect((await mark()).status).toBe(200)
  })

  test('leave their quotation as it is when they are rejected, because the client releases it', async () => {
    const [quotation] = find('quotation_details', { status: 'Quotation Approved' })
    // The technician makes the contract, so that the manager can decide on it.
    const { id } = await draft(imran, { quotation_detail_id: quotation!.id })
    await asha('PUT', `/tapi/quotation_details/${quotation!.id}`, {
      quotation_details: { status: 'Contract Created' },
    })
    await change(vikram, id, { status: 'Contract Generated' })
    await open(imran, id)
    await decide(vikram, id, 'Rejected')
    // Settles once more after the rejection, to show that this does not touch the quotation
    // either.
    await settle(id)
    expect(stored(id).status).toBe('Contract Rejected')
    // The quotation still carries the status that the client gave it, although its contract was
    // rejected.
    expect(find('quotation_details', { id: quotation!.id })[0]!.status).toBe('Contract Created')
  })

  test('are cancelled only after approval, and lose the payments that are due later', async () => {
    const { id, lift_ids } = running(2)
    const paymentDays = () =>
      find('contract_consolidate_payment', { contract_detail_id: id }).map((row) => String(row.payment_date))
    // Kept from before the cancellation, to compare with the days that remain.
    const days = paymentDays()
    // The middle one of the sorted days, so that payments lie on both sides: of 12 days it is the
    // seventh. Sorting a copy leaves days in its own order, on which the comparison below depends.
    const cancellation_date = days.toSorted()[Math.floor(days.length / 2)]!
    const cancel = { cancel_flag: true, reason_for_cancel: 1, cancellation_date }
    // The manager may not ask for a cancellation, but decides on one further down.
    expect((await change(vikram, id, cancel)).status).toBe(403)
    await change(asha, id, cancel)
    // Asking is not enough: without an approval the contract cannot be set to cancelled, even by
    // an administrator.
    expect((await change(asha, id, { status: 'Contract Cancelled' })).status).toBe(422)
    // Lifts can be put down for a demerge while the cancellation is pending. The list is emptied
    // again so that the later steps deal with the cancellation alone.
    expect((await change(asha, id, { new_demerged_ids: lift_ids })).status).toBe(200)
    await change(asha, id, { new_demerged_ids: [] })

    await open(imran, id)
    await decide(vikram, id, 'Rejected')
    // A rejected cancellation leaves the contract running, and the flag still shows that it was
    // asked for.
    expect(stored(id)).toMatchObject({ status: 'Contract Approved', cancel_flag: true })

    await change(asha, id, cancel)
    // No separate decision follows, so the administrator's own request has to be enough once the
    // contract is settled.
    await open(asha, id)
    await settle(id)
    await change(asha, id, { status: 'Contract Cancelled' })
    // A receipt has a row for each open bill, even if nothing is left for it.
    const { id: receipt_id } = backend.insert('receipt', { contract_id: id, status: 'Approved' })
    // The zero is booked on the last payment day. If dropPayments took this row for a payment,
    // that day would survive and the comparison below would fail.
    const unpaid = { contract_details_id: id, payment_date: days.at(-1), allocated_amount: 0 }
    backend.insert('receipt_bill_allocation', { ...unpaid, receipt_id })
    await asha('GET', `/tapi/delete_pending/payments?contract_id=${id}`)
    const of = `table_name=contract_details&table_id=${id}`
    await asha('GET', `/tapi/updateStatus/forLift?status=Cancelled&${of}`)
    // Settling again must not turn the cancelled contract back into an approved one.
    await settle(id)
    expect(stored(id).status).toBe('Contract Cancelled')
    expect((lift_ids as number[]).map(statusOf)).toEqual(['Cancelled', 'Cancelled'])
    const left = paymentDays()
    // A payment due on the cancellation day itself is kept, because removal starts the day after.
    expect(left).toEqual(days.filter((day) => day <= cancellation_date))
    // Makes sure that the comparison had something to show: some payments are left and some are
    // gone.
    expect([0, days.length]).not.toContain(left.length)
  })

  test('keep the remaining lifts after a demerge, and the payments of earlier versions', async () => {
    const contract = find('contract_details', { demerger_flag: true })[0]!
    const { id, new_demerged_ids: leaving } = contract as Row & { new_demerged_ids: number[] }
    // Version 0 reads the contract as it is now, and other numbers read a former version.
    const read = async (version = 0) =>
      (await asha('GET', `/tapi/contract_details_edit?contract_detail_id=${id}&version=${version}`))
        .body as unknown as Record<'payment_details' | 'consolidate_payment', Row[]> & {
        payment_schedule: Row
        data: Row
      }
    // The state before the demerge, which version 1 must still return afterwards.
    const { payment_schedule, payment_details: before, consolidate_payment } = await read()
    const total = async () => {
      const [listed] = rows(await asha('GET', `/tapi/get_approved_contract?active=true&contract_no_id=${id}`))
      return listed!.total_amount
    }
    const inAll = (payments: Row[]) => payments.reduce((sum, row) => sum + Number(row.total_value), 0)
    // The listed total must agree with the sum of the payments per lift, both here and after the
    // lifts have left.
    expect(await total()).toBe(inAll((await read()).payment_details))
    const finish = () => asha('POST', '/tapi/finish_demerge', { contract_id: id, lift_ids: leaving })
    // The lifts are already put down for leaving, but nobody has approved it.
    expect((await finish()).status).toBe(422)
    await open(asha, id)
    // The second request finds no pending rows and sees the lifts among the demerged ones, so it
    // succeeds without doing anything.
    expect([(await finish()).status, (await finish()).status]).toEqual([200, 200])
    const { data, payment_details } = await read()
    // The lifts move from the new list to the lasting one, and the version rises from 1 to 2.
    expect(data).toMatchObject({ demerged_ids: leaving, new_demerged_ids: [], version: 2 })
    expect(payment_details.length).toBeLessThan(before.length)
    // Only holds because the former payments are set aside before any are dropped.
    expect(await read(1)).toMatchObject({ payment_schedule, payment_details: before, consolidate_payment })
    expect(await total()).toBe(inAll(payment_details))
    const listed = rows(await asha('GET', `/tapi/get_approved_contract?active=true&contract_no_id=${id}`))
    // Two of the four lifts have left.
    expect(listed).toMatchObject([{ lift_count: 2, pending_demerge_count: 0 }])

    const printed = async (address: string) => rows(await asha('GET', `/tapi/${address}`)).length
    expect(await printed(`contract_pdf/${id}`)).toBe(2)
    // Version 1 still prints all four lifts, although the current print above has two.
    expect(await printed(`contract_pdf_version?id=${id}&version=1`)).toBe(4)
    // One of the remaining lifts, to try a second demerge on the same contract.
    const lift_id = (contract.lift_ids as number[]).find((lift) => !leaving.includes(lift))!
    await change(asha, id, { new_demerged_ids: [lift_id] })
    const demerger_details_bulk = [{ contract_id: id, lift_id }]
    await asha('POST', '/tapi/multipleInsert/Demerger', { demerger_details_bulk })
    const more = { contract_id: id, lift_ids: [lift_id] }
    // The approval was used up by the first demerge, which cleared its purpose, so this one is
    // refused.
    expect((await asha('POST', '/tapi/finish_demerge', more)).status).toBe(422)
  })
})

test('maintains a lift until the day on which it leaves its contract', async () => {
  // The backend asks for the time through a function that reads this count, so raising it moves
  // the clock forward.
  let passed = 0
  const inDays = (count: number) => new Date(Date.now() + count * 86_400_000)
  const own = createBackend({ now: () => inDays(passed) })
  const call = await signIn('Administrator', 'acme', own)
  const { id, new_demerged_ids } = own.row('contract_details', { demerger_flag: true })
  const [lift_id] = new_demerged_ids as [number]
  // The sample lifts leave their contract after ten days.
  const visit_frequency_bulk = [5, 15].map((day) => {
    const start_date = inDays(day).toISOString().slice(0, 10)
    return { contract_id: id, lift_id, start_date, visit_no: 1 }
  })
  await call('POST', '/tapi/multipleInsert/visitFrequency', { visit_frequency_bulk, contract_id: id })
  const planned = async () =>
    rows(await call('GET', `/tapi/get_scheduledtkts_data?lift_code_id=${lift_id}`)).length
  expect(await planned()).toBe(2)

  await open(call, id)
  await call('POST', '/tapi/finish_demerge', { contract_id: id, lift_ids: new_demerged_ids })
  // Finishing the demerge drops the visit on day 15 and keeps the one on day 5.
  expect(await planned()).toBe(1)
  // The demerge is complete on paper, but until the tenth day the lift stays live under its
  // contract.
  expect(own.row('lift', { id: lift_id })).toMatchObject({ status: 'Live', contract_id: id })
  // No further call ends the lift's contract. The move of the clock and the next read must be
  // enough.
  passed = 10
  expect(await planned()).toBe(0)
  expect(own.row('lift', { id: lift_id })).toMatchObject({ status: 'Approved', contract_id: null })
})

test('charges a lift that leaves for the started period if its contract is paid after completion', async () => {
  const own = createBackend()
  const call = await signIn('Administrator', 'acme', own)
  const { id, new_demerged_ids } = own.row('contract_details', { demerger_flag: true })
  const [lift_id] = new_demerged_ids as [number]
  const terms = own.row('contract_payment_schedule', { contract_detail_id: id })
  const { id: payment_term_id } = own.row('payment_term_mstr', { term: 'After Completion' })
  // Stores the terms again with only the payment term changed, so that payment falls due after the
  // work and a started period is still owed.
  own.insert('contract_payment_schedule', { ...terms, payment_term_id })
  const ofLift = () => own.rows('contract_payment_details').filter((row) => row.lift_id === lift_id)
  const { demerged_date } = own.row('demerger_details', { contract_id: id, lift_id })
  // The first payment on or after the leaving day. It is the one that covers the started period
  // and so must shrink instead of disappearing.
  const next = ofLift().find((row) => String(row.payment_date) >= String(demerged_date))!
  await open(call, id)
  await call('POST', '/tapi/finish_demerge', { contract_id: id, lift_ids: new_demerged_ids })
  const last = ofLift().at(-1)!
  // The same row is still there, and it is now the last one: the share was written into it, and
  // later payments were removed.
  expect(last.id).toBe(next.id)
  expect(Number(last.total_value)).toBeGreaterThan(0)
  // The share lies between nothing and the full amount, as the lift was maintained for part of the
  // period.
  expect(Number(last.total_value)).toBeLessThan(Number(next.total_value))
  // The payments of all lifts on that date, including the lowered one.
  const payments = own.rows('contract_payment_details').filter((row) => {
    return row.contract_payment_schedule_id === terms.id && row.payment_date === next.payment_date
  })
  const due = own
    .rows('contract_consolidate_payment')
    .find((row) => row.contract_detail_id === id && row.payment_date === next.payment_date)
  // The consolidated payment must match this sum. It is compared approximately, because adding
  // amounts with fractions can leave tiny differences.
  const sum = payments.reduce((all, row) => all + Number(row.total_value), 0)
  expect(Number(due!.total_amount)).toBeCloseTo(sum)
})

test('lets everyone who can see a contract request a demerge, but change nothing else', async () => {
  const { id, lift_ids } = running(2)
  const [lift_id] = lift_ids as [number]
  // These fields belong to a demerge request. One more field is enough for the whole change to be
  // refused, as the next call shows.
  const asked = { demerger_flag: true, demerger_date: '2026-12-24', new_demerged_ids: [lift_id] }
  expect((await change(imran, id, { ...asked, customer_id: 1 })).status).toBe(403)
  expect((await change(imran, id, asked)).status).toBe(200)
  const demerger_details_bulk = [{ contract_id: id, lift_id }]
  const stored = await imran('POST', '/tapi/multipleInsert/Demerger', { demerger_details_bulk })
  // The request just stored is still pending, so the technician can edit it without any right to
  // edit the contract.
  const update_params = [{ id: rows(stored)[0]!.id, adjustment: '5' }]
  expect((await imran('POST', '/tapi/multipleAction/Demerger', { update_params })).status).toBe(200)
  // The answer is 422 and not 403: what is missing is the approval, and not the technician's view
  // of the contract.
  expect((await imran('POST', '/tapi/finish_demerge', { contract_id: id, lift_ids: [lift_id] })).status).toBe(
    422,
  )
})

test('lets users who can only add contracts complete their own, with deposits and lifts', async () => {
  // With no active approval level left, a contract no longer has to wait for a decision. This
  // stays so in the shared backend for the tests that follow.
  for (const level of find('approval_list', { transaction_type: 'Contract' }))
    await asha('PUT', `/tapi/approval_list/${level.id}`, { approval_list: { active: false } })
  const { id, lift_ids } = await draft(imran)
  const written = async (address: string, body: object) =>
    (await imran('PUT', `/tapi/${address}`, body)).status
  const earnest = { contract_id: id, status: 'Deposit Created', emd_amount: 500 }
  const deposit = (await imran('POST', '/tapi/deposits', { deposits: earnest })).body.data as Row
  // The deposit's amount is still open while the contract is incomplete.
  expect(await written(`deposits/${deposit.id}`, { deposits: { emd_amount: 900 } })).toBe(200)

  const lift_params = lift_ids.map((lift) => ({ id: lift, status: 'Live' }))
  // The lifts cannot go live yet, as their contract is only a draft.
  expect(await written('multiple_update_lift', { lift_params })).toBe(403)
  // In the first test this same status was turned into generated. Here it is accepted, which opens
  // the lifts to the technician and closes the deposit.
  await change(imran, id, { status: 'Contract Approved' })
  expect(await written('multiple_update_lift', { lift_params })).toBe(200)
  expect(await written(`deposits/${deposit.id}`, { deposits: { emd_amount: 500 } })).toBe(403)

  await asha('PUT', `/tapi/deposits/${deposit.id}`, { deposits: { status: 'Deposit Approved' } })
  const pay = () => written(`update_deposit_data/${deposit.id}`, { deposits: { pending_amount: 400 } })
  // Approval of the deposit is not enough for the pending amount to change. It takes a receipt for
  // the deposit, which the next call adds.
  expect(await pay()).toBe(403)
  await imran('POST', '/tapi/receipt', { receipt: { contract_id: id, amt: 500, deposit_flag: true } })
  expect(await pay()).toBe(200)
})

test('lets only administrators approve a deposit, whose amount can then no longer change', async () => {
  const [deposit] = rows(await asha('GET', '/tapi/get_deposits_landing_data?app_status=Deposit%20Created'))
  const decideOn = (call: Caller, fields: object) =>
    call('PUT', `/tapi/deposits/${deposit!.deposit_id}`, { deposits: fields })
  // The manager lacks the right, which gives 403. The administrator below is stopped by the state
  // of the deposit instead, which gives 422.
  expect((await decideOn(vikram, { status: 'Deposit Approved' })).status).toBe(403)
  await decideOn(asha, { status: 'Deposit Approved' })
  expect((await decideOn(asha, { emd_amount: '1' })).status).toBe(422)
  // The pending amount stays open after approval, since it changes as money comes in.
  expect((await decideOn(asha, { pending_amount: '1' })).status).toBe(200)
})

test('prints what was agreed, even if the tax and the visits of a policy type have changed since', async () => {
  const { id } = running(1)
  const read = async () => (await asha('GET', `/tapi/contract_pdf/${id}`)).body
  // The full print before the changes, which the last line compares field by field.
  const before = await read()
  expect(before).toMatchObject({ data: [{ tax_percent: 18 }], scopeofwork: [{ frequency_name: 'Monthly' }] })
  const tax = backend.row('tax_mstr', { taxper: 18 })
  await asha('PUT', `/tapi/tax_mstr/${tax.id}`, { tax_mstr: { taxper: 28 } })
  // Confirms that the tax really changed, or an unchanged print would prove nothing.
  expect(backend.row('tax_mstr', { id: tax.id }).taxper).toBe(28)
  // Adds a definition without frequencies beside each existing one, so a print that read today's
  // definitions would lose its monthly visit.
  for (const line of backend.rows('ticket_definition'))
    backend.insert('ticket_definition', { ...line, frequency_ids: [] })
  expect(await read()).toEqual(before)
})
