/*
 * Drives the dialog that copies a lift, against a sample backend. Several tests cut the connection
 * during the copy request and then retry, change the number or cancel, to prove that one copy
 * exists and goes to approval. The others cover proposed TPN numbers and the fields that a copy
 * takes over. Results are read from the rows of the backend, not just from the screen.
 */
import { expect, test, vi } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { $api } from '@/frame/requests/http'
import { openClient } from '../../../test/client'
import CopyLiftDialog from './CopyLiftDialog.vue'

/**
 * Shows the dialog for L-001, whose own reference is LO-101. `copies` reads the rows afresh on
 * each call and finds them by the stored number 77, so a test that uses it has to enter 77 or 077.
 */
async function openDialog(withProposals = true) {
  const client = await openClient('/building', { backend: createBackend({ withProposals }) })
  const onCopied = vi.fn()
  const lift = client.backend.rows('lift').find(({ lift_code }) => lift_code === 'L-001')
  await client.show('/copy', CopyLiftDialog, { modelValue: lift, onCopied })
  await client.see('Ref. No LO-101')
  const copies = () => client.backend.rows('lift').filter((row) => row.reference_type_value === '77')
  return { client, onCopied, copies, lift }
}

test('copies a lift only once after a lost response, with its own number, and sends it for approval', async () => {
  const { client, onCopied, copies, lift } = await openDialog()
  await client.choose('Reference Type', 'LO')
  // Leading zeros do not make a number different: 0102 is refused as in use, and 077 below is
  // stored as 77, which is how `copies` finds it.
  await client.fill('Ref. Type Value', '0102')
  await client.see('This number is in use')
  await client.click('ok')
  expect(await client.valueOf('Ref. Type Value')).toBe('')

  await client.fill('Ref. Type Value', '077')
  client.cutOff('POST', `tapi/lift/${lift!.id}/copy`)
  await client.click('Copy Lift')
  await client.see('This may not have been saved')
  client.reconnect()
  // The second attempt has to recognise the earlier copy even while this list answers 404.
  client.fail('GET', 'tapi/get_lift_approved_Dataset', 404)
  await client.click('Copy Lift')
  // The argument is read once, before the polling starts. That works because the first attempt has
  // already left a copy in the backend.
  await expect.poll(() => onCopied).toHaveBeenCalledWith(copies()[0]!.id)
  expect(copies()).toHaveLength(1)
  expect(copies()[0]!.customer_id).toBe(lift!.customer_id)
  const steps = client.backend.rows('approval_process')
  // The response with the new id was lost at first, so the approval steps can only be tied to the
  // copy once it has been found again.
  expect(steps.filter((row) => row.transaction_type_id === copies()[0]!.id)).not.toEqual([])
})

test('reports the copy if the number is changed after a lost response, and sends it for approval', async () => {
  const { client, onCopied, copies, lift } = await openDialog()
  await client.choose('Reference Type', 'LO')
  await client.fill('Ref. Type Value', '77')
  client.cutOff('POST', `tapi/lift/${lift!.id}/copy`)
  await client.click('Copy Lift')
  await client.see('This may not have been saved')
  client.reconnect()
  // Lift 77 already exists at this point. Sending 78 as a new copy would leave two lifts, so the
  // dialog has to report LO-77 and must not call `onCopied` as if 78 had been saved.
  await client.fill('Ref. Type Value', '78')
  await client.click('Copy Lift')
  await client.see('The lift has already been copied as LO-77.')
  expect(onCopied).not.toHaveBeenCalled()
  expect(client.backend.rows('lift').filter((row) => row.reference_type_value === '78')).toEqual([])
  const steps = client.backend.rows('approval_process')
  expect(steps.filter((row) => row.transaction_type_id === copies()[0]!.id)).not.toEqual([])
})

