/*
 * Follows bills from the dates on offer, through raising, rejecting or approving, to the printout.
 * All tests share one backend and three signed-in users, so what one test stores is still there
 * for the next. The helpers send the same requests in the same order as a client would: offered
 * dates, the view of the chosen dates, the bill, and then the decision on it.
 */
import { expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { toDay } from '../../engine/dates'
import { approvalRequest, decisionOn, signIn, type Answer } from '../../testing'

type Caller = Awaited<ReturnType<typeof signIn>>

/**
 * Collects what the backend logs. The second test expects it to be empty, which covers the
 * requests of the first test as well.
 */
const noted: string[] = []
const backend = createBackend({ log: (line) => noted.push(line) })
/**
 * One user for each role, in this order: asha is the administrator, vikram the manager and imran
 * the technician.
 */
const [asha, vikram, imran] = (await Promise.all(
  ['Administrator', 'Manager', 'Technician'].map((role) => signIn(role, 'acme', backend)),
)) as [Caller, Caller, Caller]
const rows = (answer: Answer) => answer.body.data as Row[]

const offered = async (call: Caller, contract: unknown) =>
  rows(
    await call(
      'GET',
      `/tapi/billing_detail?contract_no[]=${contract}&customername=~~nodata~~&page=1&pageSize=50`,
    ),
  )
/** Raises a bill for the next due dates of a contract without its first lift. */
async function raise(contract: unknown, count: number) {
  const dues = (await offered(imran, contract)).slice(0, count)
  const days = dues.map((row) => `payment_date[]=${row.schedule_bill_date}`).join('&')
  const { body } = await imran('GET', `/tapi/billing_view?id=${contract}&${days}`)
  // The first line is left out of the bill and goes into c_pmt_dtl_id_less; the rest are billed.
  const [left, ...lines] = body.contract_lift_details as Row[]
  const idsOf = (of: Row[]) => of.map((row) => row.contract_pmt_detail_id)
  // The bill asks to be approved at once, so that the test can see it stored as created instead.
  // The amounts are plain figures that need not match the lines.
  const billing_details = {
    contract_id: contract,
    status: 'approved',
    total: 5,
    tax_flag: 1,
    base_value: 4,
    tax_value: 1,
    contract_payment_detail_id: idsOf(lines),
    c_pmt_dtl_id_less: idsOf([left!]),
    customer_id: (body.data as Row[])[0]!.customer_id,
  }
  const answer = await imran('POST', '/tapi/billing_details', { billing_details })
  return { dues, periods: body.data as Row[], answer }
}
const decide = async (call: Caller, id: unknown, approved_status: string) => {
  // The decision alone goes to the approval process; the second request then brings the bill's
  // status in line with it.
  const decision = decisionOn(backend, 'Billing', Number(id), approved_status)
  await call('PUT', '/tapi/approval_process_multiple_update', decision)
  await call('GET', `/tapi/update_billing_status?id=${Number(id)}`)
}

test('no longer offers billed dates, unless the bill is rejected and they are made available again', async () => {
  const contract = rows(await imran('GET', '/tapi/billing_detail?page=1'))[0]!.contract_id
  const before = (await offered(imran, contract)).length
  const { dues, periods, answer } = await raise(contract, 2)
  // The period of the first date must end before that of the second begins.
  expect(periods[0]!.end_period! < periods[1]!.start_period!).toBe(true)
  const { id, status } = answer.body.data as Row
  expect(status).toBe('created')
  const flag = async (call: Caller, bill_flag: boolean) => {
    // The flag belongs to the payment dates of the contract, so the rows carry ccp_id and not the
    // id of the bill.
    const con_consolidate_pmt = dues.map((row) => ({ id: row.ccp_id, bill_flag }))
    return (await call('PUT', '/tapi/contract_consolidate_payment_bill_flag', { con_consolidate_pmt })).status
  }
  await flag(imran, true)
  expect(await offered(imran, contract)).toHaveLength(before - 2)
  const lines = rows(await imran('GET', `/tapi/billing_raised/${id}`))
  // One line was left out when the bill was raised, and it is still listed, marked with 0.
  expect(lines.filter(({ checkid }) => checkid === 0)).toHaveLength(1)

  await imran(
    'POST',
    '/tapi/approval_process__multiple_insert',
    approvalRequest(backend, 'Billing', Number(id), 'Technician'),
  )
  // While approval is pending, the bill can neither be printed nor be set to approved by an
  // ordinary change, even by an administrator.
  expect((await asha('GET', `/tapi/billing_detailsPDF?id=${id}`)).status).toBe(422)
  const itself = (fields: object) => asha('PUT', `/tapi/billing_details/${id}`, { billing_details: fields })
  expect((await itself({ status: 'approved' })).status).toBe(422)
  await decide(asha, id, 'Rejected')
  expect((await itself({ active: false, status: 'rejected' })).status).toBe(200)
  // Rejecting and inactivating the bill does not offer its dates again; that takes the flag being
  // cleared, which the next step does.
  expect(await offered(imran, contract)).toHaveLength(before - 2)
  expect(await flag(asha, false)).toBe(200)
  expect(await offered(imran, contract)).toHaveLength(before)
})

test('prints an approved bill, which can no longer be changed', async () => {
  const [open] = rows(await vikram('GET', '/tapi/billing_detailsAll?status=created'))
  const change = (total: number) =>
    vikram('PUT', `/tapi/billing_details/${open!.id}`, { billing_details: { total } })
  // The same kind of change passes while the bill is created and is refused once it is approved.
  expect((await change(7)).status).toBe(200)
  await decide(vikram, open!.id, 'Approved')
  expect((await change(8)).status).toBe(422)
  const { body } = await imran('GET', `/tapi/billing_detailsPDF?id=${open!.id}&buildingid=no_buildingid`)
  expect(body.lift_data).toHaveLength(40)
  // The totals of the printed lines must add up to the basic value and tax of the bill.
  const sum = (body.lift_data as Row[]).reduce((all, row) => all + Number(row.total_value), 0)
  const [{ basic_value, tax_value }] = body.data as [Row]
  expect(Number(basic_value) + Number(tax_value)).toBe(sum)
  expect(noted).toEqual([])
})

test('offers only what was due before a contract was merged', async () => {
  const { id } = backend.row('contract_details', { status: 'Merged with O/S' })
  const [, ...others] = await offered(asha, id)
  // The list must hold exactly one true, so two dates are offered in all, and the second lies
  // before today.
  expect(others.map((row) => String(row.schedule_bill_date) < toDay(new Date()))).toEqual([true])
})

test('splits a tax into two halves that add up to it', async () => {
  const [due] = rows(await imran('GET', '/tapi/billing_detail?page=1'))
  const question = `/tapi/billing_view?id=${due!.contract_id}&payment_date[]=${due!.schedule_bill_date}`
  const read = async () => (await imran('GET', question)).body.contract_lift_details as Row[]
  // The payment is copied without its id, so that inserting it makes a second line for the same
  // date instead of clashing with the first.
  const { id: _, ...payment } = backend.row('contract_payment_details', {
    id: (await read())[0]!.contract_pmt_detail_id,
  })
  backend.insert('contract_payment_details', { ...payment, tax_amount: '0.09' })
  // The copy comes last. Its tax of 9 hundredths cannot be halved evenly, so one part gets 5 and
  // the other 4.
  expect((await read()).at(-1)).toMatchObject({ tax_sgst: '0.05', tax_cgst: '0.04' })
})
