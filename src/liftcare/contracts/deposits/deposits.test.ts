/*
 * Checks how deposits of a contract are created, changed, converted between earnest money and
 * security deposits, and decided on. Some cases call `depositWriter`, `sharedDeposit` and
 * `decideOnDeposit` directly, while others click through the pages. Either way, the result is read
 * from the rows of the test backend. A writer remembers which kinds of deposit it has opened or
 * saved, so calling one writer again stands for the same window, and a second writer for another
 * window. The order of the writes matters, because each builds on what the earlier ones left in
 * that memory and in the rows.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { withChangedResponse } from '../../../../test/changed-response'
import { $api } from '@/frame/requests/http'
import { decideOnDeposit, emptyDeposit, sharedDeposit, type Deposit, type StoredDeposit } from './deposit'
import { depositWriter } from './store-deposit'

/**
 * `more` is spread last, so it can also set the flag and `sd_amount`. The result is then a
 * security deposit that still carries earnest money, as when a user fills in both.
 */
const earnest = (emd_amount: string, more: Partial<Deposit> = {}): Deposit => ({
  ...emptyDeposit(),
  emd_amount,
  ...more,
})

/**
 * `stored` reads the rows anew on each call, so it can be called after each write. It keeps to one
 * contract, because the backend may hold deposits of others.
 */
async function openDeposits(options?: Parameters<typeof createBackend>[0]) {
  const { backend } = await openClient('/Contract', { backend: createBackend(options) })
  const contract_id = backend.row('contract_details', { contract_no: 'CN-1002' }).id as number
  const stored = () => backend.rows('deposits').filter((row) => row.contract_id === contract_id)
  return { backend, contract_id, stored }
}

test('keeps the entries of two users who change the same deposit', async () => {
  const { contract_id, stored } = await openDeposits()
  await depositWriter(() => contract_id)(earnest('5000.50'))
  // Both forms are opened before either one saves, so both start from 5000.50, which `depositForm`
  // shows as "5000.5".
  const windows = [0, 1].map(() => sharedDeposit(stored()[0]!.id))
  const [one, other] = (await Promise.all(windows.map(({ open }) => open()))) as [Deposit, Deposit]
  await windows[0]!.change({ ...one, emd_amount: '6000' })
  // This form still holds the old amount, but its user did not touch it. Saving must send the new
  // number without putting 5000.5 back over 6000.
  await windows[1]!.change({ ...other, emd_instrument_no: '77' })
  expect(stored()).toMatchObject([{ emd_amount: '6000', emd_instrument_no: '77' }])
  // Now both users have changed the same field: this window started from 5000.5, and the other has
  // stored 6000. Overwriting that silently would lose an entry, so the change is refused.
  const late = windows[1]!.change({ ...other, emd_amount: '7000' })
  await expect(late).rejects.toThrow('Someone else has changed')
})

test('rejects a second deposit from another window, and approves only the amount that the user has seen', async () => {
  const { contract_id, stored } = await openDeposits()
  const windows = [0, 1].map(() => depositWriter(() => contract_id))
  await windows[0]!(earnest('5000'))
  // The second writer has saved nothing itself, so `needNoOther` finds a deposit that it does not
  // own. The first writer may go on to 4000 below, because that changes its own deposit.
  await expect(windows[1]!(earnest('5000'))).rejects.toThrow('already has a deposit')
  await windows[0]!(earnest('4000'))
  expect(stored()).toMatchObject([{ emd_amount: '4000' }])

  const { id } = stored()[0]!
  // The comparison is made in hundredths: 4000 is stored and 5000 was seen, so the decision stops
  // before anything is written.
  await expect(decideOnDeposit(id, 'Deposit Approved', '5000')).rejects.toThrow('The amount is now 4,000.00')
  await decideOnDeposit(id, 'Deposit Approved', '4000')
  expect(stored()).toMatchObject([{ status: 'Deposit Approved' }])
})