test('sends the copy for approval if the user cancels after a lost response', async () => {
  const { client, copies, lift } = await openDialog()
  await client.choose('Reference Type', 'LO')
  await client.fill('Ref. Type Value', '77')
  client.cutOff('POST', `tapi/lift/${lift!.id}/copy`)
  await client.click('Copy Lift')
  await client.see('This may not have been saved')
  client.reconnect()
  // Cancelling does not undo a copy that reached the server. Without this step the copy would
  // exist but never be sent for approval.
  await client.click('Cancel')
  await client.see('The lift has already been copied as LO-77.')
  const steps = client.backend.rows('approval_process')
  expect(steps.filter((row) => row.transaction_type_id === copies()[0]!.id)).not.toEqual([])
})

test('loads a TPN number from the server, and offers the same one until it is used', async () => {
  const { client } = await openDialog()
  await client.choose('Reference Type', 'TPN')
  const number = await client.valueOf('Ref. Type Value')
  expect(number).toMatch(/^\d+$/)
  // Another type empties the field, but the TPN number is remembered. Choosing TPN again shows the
  // same number without a second POST, so no number is skipped.
  await client.choose('Reference Type', 'MOD')
  expect(await client.valueOf('Ref. Type Value')).toBe('')
  await client.choose('Reference Type', 'TPN')
  expect(await client.valueOf('Ref. Type Value')).toBe(number)
  expect(client.sent('POST', 'tapi/tpn_number')).toHaveLength(1)
})

test('offers the next TPN number if another lift already has the first one', async () => {
  const { client, onCopied } = await openDialog()
  // Occupies number 1 after the dialog has opened but before a number is requested. The dialog
  // therefore offers 1, learns on saving that it is taken, and moves on to 2.
  client.backend.insert('lift', { reference_type: 'TPN', reference_type_value: '1', status: 'Approved' })
  await client.choose('Reference Type', 'TPN')
  await expect.poll(() => client.valueOf('Ref. Type Value')).toBe('1')
  await client.click('Copy Lift')
  await client.see('This number is in use')
  await client.click('ok')
  await expect.poll(() => client.valueOf('Ref. Type Value')).toBe('2')
  await client.click('Copy Lift')
  await expect.poll(() => onCopied).toHaveBeenCalled()
})

// `can` becomes `withProposals`, so the same result is expected from a backend with the copy
// function and from one without it.
test.each([
  ['copies lifts', true],
  ['cannot copy lifts', false],
])('copies the details and the work of a lift, but not its own numbers, if the server %s', async (_, can) => {
  const { client, onCopied, copies, lift } = await openDialog(can)
  // Gives the first lift values that a copy must not inherit. Without them, the checks for blank
  // fields could pass just because the source was blank too.
  const { customer_id, building_id, capacity, id: lift_id } = lift!
  const numbers = { license_no: 'L7', tpn_no: 'T7', mod_no: 'M7', os_amount_against_install: '5000' }
  const license = { license_date: '2026-01-05', file_upload: 'license.png', mother_board_serial_no: 'B7' }
  await $api.put(`lift/${lift_id}`, { lift: { ...numbers, ...license } })
  client.backend.insert('lift_spare_parts', { lift_id, spare_parts_id: 1, spare_group_id: 1 })
  await client.choose('Reference Type', 'LO')
  await client.fill('Ref. Type Value', '77')
  await client.click('Copy Lift')
  await expect.poll(() => onCopied).toHaveBeenCalledWith(copies()[0]!.id)
  // Numbers and amounts are emptied to '', whereas the licence date and its file become null.
  const blank = { license_no: '', tpn_no: '', mod_no: '', os_amount_against_install: '' }
  const unlicensed = { license_date: null, file_upload: null, mother_board_serial_no: '' }
  expect(copies()).toMatchObject([{ customer_id, building_id, capacity, ...blank, ...unlicensed }])
  const workOf = (id: unknown) => client.backend.row('scope_of_work', { lift_id: id }).policy_id
  expect(workOf(copies()[0]!.id)).toBe(workOf(lift_id))
  expect(client.backend.row('lift_spare_parts', { lift_id: copies()[0]!.id })).toMatchObject({
    spare_parts_id: 1,
  })
})
