import { expect, test } from 'vitest'
import { createBackend } from '../../backend/backend'
import { openClient } from '../../test/client'
import { withChangedResponse } from '../../test/changed-response'
import { approvalOf } from './decide'
import { updateRecordStatus } from './record-status'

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
  await openClient('/profile', { backend, as: turn.user_id === 1 ? 'admin' : 'manager' })

  const record = Number(turn.transaction_type_id)
  const approval = approvalOf(type, record)
  expect(await approval.isOpen()).toBe(true)
  await approval.decide(action, 'Too dear')
  await updateRecordStatus(type, record)
  expect(rows().find(({ id }) => id === turn.id)).toMatchObject({ approved_status: status })
  expect(await approval.isOpen()).toBe(false)
})

test('uses the inbox if the response holds only rows of other records', async () => {
  const samples = createBackend()
  const open = { open_seq: true, approved_status: 'Just Created' }
  const [receipt, customer] = ['Receipt', 'Customer'].map((transaction_type) =>
    samples.row('approval_process', { transaction_type, ...open }),
  )
  const backend = withChangedResponse(samples, 'approval_process?', () => ({ data: [customer] }))
  await openClient('/profile', { backend, as: receipt!.user_id === 1 ? 'admin' : 'manager' })
  await approvalOf('Receipt', Number(receipt!.transaction_type_id)).decide('approve')
  const statusOf = ({ id }: { id: number }) => samples.row('approval_process', { id }).approved_status
  expect([receipt!, customer!].map(statusOf)).toEqual(['Approved', 'Just Created'])
})
