import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'

type Client = Awaited<ReturnType<typeof openClient>>
type Rows = Record<string, Record<string, unknown>[]>

async function pay(client: Client, amount: string) {
  await client.choose('Mode of Receipt', 'Cheque')
  await client.fill('Instrument No', '881204')
  await client.fill('Instrument Date', '20-12-2026')
  await client.fill('Amount', amount)
  await client.choose(
    'Payment Received',
    client.backend.rows('payment_received')[0]!.payment_received as string,
  )
  await client.choose(
    'Bank Name',
    client.backend.rows('global_mstr').find((row) => row.transaction_type === 'Bank')!.name as string,
  )
}
const contract = (client: Client, contract_no: string) =>
  client.backend.rows('contract_details').find((row) => row.contract_no === contract_no)!

test('a contract has one receipt at a time that waits for its approval', async () => {
  const start = await openClient('/')
  const { id } = contract(start, 'CN-1201')
  const { backend } = start
  const client = await openClient(`/receipt/add?cont_id=${id}&contract_no=CN-1201`, { backend })
  await client.see('Bill Allocation')
  await client.click('Save')
  await client.see('Please select Required fields')
  await pay(client, '15000')
  await client.click('Save')
  await client.see('Receipts already pending for this Contract')
  expect(client.sent('POST', 'tapi/receipt')).toHaveLength(0)
})

test('a receipt that breaks off is booked once, and its bills follow with the next press', async () => {
  const start = await openClient('/')
  const { id } = contract(start, 'CN-1002')
  const client = await openClient(`/receipt/add?cont_id=${id}&contract_no=CN-1002`, {
    backend: start.backend,
  })
  await client.see('Bill Allocation')
  await pay(client, '15000')
  client.loseAnswer('POST', 'tapi/receipt')
  client.fail('POST', 'tapi/insert_bill_allocation_add')
  await client.click('Save')
  await client.see('The receipt is saved, but it is not laid on the bills yet.')
  await client.click('Save')
  await client.at('/receipt')
  expect(client.sent('POST', 'tapi/receipt')).toHaveLength(1)
  const { receipt_lift_allocation: lifts } = client.sent(
    'POST',
    'tapi/multi_insert_lift_allocation_receipt',
  )[0]!.body as Rows
  expect(lifts!.reduce((sum, row) => sum + Number(row.receipt_allocation_amount), 0)).toBe(15000)
  expect(client.backend.rows('receipt').at(-1)).toMatchObject({ status: 'Approved', amt: '15000' })
})

test('the last approval of a receipt lays it on its bills and shares it out over their lifts', async () => {
  const client = await openClient('/receipt')
  const { id } = client.backend.rows('receipt').find((row) => row.rc_no === 'RC-504')!
  await client.click('To be Approved')
  await client.click('Approve Receipt No : RC-504')
  await client.see('Bill Allocation')
  await client.click('Approve')
  await client.see(`Receipt no - ${id} Approved Successfully`)
  expect(client.sent('POST', 'tapi/insert_bill_allocation')).toHaveLength(1)
  expect(client.sent('POST', 'tapi/multipleInsert/liftAllocationReceipt')).toHaveLength(1)
  expect(client.backend.rows('receipt').find((row) => row.id === id)!.status).toBe('Approved')
})

test('a deposit is paid in parts, each from a page that knows what is still to come', async () => {
  const { backend } = await openClient('/')
  const { id, contract_id } = backend.rows('deposits').find((row) => row.deposit_type_flag)!
  const page = `/receipt/add?cont_id=${contract_id}&deposit_flag=1&deposit_id=${id}&deposit_amount=60000`
  const client = await openClient(page, { backend })
  await client.see('Deposit of contract')
  await pay(client, '20000')
  await client.click('Save')
  await client.at('/receipt')
  const pending = () => backend.rows('deposits').find((row) => row.id === id)!.pending_amount
  expect(pending()).toBe(40000)

  const old = await openClient(page, { backend })
  await old.see('Deposit of contract')
  await pay(old, '60000')
  await old.click('Save')
  await old.see('Another receipt of this deposit has been booked meanwhile')
  expect(old.sent('POST', 'tapi/receipt')).toHaveLength(0)
  expect(pending()).toBe(40000)
})
