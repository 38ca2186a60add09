import { expect, test, vi } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import CopyLiftDialog from './CopyLiftDialog.vue'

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
  await client.fill('Ref. Type Value', '0102')
  await client.see('This number is in use')
  await client.click('ok')
  expect(await client.valueOf('Ref. Type Value')).toBe('')

  await client.fill('Ref. Type Value', '077')
  client.cutOff('POST', `tapi/lift/${lift!.id}/copy`)
  await client.click('Copy Lift')
  await client.see('This may not have been saved')
  client.reconnect()
  client.fail('GET', 'tapi/get_lift_approved_Dataset', 404)
  await client.click('Copy Lift')
  await expect.poll(() => onCopied).toHaveBeenCalledWith(copies()[0]!.id)
  expect(copies()).toHaveLength(1)
  expect(copies()[0]!.customer_id).toBe(lift!.customer_id)
  const steps = client.backend.rows('approval_process')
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
  await client.choose('Reference Type', 'MOD')
  expect(await client.valueOf('Ref. Type Value')).toBe('')
  await client.choose('Reference Type', 'TPN')
  expect(await client.valueOf('Ref. Type Value')).toBe(number)
  expect(client.sent('POST', 'tapi/tpn_number')).toHaveLength(1)
})

test('offers the next TPN number if another lift already has the first one', async () => {
  const { client, onCopied } = await openDialog()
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

test('adds a lift with the same details if the server cannot copy lifts', async () => {
  const { client, onCopied, copies, lift } = await openDialog(false)
  await client.choose('Reference Type', 'LO')
  await client.fill('Ref. Type Value', '77')
  await client.click('Copy Lift')
  await expect.poll(() => onCopied).toHaveBeenCalledWith(copies()[0]!.id)
  const { customer_id, building_id, capacity } = lift!
  expect(copies()).toMatchObject([{ customer_id, building_id, capacity }])
})
