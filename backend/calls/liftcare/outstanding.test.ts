/*
 * Checks that the outstanding report, the lists of contracts and lifts, and the open bills offered
 * for a receipt agree on what is owed. Each test creates its own backend, so none depends on rows
 * left by another. The usual course is to read the amounts, change a receipt, contract or lift
 * through a call or directly in the tables, and read again. Most expected values are worked out
 * from the first reading, which keeps them independent of the sample data.
 */
import { expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { signIn } from '../../testing'

/** Names the signed-in user, as lists of lifts require. */
const AS_ASHA = 'user_id=1&logged_user_id=1'

test('shows the same outstanding amounts in lists and report, without receipts that are rejected or pending', async () => {
  const backend = createBackend()
  const asha = await signIn('Administrator', 'acme', backend)
  // The approved receipt has already lowered the balance, so taking it out of account must raise
  // what is owed by its amount.
  const receipt = backend.row('receipt', { status: 'Approved' })
  const id = receipt.contract_id
  const part = backend.row('receipt_lift_allocation', { receipt_id: receipt.id })
  const read = async (method: string, address: string, body?: object) =>
    ((await asha(method, `/tapi/${address}`, body)).body.data as Row[])[0]!
  // Reads the same debt from three calls, in the order report, contract, lift. The expected lists
  // below rely on this order. Number makes the values comparable whether a call sends text or
  // numbers.
  const owed = async () => {
    const report = await read('POST', 'outstanding_reports', { contract_no_id: [id] })
    const contract = await read('GET', `get_approved_contract?active=true&contract_no_id[]=${id}`)
    const lift = await read('GET', `get_lift_approved_Dataset?${AS_ASHA}&lift_code_id[]=${part.lift_id}`)
    return [report.balance_amt, contract.outstanding, lift.outstanding_till_date].map(Number)
  }
  // Asks for the bills as if this receipt were being edited, and adds up what is still open on
  // them.
  const openBills = async () => {
    const question = `contract_id=${id}&exist_data_flag=true&previous_receipt_id=${receipt.id}`
    const { body } = await asha('GET', `/tapi/get_receipt_allocation_data?${question}`)
    return (body.billing_set as Row[]).reduce((sum, bill) => sum + Number(bill.receipt_outstanding), 0)
  }
  const open = await openBills()
  const [balance, ofContract, ofLift] = await owed()
  expect(ofContract).toBe(balance)
  // This sum only holds if the balance is not negative, because the report shows 0 as balance_amt
  // in that case.
  const unpaid = balance! + Number(receipt.amt)
  // The row keeps its id, so this turns the stored receipt into a pending one instead of adding a
  // second receipt.
  backend.insert('receipt', { ...receipt, status: 'Just Created' })
  expect((await owed())[0]).toBe(unpaid)
  // Puts the approved receipt back, so that the rejection below starts from the original state.
  backend.insert('receipt', receipt)
  await asha('PUT', `/tapi/receipt/${receipt.id}`, { receipt: { status: 'Realization Rejected' } })
  // A receipt can have several allocation rows for one lift, so the lift's share is their sum and
  // not the amount of a single row.
  const ofPart = backend
    .rows('receipt_lift_allocation')
    .filter((row) => row.receipt_id === receipt.id && row.lift_id === part.lift_id)
    .reduce((sum, row) => sum + Number(row.receipt_allocation_amount), 0)
  // Report and contract rise by the full receipt, but the lift only by the share that was
  // allocated to it.
  expect(await owed()).toEqual([unpaid, unpaid, ofLift! + ofPart])
  expect(await openBills()).toBe(open + Number(receipt.amt))
})

test('keeps a replaced contract in the report while something is still owed', async () => {
  const backend = createBackend()
  const asha = await signIn('Administrator', 'acme', backend)
  // Leaving out the id makes the next insert create a second contract with the same details.
  const { id, ...renewed } = backend.row('contract_details', { contract_no: 'CN-1001' })
  const replaced = backend.insert('contract_details', { ...renewed, status: 'Contract Renewed' })
  // The copy needs payments of its own, because dues are linked by contract_detail_id. Without
  // them it would owe nothing and drop out of the report.
  for (const { id: _, ...due } of backend.rows('contract_consolidate_payment'))
    if (due.contract_detail_id === id)
      backend.insert('contract_consolidate_payment', { ...due, contract_detail_id: replaced.id })
  // These filters are all sent as "no_data", and the contract must be found all the same, so this
  // word may not narrow the result.
  const filters = ['branch_id', 'building_id', 'client_type_id', 'customer_id', 'location_id', 'route_id']
  const { body } = await asha('POST', '/tapi/outstanding_reports', {
    ...Object.fromEntries(filters.map((filter) => [filter, 'no_data'])),
    contract_no_id: [replaced.id],
  })
  expect(body.data).toEqual([expect.objectContaining({ status: 'Contract Renewed' })])
})

test('shows amounts that add up to the balance, and the excess of approved receipts only', async () => {
  const backend = createBackend()
  const asha = await signIn('Administrator', 'acme', backend)
  const read = async (id: number) =>
    ((await asha('POST', '/tapi/outstanding_reports', { contract_no_id: [id] })).body.data as Row[])[0]
  for (const { id } of backend
    .rows('contract_details')
    .filter(({ status }) => status === 'Contract Approved')) {
    const row = (await read(id))!
    // The names follow the order of the fields in the array. The advance is zero or negative, as
    // it holds the balance only when more was collected than was due.
    const [basic, tax, total, collected, balance, advance] = [
      row.current_basic_value,
      row.tax_amount,
      row.total_amount,
      row.total_collected,
      row.balance_amt,
      row.negative_outstanding,
    ].map(Number) as [number, number, number, number, number, number]
    expect(basic + tax).toBeCloseTo(total, 2)
    // Balance and advance are added because one of them is always zero. Comparing to two decimals
    // leaves room for floating-point remainders.
    expect(total - collected).toBeCloseTo(balance + advance, 2)
  }

  // No payments are stored for this contract, so only an excess can bring it into the report.
  const { id } = backend.insert('contract_details', { status: 'Contract Cancelled', entity_id: 1 })
  const earlier = { contract_id: id, amt: 700, previous_excess: 0, total_excess: 700 }
  const receipt = backend.insert('receipt', { ...earlier, status: 'Just Created' })
  // The receipt is still pending, so its excess of 700 does not count and the cancelled contract
  // stays out.
  expect(await read(id)).toBeUndefined()
  backend.insert('receipt', { ...receipt, status: 'Approved' })
  // This receipt has no id and is added beside the first one. Its total_excess of 1400 includes
  // the earlier 700 but is not approved yet, so the report must stay at 700.
  backend.insert('receipt', { ...earlier, previous_excess: 700, total_excess: 1400, status: 'Just Created' })
  expect(await read(id)).toMatchObject({ balance_amt: 0, excess_amt: 700 })
})

test('adds what a lift still owes under a replaced contract', async () => {
  const backend = createBackend()
  const asha = await signIn('Administrator', 'acme', backend)
  // The lift must already be under a contract, so that the older debt is added to a current one
  // and not shown alone.
  const { id: lift_id, contract_id } = backend.rows('lift').find((row) => row.contract_id)!
  const owed = async () => {
    const { body } = await asha('GET', `/tapi/get_lift_approved_Dataset?${AS_ASHA}&lift_code_id[]=${lift_id}`)
    return Number((body.data as Row[])[0]!.outstanding_till_date)
  }
  const before = await owed()
  // The old contract names the lift's current contract as its successor and still lists the lift.
  const replaced = { status: 'Contract Renewed', lift_ids: [lift_id], new_contract_id: contract_id }
  const { id: contract_detail_id } = backend.insert('contract_details', replaced)
  // The schedule comes first because the payment is linked to the contract only through the
  // schedule's id.
  const terms = backend.insert('contract_payment_schedule', { contract_detail_id, version: 1 })
  const payment = { lift_id, payment_date: '2020-04-01', total_value: 500 }
  backend.insert('contract_payment_details', { ...payment, contract_payment_schedule_id: terms.id })
  expect(await owed()).toBe(before + 500)
})

test('bills a lift to the customer of its contract, and does not count this against its new customer', async () => {
  const backend = createBackend()
  const asha = await signIn('Administrator', 'acme', backend)
  const contract = backend.row('contract_details', { contract_no: 'CN-1001' })
  const lift_id = (contract.lift_ids as number[])[0]!
  // Returns what the lift shows as owed together with the customer named on the bill, so that both
  // are compared before and after the move.
  const read = async () => {
    const lifts = await asha('GET', `/tapi/get_lift_approved_Dataset?${AS_ASHA}&lift_code_id[]=${lift_id}`)
    const due = backend.row('contract_consolidate_payment', { contract_detail_id: contract.id }).payment_date
    const bill = await asha('GET', `/tapi/billing_view?id=${contract.id}&payment_date[]=${due}`)
    const [line] = bill.body.contract_lift_details as Row[]
    return [Number((lifts.body.data as Row[])[0]!.outstanding_till_date), line!.customername]
  }
  const [owed, customer] = await read()
  // Makes sure that something is owed at first. Otherwise the zero at the end would prove nothing.
  expect(owed).toBeGreaterThan(0)
  const { id: customer_id } = backend.row('customer_dtl', { customername: 'Pink Plaza' })
  await asha('PUT', `/tapi/lift/${lift_id}`, { lift: { customer_id } })
  // The new customer starts with no debt from this lift, while the bill for the contract keeps the
  // name of the earlier customer.
  expect(await read()).toEqual([0, customer])
})

test('lets the approver of a renewal remove what its lifts owed under the previous contract', async () => {
  const backend = createBackend()
  const imran = await signIn('Technician', 'acme', backend)
  const { id: user_id } = backend.row('users', { email: 'imran@acme.co' })
  const {
    id: contract_id,
    customer_id,
    lift_ids,
  } = backend.row('contract_details', { contract_no: 'CN-1002' })
  const [lift_id] = lift_ids as number[]
  const { id } = backend.insert('lift_outstanding', { lift_id, contract_id, received: '0' })
  const drop = () => imran('PUT', '/tapi/update_outstanding', { lift_ids: [lift_id] })
  // At this point no renewal is waiting for this user's approval, so the request is refused.
  expect((await drop()).status).toBe(403)

  // The renewal covers the same customer and lifts as the previous contract, which connects it to
  // the debt that is to be removed.
  const renewal = { customer_id, lift_ids, status: 'Contract Generated' }
  const { id: transaction_type_id } = backend.insert('contract_details', renewal)
  // The open step belongs to the signed-in user. This is what changes the answer from 403 to 200,
  // as the request itself stays the same.
  const waiting = { user_id, approved_status: 'Just Created', open_seq: true, round: 1 }
  backend.insert('approval_process', { ...waiting, transaction_type: 'Contract', transaction_type_id })
  expect((await drop()).status).toBe(200)
  expect(backend.rows('lift_outstanding').filter((row) => row.id === id)).toEqual([])
})

test('counts a bill as open again if it was paid from the excess of a receipt that the bank has rejected', async () => {
  const backend = createBackend()
  const asha = await signIn('Administrator', 'acme', backend)
  // No contract row is inserted for this number. It only links the schedule, dues, receipts and
  // allocations of this test.
  const contract_id = 900
  const terms = backend.insert('contract_payment_schedule', { contract_detail_id: contract_id, version: 1 })
  const { id: lift_id } = backend.rows('lift')[0]!
  // Stores each due of 1000 twice, once for the whole contract and once for its single lift,
  // because the call answers with figures of both kinds.
  const bills = ['2026-01-01', '2026-02-01'].map((payment_date) => {
    const due = { payment_date, version: 1 }
    backend.insert('contract_consolidate_payment', {
      ...due,
      contract_detail_id: contract_id,
      total_amount: 1000,
    })
    const own = { ...due, lift_id, total_value: 1000, contract_payment_schedule_id: terms.id }
    backend.insert('contract_payment_details', own)
    return payment_date
  })
  // Stores a receipt and divides it over the bills by position, so [0, 900] puts nothing on the
  // first bill and 900 on the second. Each share is written per bill and per lift, and both must
  // match.
  const pay = (fields: object, allocated: number[]) => {
    const receipt = backend.insert('receipt', { contract_id, status: 'Approved', ...fields })
    allocated.forEach((value, place) => {
      const row = { receipt_id: receipt.id, payment_date: bills[place] }
      backend.insert('receipt_bill_allocation', {
        ...row,
        contract_details_id: contract_id,
        allocated_amount: value,
      })
      const part = { ...row, contract_detail_id: contract_id, lift_id, receipt_allocation_amount: value }
      backend.insert('receipt_lift_allocation', part)
    })
    return receipt.id
  }
  const read = async () => {
    const question = `contract_id=${contract_id}&exist_data_flag=true&previous_receipt_id=1`
    const { body } = await asha('GET', `/tapi/get_receipt_allocation_data?${question}`)
    const { val, billing_set } = body as unknown as { val: { excess: number }; billing_set: Row[] }
    // The lifts of a bill come under one of two names, so both are tried.
    const lifts = billing_set.map((bill) => (bill.lifts ?? bill.lift_set) as Row[])
    const ofLifts = lifts.map(([lift]) => lift!.total_value)
    const open = billing_set.map((bill) => bill.receipt_outstanding)
    // The contract has one lift, so the open amount of the lift must equal that of the bill on
    // every reading.
    expect(ofLifts).toEqual(open)
    return [val.excess, ...open]
  }
  // 1,000 of 1,700 pay the first bill. The excess of 700 and 200 more are paid for the second one.
  const cheque = pay({ amt: 1700, previous_excess: 0, total_excess: 700 }, [1000])
  // The 900 for the second bill are the carried excess of 700 plus the 200 of this receipt, which
  // leaves no excess.
  pay({ amt: 200, previous_excess: 700, total_excess: 0 }, [0, 900])
  expect(await read()).toEqual([0, 0, 100])
  await asha('PUT', `/tapi/receipt/${cheque}`, { receipt: { status: 'Realization Rejected' } })
  // Without the first receipt its 1000 for the first bill are gone, and so is the excess of 700
  // used for the second. Only the 200 paid by the second receipt remain, so 1000 - 200 = 800 are
  // open there.
  expect(await read()).toEqual([0, 1000, 800])
})

test('leaves the excess of a receipt for later bills again if the receipt that had used it is rejected', async () => {
  const backend = createBackend()
  const asha = await signIn('Administrator', 'acme', backend)
  const contract_id = 900
  const pay = (fields: object) => backend.insert('receipt', { contract_id, status: 'Approved', ...fields }).id
  const excess = async () => {
    const question = `contract_id=${contract_id}&exist_data_flag=false`
    const { body } = await asha('GET', `/tapi/get_receipt_allocation_data?${question}`)
    return (body.val as { excess: number }).excess
  }
  // This receipt spends 1000 on bills and carries 700 forward. The next has 700 + 300 and keeps
  // 50, so it spends 950. The last spends its 950 and the remaining 50.
  pay({ amt: 1700, previous_excess: 0, total_excess: 700 })
  const cheque = pay({ amt: 300, previous_excess: 700, total_excess: 50 })
  pay({ amt: 950, previous_excess: 50, total_excess: 0 })
  expect(await excess()).toBe(0)
  await asha('PUT', `/tapi/receipt/${cheque}`, { receipt: { status: 'Realization Rejected' } })
  // The rejected receipt had spent 950, of which 300 were its own money. The other 650 came from
  // the first receipt's excess and become available again.
  expect(await excess()).toBe(650)
})

test('charges for a renewed contract only until the new one begins, in the report and for receipts', async () => {
  // The clock is fixed at noon on 15 September, since months count from 0 here. All three payments
  // below have therefore fallen due, and only the renewal can exclude one.
  const backend = createBackend({ now: () => new Date(2026, 8, 15, 12) })
  const asha = await signIn('Administrator', 'acme', backend)
  const { id: new_contract_id } = backend.insert('contract_details', { status: 'Contract Approved' })
  // The start of these terms is the day from which the new contract charges, and so the limit for
  // the old one.
  const terms = { contract_detail_id: new_contract_id, version: 1, payment_start_date: '2026-08-01' }
  backend.insert('contract_payment_schedule', terms)
  const renewed = { status: 'Contract Renewed', new_contract_id, entity_id: 1 }
  const { id } = backend.insert('contract_details', renewed)
  for (const payment_date of ['2026-07-01', '2026-08-01', '2026-09-01']) {
    const due = { contract_detail_id: id, version: 1, payment_date, total_amount: 1180 }
    // One payment was billed before the renewal.
    backend.insert('contract_consolidate_payment', { ...due, bill_flag: payment_date === '2026-08-01' })
  }
  const report = await asha('POST', '/tapi/outstanding_reports', { contract_no_id: [id] })
  // July lies before the new contract, and August was already billed, so both count: 2 x 1180 =
  // 2360. The unbilled September payment belongs to the time of the new contract.
  expect((report.body.data as Row[]).map((row) => row.balance_amt)).toEqual([2360])
  const open = await asha('GET', `/tapi/get_receipt_allocation_data?contract_id=${id}&exist_data_flag=false`)
  const days = (open.body.data as Row[]).map((bill) => bill.payment_date)
  // The bills offered for a receipt must follow the same limit as the report.
  expect(days).toEqual(['2026-07-01', '2026-08-01'])
})
