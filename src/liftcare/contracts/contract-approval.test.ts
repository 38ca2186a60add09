/*
 * Checks how a contract approval tells whether a decision is the last one, whether others have
 * approved before, and what a rejection leaves in the contract. Each test prepares rows in a test
 * backend, opens a client and then calls the approval functions directly, without clicking through
 * pages. These calls go through the client opened last, so a client must be open before `$api` is
 * used, and opening another one changes who is signed in.
 */
import { expect, test } from 'vitest'
import { createBackend, type Backend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { withChangedResponse, without } from '../../../test/changed-response'
import { approvalOpener } from '@/approvals/ask-approvers'
import { readApprovalLevels } from '@/approvals/levels'
import { isLastDecision } from '@/approvals/rows'
import { $api } from '@/frame/requests/http'
import { dayjs, STORED_DATE } from '@/kit/values/dates'
import { contractApproval } from './contract-approval'
import { readApprovers } from './views/request'

/**
 * Records are found by contract number or by the name in the email address, so the tests need no
 * fixed ids.
 */
const begin = () => {
  const backend = createBackend({ withProposals: false })
  const idOf = (contract_no: string) => backend.row('contract_details', { contract_no }).id
  const userOf = (name: string) => backend.row('users', { email: `${name}@acme.co` }).id
  return { backend, idOf, userOf }
}

test('does not mistake one of several approvers for the last if the approval rows cannot be loaded', async () => {
  const { backend, idOf, userOf } = begin()
  const id = idOf('CN-1201')
  await openClient('/profile', { backend })
  const [, last] = await readApprovalLevels('Contract')
  // On an "AND" level each of the three users has to approve, so a single approval must not count
  // as the last decision.
  const approval_list = { ...last, users_id: ['asha', 'vikram', 'meera'].map(userOf), condition_apply: 'AND' }
  await $api.put(`approval_list/${last!.id}`, { approval_list })
  await $api.put(`contract_details/${id}`, { contract_details: { cancel_flag: true } })
  // The levels are read again here, because the ones loaded above don't contain the three
  // approvers yet.
  await approvalOpener('Contract', await readApprovalLevels('Contract'), { keepsStatus: true })(id)

  const client = await openClient('/profile', { backend, as: 'manager' })
  const approval = contractApproval(id)
  expect(await approval.completesLevel()).toBe(false)
  // Only this list shows whether the other approvers have decided.
  client.fail('GET', 'tapi/get_to_be_approved_contract')
  // The decision has to stop before anything is posted, which the next check confirms. Otherwise
  // an approval could go out while it is unknown whether it completes the level.
  await expect(approval.decide('approve')).rejects.toThrow('Its approvers could not be loaded.')
  expect(client.sent('POST', 'tapi/approval_process_bulk_all')).toHaveLength(0)
  // The failure applied to one request only, so the same approval object can load the list now and
  // go through.
  expect(isLastDecision(await approval.decide('approve'))).toBe(false)
})

// `ended` holds the positions of the levels to switch off: `[1]` is the second level, `[0, 1]` are
// the first two.
test.each([
  ['ends with one approval on an "OR" level', 'OR', [1], true],
  ['waits for the other approvers on an "AND" level', 'AND', [0, 1], false],
] as const)('a cancellation %s that was made inactive', async (_, condition_apply, ended, isLast) => {
  const { backend, idOf, userOf } = begin()
  const id = idOf('CN-1201')
  await openClient('/profile', { backend })
  const levels = await readApprovalLevels('Contract')
  const change = (place: number, approval_list: object) =>
    $api.put(`approval_list/${levels[place]!.id}`, { approval_list })
  await change(0, { users_id: [userOf('asha')] })
  // With "OR", one of these two users is enough, so the approval below is the last one. With
  // "AND", the other one is still needed.
  await change(1, { users_id: ['vikram', 'meera'].map(userOf), condition_apply })
  await $api.put(`contract_details/${id}`, { contract_details: { cancel_flag: true } })
  await approvalOpener('Contract', await readApprovalLevels('Contract'), { keepsStatus: true })(id)
  // The levels are switched off only after the request was opened, so it was made while they were
  // still active.
  for (const place of ended) await change(place, { active: false })

  await openClient('/profile', { backend, as: 'manager' })
  expect(isLastDecision(await contractApproval(id).decide('approve'))).toBe(isLast)
})

/**
 * Negative numbers give days in the past.
 */
const dayFromNow = (days: number) => dayjs().add(days, 'day').format(STORED_DATE)
test.each([
  ['begins after today', { effective_from: dayFromNow(1) }, true],
  ['had ended before the request', { effective_to: dayFromNow(-3) }, true],
  ['has ended since the request', { effective_to: dayFromNow(-1) }, false],
])('knows whether an approval is the last one if a later level %s', async (_, dates, isLast) => {
  const { backend, idOf, userOf } = begin()
  const id = idOf('CN-1201')
  await openClient('/profile', { backend })
  const later = (await readApprovalLevels('Contract')).at(-1)!.id
  const change = (approval_list: object) => $api.put(`approval_list/${later}`, { approval_list })
  await change({ users_id: [userOf('meera')] })
  // The request is dated two days ago. A level that ended three days ago was over by then and no
  // longer counts, so the approval is the last one. A level that ended yesterday was in force at
  // the time and still has to decide.
  const cancellation = { cancel_flag: true, cancellation_date: dayFromNow(-2) }
  await $api.put(`contract_details/${id}`, { contract_details: cancellation })
  await approvalOpener('Contract', await readApprovalLevels('Contract'), { keepsStatus: true })(id)
  // The dates change after the request was opened, so they can't affect how it was opened.
  await change(dates)

  await openClient('/profile', { backend, as: 'manager' })
  const { approval } = await readApprovers(id)
  expect(isLastDecision(await approval.decide('approve'))).toBe(isLast)
})

// The first case uses the backend as it is. The second ignores it and creates another one, whose
// answers leave out `approved_by`.
test.each([
  ['the approval rows', (backend: Backend) => backend],
  [
    'who has approved',
    () => withChangedResponse(createBackend(), 'approval_process?', without(['approved_by'])),
  ],
])(
  'finds out from the approval levels whether others have approved, if the server does not send %s',
  async (_, tell) => {
    // The ids come from the backend of `begin`, even if the client uses the other one. Both must
    // therefore give this contract and these users the same ids.
    const { backend, idOf, userOf } = begin()
    await openClient('/profile', { backend: tell(backend) })
    const approval = contractApproval(idOf('CN-1205'))
    expect(await approval.followsOthers(userOf('imran'))).toBe(true)
    expect(await approval.followsOthers(userOf('vikram'))).toBe(false)
  },
)

test('keeps the flag for earlier demerges when a new one is rejected, even if the server leaves out their lifts', async () => {
  const backend = createBackend()
  const { id } = backend.row('contract_details', { demerger_flag: true })
  const contract = () => backend.row('contract_details', { id })
  const [, , lift_id] = contract().lift_ids as number[]
  // An active row stands for a demerge that was completed earlier, here of the contract's third
  // lift.
  backend.insert('demerger_details', { contract_id: id, lift_id, entity_id: 1, active: true })
  const untold = withChangedResponse(backend, 'contract_details_edit', ({ data, ...answer }) => ({
    ...answer,
    data: { ...(data as object), demerged_ids: undefined },
  }))
  await openClient('/profile', { backend: untold, as: 'manager' })
  await approvalOpener('Contract', await readApprovalLevels('Contract'), { keepsStatus: true })(id)
  await openClient('/profile', { backend: untold })
  await contractApproval(id).decide('reject')
  // Only the requested lifts are dropped. The flag has to stay, because the third lift is still
  // demerged, although the server's answer did not mention it.
  expect(contract()).toMatchObject({ demerger_flag: true, new_demerged_ids: [] })
})