test('saves another deposit after the first was rejected, even if its list does not name the contract', async () => {
  const backend = createBackend({ withProposals: false })
  const rejected = { ...backend.row('deposits', { reference_no: 'D-101' }), status: 'Deposit Rejected' }
  backend.insert('deposits', rejected)
  const client = await openClient('/Contract', { backend })
  await client.click('Deposits')
  await client.click('Add Deposits D-101')
  await client.fill('Amount', '30000')
  // The failed attempt must leave the form usable: the second click on Save has to create the
  // deposit with the same entries.
  client.fail('POST', 'tapi/deposits')
  await client.click('Save')
  await client.see('Not saved.')
  await client.click('Save')
  await client.at('/Contract')
  const { contract_id } = rejected as Record<string, unknown>
  expect(backend.rows('deposits').at(-1)).toMatchObject({
    contract_id,
    status: 'Deposit Created',
    emd_amount: '30000',
  })
  // A rejected deposit does not block a new one, but its replacement does. This new writer does
  // not own the 30000 that was just saved, and it is of the same kind.
  await expect(depositWriter(() => Number(contract_id))(earnest('30000'))).rejects.toThrow('already has')
})

test('changes and approves a deposit even if only the address for receipts exists', async () => {
  const { contract_id, stored } = await openDeposits({ withProposals: false })
  const write = depositWriter(() => contract_id)
  await write(earnest('5000'))
  // The second write is a change, so it goes through `writeDeposit`. That falls back to
  // `update_deposit_data` when the first address is not found, then reads the deposit again to
  // compare the amounts. The decision below takes the same path and also compares the status.
  await write(earnest('4000'))
  await decideOnDeposit(stored()[0]!.id, 'Deposit Approved', '4000')
  expect(stored()).toMatchObject([{ emd_amount: '4000', status: 'Deposit Approved' }])
})

test('says so if the server accepts a decision on a deposit, but does not save it', async () => {
  const samples = createBackend({ withProposals: false })
  const { id, emd_amount } = samples.row('deposits', { status: 'Deposit Created' })
  // The amount has to match, or `decideOnDeposit` would stop before writing. The status stays the
  // same however often it is read, so the check after the write finds "Deposit Created" where
  // "Deposit Approved" was sent.
  const unchanged = { data: { id, emd_amount, status: 'Deposit Created' } }
  await openClient('/Contract', {
    backend: withChangedResponse(samples, 'get_deposit_view_data', () => unchanged),
  })
  const decision = decideOnDeposit(id, 'Deposit Approved', String(emd_amount))
  await expect(decision).rejects.toThrow('nothing was saved')
})

test('does not save earnest money a second time with the security deposit', async () => {
  const { contract_id, stored } = await openDeposits()
  const write = depositWriter(() => contract_id)
  await write(earnest('5000', { tender_fee: '100' }))
  // The earnest amount is still filled in, so this is a second deposit and not a corrected kind.
  // The entries are split: 5500 and the fee go to the existing row, 9000 to a new one.
  await write(earnest('5500', { tender_fee: '100', deposit_type_flag: true, sd_amount: '9000' }))
  expect(stored()).toMatchObject([
    { deposit_type_flag: false, emd_amount: '5500', tender_fee: '100', sd_amount: null },
    { deposit_type_flag: true, emd_amount: null, tender_fee: null, sd_amount: '9000' },
  ])
})

test('saves earnest money and a security deposit separately if they are entered together', async () => {
  const { contract_id, stored } = await openDeposits()
  const write = depositWriter(() => contract_id)
  const both = earnest('5000', { tender_fee: '100', deposit_type_flag: true, sd_amount: '9000' })
  // Earnest money is written first, and its kind is marked as owned at once. Without that mark,
  // `needNoOther` would take the new row for someone else's deposit and refuse the security part.
  await write(both)
  await write({ ...both, emd_amount: '5500' })
  expect(stored()).toMatchObject([
    { deposit_type_flag: false, emd_amount: '5500', tender_fee: '100', sd_amount: null },
    { deposit_type_flag: true, emd_amount: null, tender_fee: null, sd_amount: '9000' },
  ])
})

