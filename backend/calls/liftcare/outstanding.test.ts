import { expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { signIn } from '../../testing'

test('shows the same outstanding amounts in lists and report, without receipts that are rejected or pending', async () => {
  const backend = createBackend()
  const asha = await signIn('Administrator', 'acme', backend)
  const receipt = backend.row('receipt', { status: 'Approved' })
  const id = receipt.contract_id
  const part = backend.row('receipt_lift_allocation', { receipt_id: receipt.id })
  const read = async (method: string, address: string, body?: object) =>
    ((await asha(method, `/tapi/${address}`, body)).body.data as Row[])[0]!
  const owed = async () => {
    const report = await read('POST', 'outstanding_reports', { contract_no_id: [id] })
    const contract = await read('GET', `get_approved_contract?active=true&contract_no_id[]=${id}`)
    const lift = await read('GET', `get_lift_approved_Dataset?lift_code_id[]=${part.lift_id}`)
    return [report.balance_amt, contract.outstanding, lift.outstanding_till_date].map(Number)
  }
  const openBills = async () => {
    const { body } = await asha('GET', `/tapi/get_receipt_allocation_data?contract_id=${id}`)
    const { billing_set, data } = body as Record<string, Row[] | undefined>
    return (billing_set ?? data!).reduce((sum, bill) => sum + Number(bill.receipt_outstanding), 0)
  }
  const open = await openBills()
  const [balance, ofContract, ofLift] = await owed()
  expect(ofContract).toBe(balance)
  const unpaid = balance! + Number(receipt.amt)
  backend.insert('receipt', { ...receipt, status: 'Just Created' })
  expect((await owed())[0]).toBe(unpaid)
  backend.insert('receipt', receipt)
  await asha('PUT', `/tapi/receipt/${receipt.id}`, { receipt: { status: 'Realization Rejected' } })
  const ofPart = backend
    .rows('receipt_lift_allocation')
    .filter((row) => row.receipt_id === receipt.id && row.lift_id === part.lift_id)
    .reduce((sum, row) => sum + Number(row.receipt_allocation_amount), 0)
  expect(await owed()).toEqual([unpaid, unpaid, ofLift! + ofPart])
  expect(await openBills()).toBe(open + Number(receipt.amt))
})

test('keeps a replaced contract in the report while something is still owed', async () => {
  const backend = createBackend()
  const asha = await signIn('Administrator', 'acme', backend)
  const { id, ...renewed } = backend.row('contract_details', { contract_no: 'CN-1001' })
  const replaced = backend.insert('contract_details', { ...renewed, status: 'Contract Renewed' })
  for (const { id: _, ...due } of backend.rows('contract_consolidate_payment'))
    if (due.contract_detail_id === id)
      backend.insert('contract_consolidate_payment', { ...due, contract_detail_id: replaced.id })
  const { body } = await asha('POST', '/tapi/outstanding_reports', { contract_no_id: [replaced.id] })
  expect(body.data).toEqual([expect.objectContaining({ status: 'Contract Renewed' })])
})

test('adds what a lift still owes under a replaced contract', async () => {
  const backend = createBackend()
  const asha = await signIn('Administrator', 'acme', backend)
  const { id: lift_id, contract_id } = backend.rows('lift').find((row) => row.contract_id)!
  const owed = async () => {
    const { body } = await asha('GET', `/tapi/get_lift_approved_Dataset?lift_code_id[]=${lift_id}`)
    return Number((body.data as Row[])[0]!.outstanding_till_date)
  }
  const before = await owed()
  const replaced = { status: 'Contract Renewed', lift_ids: [lift_id], new_contract_id: contract_id }
  const { id: contract_detail_id } = backend.insert('contract_details', replaced)
  const terms = backend.insert('contract_payment_schedule', { contract_detail_id, version: 1 })
  const payment = { lift_id, payment_date: '2020-04-01', total_value: 500 }
  backend.insert('contract_payment_details', { ...payment, contract_payment_schedule_id: terms.id })
  expect(await owed()).toBe(before + 500)
})
