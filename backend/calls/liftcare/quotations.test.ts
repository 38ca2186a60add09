/*
 * Follows quotations through their whole course: numbering, versions, terms, approval, rejection,
 * cancellation and the loss of a lift. Quotations are created through the same calls that a client
 * would use, by three users with different roles, and the results are read from answers or from
 * the stored rows. All tests use one backend, and lifts reserved or released by one test affect
 * which lifts the next can pick.
 */
import { describe, expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { approvalRequest, decisionOn, signIn, type Answer } from '../../testing'

type Caller = Awaited<ReturnType<typeof signIn>>

const backend = createBackend()
const [asha, vikram, imran] = (await Promise.all(
  ['Administrator', 'Manager', 'Technician'].map((role) => signIn(role, 'acme', backend)),
)) as [Caller, Caller, Caller]
const rows = (answer: Answer) => answer.body.data as Row[]
const stored = (id: number) => backend.row('quotation_details', { id })
const statusOf = (lift: number) => backend.row('lift', { id: lift }).status

/** Creates a quotation for two lifts without a contract, with periods and payments, as the technician. */
async function quote(quotation_no = 'KRV/C-1101/2025/1') {
  // Only lifts that are free count, so a quotation whose lifts have been reserved makes the next
  // call pick others.
  const lifts = backend.rows('lift').filter((row) => row.status === 'Approved' && row.customer_id)
  const lift_ids = lifts.slice(-2).map((row) => row.id)
  // The customer is that of the last lift chosen.
  const { customer_id } = lifts.at(-1)!
  const header = { customer_id, lift_ids, quotation_no, status: 'Quotation Incomplete' }
  // The header comes first, because the periods and payments need its id.
  const { id } = (await imran('POST', '/tapi/quotation_details', { quotation_details: header })).body
    .data as Row
  const days = { start_date: '2026-01-01', end_date: '2026-12-31' }
  await imran('POST', '/tapi/multipleInsert/AmcPeriod', {
    amc_period_bulk: lift_ids.map((lift_id) => ({
      quotation_detail_id: id,
      lift_id,
      basic_value: 1200,
      ...days,
    })),
    quotation_detail_id: id,
    creation_flag: 'true',
  })
  await pay(imran, id, lift_ids, 1200)
  return { id, lift_ids }
}

/**
 * Adds terms and one payment per lift. Giving nextVersion stores them as a further version instead
 * of the first.
 */
async function pay(call: Caller, id: number, lift_ids: number[], basic_value: number, nextVersion?: number) {
  const terms = {
    quotation_detail_id: id,
    basic_value: basic_value * 2,
    tax_id: 2,
    payment_frequency: 'Annual',
  }
  const head = (await call('POST', '/tapi/payment_schedule', { payment_schedule: terms, nextVersion })).body
    .data as Row
  // A basic_value of 1200 gives a tax of 216 and a total of 1416 per lift. The rows need the id of
  // the terms saved just before.
  const payment_detail_bulk = lift_ids.map((lift_id) => ({
    payment_schedule_id: head.id,
    lift_id,
    payment_date: '2026-01-31',
    basic_value,
    tax_amount: basic_value * 0.18,
    total_value: basic_value * 1.18,
  }))
  const sent = { payment_detail_bulk, payment_schedule_id: head.id, nextVersion }
  return call('POST', '/tapi/multipleInsert/PaymentDetails', sent)
}

/**
 * Version 0 asks for the latest version, as the test on versions shows.
 */
const read = async (id: number, version = 0) =>
  (
    await asha(
      'GET',
      `/tapi/quotation_details_edit?quotation_detail_id=${id}&version=${version}&view_screen=true`,
    )
  ).body as unknown as Record<string, Row & Row[]>

const open = (id: number) =>
  imran(
    'POST',
    '/tapi/approval_process__multiple_insert',
    approvalRequest(backend, 'Quotation', id, 'Technician'),
  )
const decide = (call: Caller, id: number, approved_status: string) =>
  call('PUT', '/tapi/approval_process_multiple_update', decisionOn(backend, 'Quotation', id, approved_status))
/** Updates a quotation from its approval rows. */
const settle = (id: number) => asha('GET', `/tapi/update_quotation_status?quotation_id=${id}`)

describe('quotations', () => {
  test('get the next number in the format that the client proposes, and reserve their lifts on request', async () => {
    const one = await quote()
    const reserved = `status=Quotation%20Created&table_name=quotation_details&table_id=${one.id}`
    // Reserves the lifts before the second quotation is made. This takes them out of the approved
    // ones, so the second quotation gets two other lifts.
    await imran('GET', `/tapi/updateStatus/forLift?${reserved}`)
    const other = await quote('KRV-C-1101-1-25')
    const year = new Date().getFullYear()
    // The proposed year and final 1 are replaced by the current year and the quotation's id, while
    // the separators stay as proposed.
    expect(stored(one.id).quotation_no).toBe(`KRV/C-1101/${year}/${one.id}`)
    // Here the running number stands before a year of two digits, and this order must be kept too.
    expect(stored(other.id).quotation_no).toBe(`KRV-C-1101-${other.id}-${year % 100}`)
    expect(one.lift_ids.map(statusOf)).toEqual(['Quotation Created', 'Quotation Created'])
  })

  test('can be read in every version, with unchanged rows from the version before', async () => {
    const { id, lift_ids } = await quote()
    // Only the payments get a second version. The periods are not sent again, so version 2 has to
    // take them from version 1.
    await pay(vikram, id, lift_ids, 1500, 2)
    const latest = await read(id)
    expect(latest.data).toMatchObject({ version: 2, cust_code: 'C-1101', branch: 'Delhi' })
    expect(latest.amc_period!.map((row) => row.basic_value)).toEqual([1200, 1200])
    // A basic value of 1500 gives a total of 1770 with tax, and tds_value is that total less 10
    // percent.
    expect(latest.payment_details![0]).toMatchObject({
      basic_value: 1500,
      due_date: '2026-02-27',
      tds_value: '1593.00',
    })
    // The first version must still show its own payments after the second has been added.
    expect((await read(id, 1)).payment_details![0]).toMatchObject({ basic_value: 1200 })
    const log = `/tapi/common_creation_log?transaction_type=Quotation&transaction_type_id=${id}`
    expect(rows(await asha('GET', log)).map((row) => [row.version, row.created_by])).toEqual([
      [1, 'Imran Sheikh'],
      [2, 'Vikram Nair'],
    ])
  })

  test('keep the wording of their terms, and only change them if the request says so', async () => {
    const { id } = await quote()
    const [first, second] = backend.rows('terms_and_conditions').filter((row) => row.module === 'Quotation')
    await imran('POST', '/tapi/quotaion_terms_insert', {
      terms: [{ id: first!.id, term: first!.term }],
      qid: id,
    })
    const change = (fields: object) =>
      vikram('PUT', `/tapi/quotation_details/${id}`, { quotation_details: { entity_id: 1, ...fields } })
    const terms = async () =>
      (await read(id)).terms!.flatMap((group) => (group.terms_and_conditions as Row[]).map((term) => term.id))
    // An empty list without the changed flag must not clear the terms.
    await change({ terms_and_condition_ids: [] })
    expect(await terms()).toEqual([first!.id])
    await change({ terms_and_condition_ids: [second!.id], changed: true })
    expect(await terms()).toEqual([second!.id])
  })

  test('pass two approval levels, whatever status the request sends', async () => {
    const { id } = await quote()
    // The technician always asks for the approved status, and the checks below show that the
    // stored one follows the approval instead.
    const submit = () =>
      imran('PUT', `/tapi/quotation_details/${id}`, { quotation_details: { status: 'Quotation Approved' } })
    await submit()
    expect(stored(id).status).toBe('Quotation Generated')
    await open(id)
    // The administrator is the second level and is refused while the manager has not decided.
    expect((await decide(asha, id, 'Approved')).status).toBe(403)
    await decide(vikram, id, 'Approved')
    expect(stored(id).status).toBe('Quotation Generated')
    // After the first decision the author can no longer change the quotation, even though its
    // status is still the same.
    expect((await submit()).status).toBe(403)
    await decide(asha, id, 'Approved')
    expect(stored(id).status).toBe('Quotation Approved')
    // The author has changed it and asks again.
    await open(id)
    await imran('GET', `/tapi/update_quotation_status?quotation_id=${id}`)
    expect(stored(id).status).toBe('Quotation Generated')
  })

  test('can be sent back for a change, and release their lifts when they are rejected', async () => {
    const { id, lift_ids } = await quote()
    await open(id)
    await decide(vikram, id, 'resubmitted')
    // Works out the status from the approval rows after the decision, so it must come before the
    // stored status is read.
    await settle(id)
    expect(stored(id).status).toBe('Quotation Resubmitted')
    // The quotation was only sent back, so a new round can be opened, and this one ends in a
    // rejection.
    await open(id)
    await decide(vikram, id, 'Rejected')
    await settle(id)
    expect(stored(id).status).toBe('Quotation Rejected')
    const free = (table: string) =>
      vikram('GET', `/tapi/updateStatus/forLift?status=Approved&table_name=${table}&table_id=${id}`)
    // The table name comes from the request, and a table other than that of quotations is refused
    // here with 422.
    expect((await free('users')).status).toBe(422)
    await free('quotation_details')
    expect(lift_ids.map(statusOf)).toEqual(['Approved', 'Approved'])
  })

  test('count all contracts created from them, even rejected ones', async () => {
    // A quotation without merged contracts is needed, so that the count starts from zero.
    const { id, customer_id, lift_ids } = backend
      .rows('quotation_details')
      .find(({ status, merger_contract_ids }) => status === 'Quotation Approved' && !merger_contract_ids)!
    const counted = async () =>
      rows(await asha('GET', `/tapi/quotation_landing_approved?quotation_no_id=${id}`))[0]!.contract_count
    // The rows add up over the loop: the first contract is still stored when the rejected one is
    // added, which makes two.
    for (const [status, count] of [
      ['Contract Incomplete', 1],
      ['Contract Rejected', 2],
    ]) {
      backend.insert('contract_details', { quotation_detail_id: id, customer_id, lift_ids, status })
      expect(await counted()).toBe(count)
    }
  })

  test('do not change lifts that are under a contract', async () => {
    const merger = backend
      .rows('quotation_details')
      .find((row) => (row.merger_contract_ids as number[])?.length)!
    const quotation_status_update = { status: 'Quotation Cancelled' }
    await asha('PUT', `/tapi/quotation_status_update/${merger.id}`, { quotation_status_update })
    await asha('GET', `/tapi/updateLiftStatus/onCancellation?quotation_id=${merger.id}`)
    expect(stored(merger.id).status).toBe('Quotation Cancelled')
    // The quotation itself is cancelled, but its four lifts keep the status that they have under
    // their contracts.
    expect((merger.lift_ids as number[]).map(statusOf)).toEqual(['Live', 'Live', 'Live', 'Live'])
  })

  test('can lose a lift, which removes its rows and lowers the totals', async () => {
    const { id, lift_ids } = await quote()
    // Keeps only the second lift, so the rows of the first must go from the lifts, periods and
    // payments.
    const left = { quotation_lift_update: { lift_ids: lift_ids.slice(1) } }
    // The manager may not remove a lift. The same request succeeds for the administrator.
    expect((await vikram('PUT', `/tapi/quotation_lift_update/${id}`, left)).status).toBe(403)
    await asha('PUT', `/tapi/quotation_lift_update/${id}`, left)
    const now = await read(id)
    expect([now.lift_dataset, now.amc_period, now.payment_details].map((set) => set!.length)).toEqual([
      1, 1, 1,
    ])
    // The terms started at 2 x 1200 = 2400. One lift leaves 1200, or 1416 with 18 percent tax.
    expect(now.payment_schedule).toMatchObject({ basic_value: 1200, total_value_with_tax: 1416 })
  })
})