test.each(['saved before', 'opened'])(
  'changes a security deposit that was %s into earnest money',
  async (how) => {
    const { contract_id, stored } = await openDeposits()
    const first = depositWriter(() => contract_id)
    const security = { ...emptyDeposit(), deposit_type_flag: true, sd_amount: '9000' }
    await first(security)
    const opened = { ...security, contract_id, id: Number(stored()[0]!.id), status: 'Deposit Created' }
    const write = how === 'opened' ? depositWriter(() => contract_id, opened) : first
    // `sd_amount` keeps its 9000, like a hidden field on the page. `partOf` has to drop it when
    // the deposit changes kind.
    const corrected = { ...security, deposit_type_flag: false, emd_amount: '9000' }
    await write(corrected)
    // After the turn, the writer for earnest money must be the one that holds the existing row.
    // Otherwise this would create a second deposit.
    await write({ ...corrected, emd_amount: '8000' })
    expect(stored()).toMatchObject([{ deposit_type_flag: false, emd_amount: '8000', sd_amount: null }])
    // Here the earnest amount is present, so nothing is turned: the row goes from 8000 to 9000,
    // and 7000 becomes a new security deposit.
    await write({ ...corrected, deposit_type_flag: true, sd_amount: '7000' })
    expect(stored()).toMatchObject([{ emd_amount: '9000' }, { emd_amount: null, sd_amount: '7000' }])
  },
)

test('changes earnest money into a security deposit if its amount was removed', async () => {
  const { contract_id, stored } = await openDeposits()
  const write = depositWriter(() => contract_id)
  await write(earnest('5000'))
  const security = { ...emptyDeposit(), deposit_type_flag: true, sd_amount: '9000' }
  // `emd_amount` is null here, which marks a corrected kind, so the same row is converted. Going
  // back to 4000 below converts it again, although `sd_amount` is still filled in.
  await write(security)
  expect(stored()).toMatchObject([{ deposit_type_flag: true, emd_amount: null, sd_amount: '9000' }])
  await write({ ...security, deposit_type_flag: false, emd_amount: '4000' })
  expect(stored()).toMatchObject([{ deposit_type_flag: false, emd_amount: '4000', sd_amount: null }])
})

test('keeps earnest money in an older security deposit if it cannot be saved separately', async () => {
  const { backend } = await openClient('/Contract')
  const { id: contract_id } = backend.row('contract_details', { contract_no: 'CN-1002' })
  const both = earnest('5000', { deposit_type_flag: true, sd_amount: '9000' })
  const saved = { contract_id, status: 'Deposit Created' }
  const { id } = backend.insert('deposits', { ...both, ...saved })
  // This second earnest deposit is not owned by the writer, so the 5000 cannot be split off into a
  // row of its own.
  backend.insert('deposits', { ...earnest('3000'), ...saved })
  const opened = { ...both, ...saved, id } as StoredDeposit
  const write = depositWriter(() => Number(contract_id), opened)
  // The earnest part is tried first and fails, so the security part is never sent. In the opposite
  // order, the old row would already have lost its 5000.
  await expect(write({ ...both, sd_amount: '9500' })).rejects.toThrow('already has a deposit')
  expect(backend.row('deposits', { id })).toMatchObject({ emd_amount: '5000', sd_amount: '9000' })
})

test('drops the entries for earnest money when the deposit becomes a security deposit', async () => {
  const { backend } = await openClient('/')
  const { id, contract_id } = backend.row('deposits', { status: 'Deposit Created' })
  const client = await openClient(`/deposits/add?cont_id=${contract_id}&deposit_id=${id}`, { backend })
  // Waits until the stored deposit has filled the form, so that the clicks below act on loaded
  // entries.
  await expect.poll(() => client.valueOf('Tender Fee')).toBe('500')
  await client.click('Security Deposit')
  await client.fill('Amount', '30000')
  await client.click('Save')
  await client.at('/Contract')
  expect(backend.row('deposits', { id })).toMatchObject({
    deposit_type_flag: true,
    tender_fee: null,
    emd_amount: null,
    sd_amount: '30000',
  })
  const { data } = await $api.get(`get_deposits_landing_data?deposit_no_id=${id}`)
  expect(data.data).toMatchObject([{ total_value: 30_000 }])
})

