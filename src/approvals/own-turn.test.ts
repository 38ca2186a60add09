/*
 * Decides records through the user's inbox when their own approval rows cannot be read or belong
 * to other records. Each test builds a backend, signs in the approver of a waiting row with
 * `openClient`, decides through `approvalOf` or `useDecision`, and then reads the stored rows back
 * from the backend.
 */
import { expect, test, vi } from 'vitest'
import { createBackend } from '../../backend/backend'
import { openClient } from '../../test/client'
import { withChangedResponse } from '../../test/changed-response'
import { approvalOf } from './decide'
import { updateRecordStatus } from './record-status'
import { useDecision } from './use-decision'

test.each([
  ['Customer', 'approve', 'Approved'],
  ['Lift', 'reject', 'Rejected'],
  ['Quotation', 'approve', 'Approved'],
  ['Quotation', 'reject', 'Rejected'],
  ['Quotation', 'resubmit', 'resubmitted'],
  ['Contract', 'approve', 'Approved'],
  ['Contract', 'reject', 'Rejected'],
  ['Receipt', 'approve', 'Approved'],
] as const)('for a %s whose rows cannot be loaded, the approver can %s', async (type, action, status) => {
  const backend = createBackend({ withProposals: false })
  const rows = () => backend.rows('approval_process').filter((row) => row.transaction_type === type)
  const turn = rows().find((row) => row.open_seq && row.approved_status === 'Just Created')!
  // User 1 signs in as admin and any other id as manager, so the chosen row must belong to one of
  // these two.
  await openClient('/profile', { backend, as: turn.user_id === 1 ? 'admin' : 'manager' })

  const record = Number(turn.transaction_type_id)
  const approval = approvalOf(type, record)
  expect(await approval.isOpen()).toBe(true)
  // `decideInInbox` forwards the reason only with a rejection; an approval sends null instead.
  await approval.decide(action, 'Too dear')
  await updateRecordStatus(type, record)
  expect(rows().find(({ id }) => id === turn.id)).toMatchObject({ approved_status: status })
  expect(await approval.isOpen()).toBe(false)
})

test('a retry only updates the record if the approval itself is saved', async () => {
  const backend = createBackend({ withProposals: false })
  const open = { transaction_type: 'Customer', open_seq: true, approved_status: 'Just Created' }
  const first = backend.row('approval_process', open)
  // A higher id makes this a later level, because `isEarlier` compares level ids as numbers.
  const approval_setting_id = Number(first.approval_setting_id) + 100
  backend.insert('approval_process', { ...first, approved_seq: approval_setting_id })
  // The same user also approves the second level, so a retry that decided again would land on this
  // row.
  const { id: _, ...next } = { ...first, approval_setting_id, open_seq: false }
  const { id } = backend.insert('approval_process', next)
  const client = await openClient('/profile', { backend, as: first.user_id === 1 ? 'admin' : 'manager' })
  const after = vi.fn()
  const decision = useDecision('Customer', Number(first.transaction_type_id), { code: () => 'C-1', after })

  // The decision itself is stored; only the status update that follows it fails.
  client.fail('GET', 'tapi/update_customer_status/')
  await decision.approve()
  await client.see('the record does not show it yet')
  await decision.approve()
  expect(after).toHaveBeenCalledOnce()
  // Still waiting, so the second attempt did not approve the next level.
  expect(backend.row('approval_process', { id }).approved_status).toBe('Just Created')
})

test('uses the inbox if the response holds only rows of other records', async () => {
  const samples = createBackend()
  const open = { open_seq: true, approved_status: 'Just Created' }
  const [receipt, customer] = ['Receipt', 'Customer'].map((transaction_type) =>
    samples.row('approval_process', { transaction_type, ...open }),
  )
  // A list with only the customer's row makes `readApprovalRows` throw `ForeignRowsError`, whereas
  // an empty list would be returned as no rows.
  const backend = withChangedResponse(samples, 'approval_process?', () => ({ data: [customer] }))
  await openClient('/profile', { backend, as: receipt!.user_id === 1 ? 'admin' : 'manager' })
  await approvalOf('Receipt', Number(receipt!.transaction_type_id)).decide('approve')
  const statusOf = ({ id }: { id: number }) => samples.row('approval_process', { id }).approved_status
  // The customer's row has to stay untouched although it was the only one in the response.
  expect([receipt!, customer!].map(statusOf)).toEqual(['Approved', 'Just Created'])
})
