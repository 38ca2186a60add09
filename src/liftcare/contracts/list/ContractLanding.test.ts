/*
 * Checks the rules behind the rows of contracts and deposits: which buttons a row offers, how its
 * status reads, and when a receipt is due. The first tests call the list functions directly with
 * partial rows, so a failure there points at a single condition. The later ones store and decide
 * on deposits, through an opened client or straight through the functions behind it.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../../test/client'
import { decideOnDeposit, emptyDeposit, type Deposit } from '../deposits/deposit'
import { depositWriter } from '../deposits/store-deposit'
import { contractApproved, statusCell, type ListedContract } from './contract-lists'
import { depositRow, isReceiptDue, type ListedDeposit, type StoredDeposit } from './deposit-list'

const contract = (fields: Partial<ListedContract>): ListedContract => ({
  id: 1,
  status: 'Contract Approved',
  contract_no: 'CN-1',
  lift_count: 2,
  pending_demerge_count: 0,
  ...fields,
})

// The list reads the user id and the rights while it is being built, so the client is opened
// before `contractApproved` is called.
test('offers only the actions that are possible for an approved contract', async () => {
  await openClient('/Contract')
  // Evaluates `when` but not `right`, so a button that the user has no right to would still be
  // named here.
  const offered = (fields: Partial<ListedContract>) =>
    contractApproved()
      .buttons!.filter(({ when }) => !when || when(contract(fields)))
      .map(({ name }) => name)
  const rest = ['View', 'Add Deposits', 'Book Receipt']
  const running = [...rest, 'Cancel Contract']
  expect(offered({})).toEqual([...running, 'Demerge Lift', 'Convert to pdf'])
  // The text '0' counts as no pending demerge, but a single lift cannot be split off, so 'Demerge
  // Lift' goes.
  expect(offered({ pending_demerge_count: '0', lift_count: 1 })).toEqual([...running, 'Convert to pdf'])
  // One pending request swaps 'Demerge Lift' for 'Review Demerge', and the existing deposit hides
  // 'Add Deposits'.
  expect(offered({ pending_demerge_count: '1', deposit_cnt_id: 4 })).toEqual([
    'View',
    'Book Receipt',
    'Cancel Contract',
    'Review Demerge',
    'Convert to pdf',
  ])
  // An unknown count is not zero: neither demerge button may appear.
  expect(offered({ pending_demerge_count: null })).toEqual([...running, 'Convert to pdf'])
  expect(offered({ status: 'Merged with O/S', pending_demerge_count: 1 })).toEqual([
    ...rest,
    'Review Demerge',
  ])
})

test('names the newer contract in the status, and marks government customers without a deposit', () => {
  expect(statusCell(contract({ status: 'Merged with O/S', new_contract_no: 'CN-2' })).text).toBe(
    'Merged with O/S-CN-2',
  )
  const lacks = (fields: Partial<ListedContract>) =>
    statusCell(contract({ customer_type: 'Government', ...fields })).lacksDeposit
  // The warning needs a government customer and no deposit; changing either one clears it.
  expect([lacks({}), lacks({ deposit_cnt_id: 3 }), lacks({ customer_type: 'Private' })]).toEqual([
    true,
    false,
    false,
  ])
})

test.each([true, 1, '1', 'true'])(
  'recognises a security deposit by the flag %j, and expects a receipt once it is approved',
  (deposit_type) => {
    // The two amounts differ so that the result shows which one was picked. The blank total falls
    // back to `emd_amount`, hence '20' and not '50'.
    const stored = {
      deposit_type,
      sd_amount: '50',
      emd_amount: '20',
      total_value: null,
      sd_due_date: '2027-01-01',
    } as StoredDeposit
    expect(depositRow(stored)).toMatchObject({
      deposit_type: 'SD',
      amount: '50',
      due_date: '2027-01-01',
      total_value: '20',
    })
    const due = (status: string, pending_amount: string | null, receipt_status: string | null) =>
      isReceiptDue({ status, pending_amount, receipt_status } as ListedDeposit)
    expect(due('Deposit Approved', null, null)).toBe(true)
    expect(due('Deposit Approved', '10', 'Approved')).toBe(true)
    // A pending amount without a receipt status gives no receipt, unlike the line above, where the
    // status is set.
    expect(due('Deposit Approved', '10', null)).toBe(false)
    expect(due('Deposit Created', null, null)).toBe(false)
    expect(due('Deposit Approved', '0.00', 'Approved')).toBe(false)
  },
)

test('lets an administrator filter new deposits and approve one', async () => {
  const client = await openClient('/Contract')
  await client.see('CN-1201')
  await client.click('Deposits')
  await client.see('D-102')
  await client.click('Filter Deposit Type')
  await client.choose('Deposit Type', 'EMD')
  await (await client.beside('Deposit Type Search')).click('Search')
  await client.missAfterwards('D-102')
  await client.click('Approve D-101')
  await client.see('earnest money deposit')
  await client.click('Approve')
  await client.see('Deposit Approved Successfully')
  expect(client.backend.rows('deposits')[0]).toMatchObject({ status: 'Deposit Approved' })
  // The approval above is already stored, so a second decision on the deposit must fail.
  await expect(decideOnDeposit(1, 'Deposit Rejected', null)).rejects.toThrow(
    'This deposit has already been decided on.',
  )
})

test('rejects a deposit without an amount, or with a due date before its instrument date', async () => {
  await openClient('/Contract')
  const store = (fields: Partial<Deposit>) => depositWriter(() => 1)({ ...emptyDeposit(), ...fields })
  // With the flag set, the value in `emd_amount` does not count as the amount, so the writer still
  // asks for one.
  await expect(store({ deposit_type_flag: true, emd_amount: '500' })).rejects.toThrow('Enter the amount')
  // The due date is one day before the instrument date, the smallest gap that must be refused.
  const dates = { emd_instrument_date: '2026-12-20', emd_due_date: '2026-12-19' }
  await expect(store({ emd_amount: '500', ...dates })).rejects.toThrow('Due Date: Not before 20-12-2026')
})