test('drops the amount of a security deposit when the user returns to earnest money', async () => {
  const { backend, contract_id, stored } = await openDeposits()
  const form = await openClient(`/deposits/add?cont_id=${contract_id}`, { backend })
  await form.click('Security Deposit')
  await form.fill('Amount', '25000')
  await form.click('Earnest Money Deposit')
  await form.fill('Amount', '25000')
  await form.click('Security Deposit')
  // Both amounts are filled in at this point, so saving now would create two deposits. Returning
  // to earnest money must leave one.
  await form.see('This creates two deposits: earnest money of 25,000.00 and a security deposit')
  await form.click('Earnest Money Deposit')
  await form.click('Save')
  await form.at('/Contract')
  expect(stored()).toMatchObject([{ emd_amount: '25000', sd_amount: null }])

  const change = await openClient(`/deposits/add?deposit_id=${stored()[0]!.id}`, { backend })
  await expect.poll(() => change.valueOf('Amount')).toBe('25000')
  await change.click('Security Deposit')
  await change.fill('Amount', '9000')
  await change.click('Earnest Money Deposit')
  await change.fill('Amount', '26000')
  await change.click('Save')
  await change.at('/Contract')
  expect(stored()).toMatchObject([{ emd_amount: '26000', sd_amount: null }])
})

test('saves a deposit that an approver adds, together with the approval', async () => {
  const { backend } = await openClient('/')
  const { id } = backend.row('contract_details', { status: 'Contract Generated' })
  const client = await openClient(`/Contract/Edit/${id}?flag=true&approve_flag=true`, {
    as: 'manager',
    backend,
  })
  await client.click('Next')
  await client.fill('Amount', '5000')
  // There is no separate click to save the deposit, so approving has to store it as well.
  await client.click('Approve')
  await client.at('/Contract')
  const added = backend.rows('deposits').filter(({ contract_id }) => contract_id === id)
  expect(added).toMatchObject([{ emd_amount: '5000' }])
})

test('changes the saved security deposit even if the server only sends its `deposit_type`', async () => {
  const samples = createBackend()
  const { id } = samples.row('contract_details', { status: 'Contract Resubmitted' })
  const deposit = { contract_id: id, status: 'Deposit Created', deposit_type_flag: true, sd_amount: '9000' }
  samples.insert('deposits', deposit)
  // Renames the flag in the answer. If the deposit were then read as earnest money, the change
  // below would not reach the security deposit.
  const backend = withChangedResponse(samples, 'contract_details_edit', (answer) => ({
    ...answer,
    deposits: (answer.deposits as Record<string, unknown>[]).map(({ deposit_type_flag, ...others }) => ({
      ...others,
      deposit_type: deposit_type_flag,
    })),
  }))
  const client = await openClient(`/Contract/Edit/${id}?flag=true`, { backend })
  await client.click('Next')
  const security = await client.beside('Extension Date')
  await security.fill('Amount', '8000')
  // An incomplete date must stop the save. Once it is cleared, the same form has to save 8000 to
  // the existing row.
  await security.fill('Extension Date', '3/2')
  await client.click('Save Deposit')
  await client.see('The deposit was not saved. Correct the marked entries.')
  await security.fill('Extension Date', '')
  await client.click('Save Deposit')
  await client.see('Deposit saved successfully')
  const stored = backend.rows('deposits').filter(({ contract_id }) => contract_id === id)
  expect(stored).toMatchObject([{ deposit_type_flag: true, sd_amount: '8000' }])
})
