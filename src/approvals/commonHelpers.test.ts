/*
 * Runs the approval functions against a mocked `$api`: sending a record to its approvers, loading
 * levels, deciding, and copying a rejection into the record. Most of the cases are about retries,
 * where the code must find out what an earlier attempt has already saved. The mocked server
 * returns the same `stored` array each time, so a test that changes a row in it changes what the
 * next read finds. That is how a save with a lost response is imitated.
 */
import { AxiosError, type AxiosResponse } from 'axios'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { toasts } from '@/kit/messages/toast'
import { openingRows, type ApprovalLevel } from './rows'
import {
  approvalOf,
  approvalOpener,
  arraysDeepEqual,
  insertApprovalDataset,
  readApprovalLevels,
} from './commonHelpers'

/**
 * The approver is user 5, not the signed-in user 7. Tests that decide on a row put 7 here instead.
 */
const levels: ApprovalLevel[] = [
  { id: 11, level: 'Level 1', transaction_type: 'Quotation', users_id: [5], condition_apply: 'OR' },
]

// Stored as text, but the requests below carry the number 7.
beforeEach(() => session.store({ USER_ID: '7' }))
// `toasts` is shared by all tests, so a message left over would be taken for one of the next test.
afterEach(() => {
  vi.restoreAllMocks()
  toasts.splice(0)
  session.empty()
})

/** Mocks the server: `calls` records the requests, and each response holds the given approval rows. */
function backend(stored: object[] = []) {
  const calls: string[] = []
  const answer = (method: string) => async (address: string, body?: unknown) => {
    // Only the second argument of a GET has `params`, so a POST or PUT is recorded by method and
    // address alone. Responses set with a `Once` mock bypass this function and are missing from
    // `calls`.
    calls.push(
      [
        method,
        address,
        ...Object.entries((body as { params?: object } | undefined)?.params ?? {}).flat(),
      ].join(' '),
    )
    return { data: { data: stored } }
  }
  return {
    calls,
    get: vi.spyOn($api, 'get').mockImplementation(answer('GET')),
    post: vi.spyOn($api, 'post').mockImplementation(answer('POST')),
    put: vi.spyOn($api, 'put').mockImplementation(answer('PUT')),
  }
}

const look = (type: string) => `GET /approval_process transaction_type ${type} transaction_type_id 70`
const rows = 'POST /approval_process__multiple_insert'

// Kinds differ when there are no levels: a Customer needs no request, a Quotation still gets its
// status, and an MR still sends rows but has no status to update.
test.each([
  ['Customer', levels, [rows, 'GET /update_customer_status/ id 70']],
  ['Customer', [], []],
  ['Quotation', levels, [rows, 'GET /update_quotation_status/ quotation_id 70']],
  ['Quotation', [], ['GET /update_quotation_status/ quotation_id 70']],
  ['MR', [], [rows]],
] as const)('sends what a saved %s with the levels %j needs', async (type, itsLevels, expected) => {
  const { calls } = backend()
  expect(await insertApprovalDataset(type, 70, [...itsLevels])).toBe(true)
  expect(calls).toEqual(expected)
})

test('reports a failure, and a retry sends only what is missing, even after a lost response', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const stored: object[] = []
  const { calls, post, get } = backend(stored)
  const tryAgain = async () => {
    const toast = toasts.shift()
    expect(toast).toMatchObject({ type: 'error', action: { name: 'Try again' } })
    await toast?.action?.run()
  }

  // This error does not show whether the rows were saved, so the retry looks for them first. It
  // finds none and sends them again.
  post.mockRejectedValueOnce(new Error('not sent'))
  expect(await insertApprovalDataset('Lift', 70, levels)).toBe(false)
  // Saves the row and then loses the response. The next retry finds a waiting row and only updates
  // the status, so the count of posts stays at 2.
  post.mockImplementationOnce(async () => {
    stored.push({ id: 2, approved_status: 'Just Created' })
    throw new Error('answer lost')
  })
  await tryAgain()
  expect(post).toHaveBeenCalledTimes(2)
  await tryAgain()
  expect(post).toHaveBeenCalledTimes(2)
  expect(calls.at(-1)).toBe('GET /update_lift_status/ id 70')
  expect(toasts).toEqual([])

  // Rows that cannot be loaded are sent again.
  post.mockRejectedValueOnce(new Error('answer lost'))
  // The waiting row is still in `stored`, so a read that worked would have prevented the fourth
  // post.
  get.mockRejectedValueOnce(new Error('404'))
  expect(await insertApprovalDataset('Lift', 70, levels)).toBe(false)
  await tryAgain()
  expect(post).toHaveBeenCalledTimes(4)
})

test.each([
  ['MRContract', 'cannot be read', true],
  ['MRContract', 'are not there', false],
  ['Quotation', 'cannot be read', false],
] as const)(
  'treats a retry that is rejected after a lost response as sent, for a %s whose rows %s: %s',
  async (type, rows, isDone) => {
    const { calls, post, get } = backend()
    const refusal = new AxiosError('', '', undefined, null, { status: 403 } as AxiosResponse)
    const open = approvalOpener(type, levels, { once: true })
    // A 403 proves that nothing was saved, so the second attempt sends the rows without looking
    // for them. Only the lost response makes the third attempt look.
    post.mockRejectedValueOnce(refusal)
    await expect(open(70)).rejects.toBe(refusal)
    post.mockRejectedValueOnce(new Error('answer lost'))
    await expect(open(70)).rejects.toThrow('answer lost')

    post.mockRejectedValueOnce(refusal)
    if (rows === 'cannot be read') get.mockRejectedValueOnce(refusal)
    // The refusal is passed on if the rows could be read and were not there, or if the kind does
    // not refuse repeated rows.
    if (!isDone) return expect(open(70)).rejects.toBe(refusal)
    await open(70)
    // The failed requests came from `Once` mocks, so the status update is the only one recorded.
    expect(calls).toEqual(['GET /update_mr_cont_status/ id 70'])
    expect(toasts).toMatchObject([{ type: 'warning', message: expect.stringContaining('Check the record') }])
  },
)

test('throws if the levels cannot be loaded, instead of returning none', async () => {
  const { get } = backend()
  // A response without a list is an error, as it would otherwise pass for a record that needs no
  // approval. An explicit null, further down, does mean no levels.
  get.mockResolvedValueOnce({ data: {} })
  await expect(readApprovalLevels('Lift')).rejects.toThrow()
  get.mockRejectedValueOnce(new Error('no answer'))
  await expect(readApprovalLevels('Lift')).rejects.toThrow()
  get.mockResolvedValueOnce({ data: { data: null } })
  await expect(readApprovalLevels('Lift')).resolves.toEqual([])
})

test.each([
  ['Lift', undefined, look('Lift'), 'PUT /approval_process_multiple_update'],
  [
    'Billing',
    undefined,
    'GET /get_approval_by_quotation module Billing quotation_detail_id 70',
    'PUT /approval_process_multiple_update',
  ],
  ['MR', 'Technical', 'GET /get_approval_by_MR mr_id 70', 'PUT /approval_process_multiple_update_mr'],
  ['MR', 'Commercial', 'GET /get_approval_by_MR_comm mr_id 70', 'PUT /approval_process_multiple_update'],
] as const)(
  'uses the right addresses for a decision on a %s (stage: %s)',
  async (type, stage, read, write) => {
    const level = { ...levels[0]!, transaction_type: type, users_id: [7], mr_approval_type: stage }
    // User 9 sends the record and user 7 approves it, so the two cannot be confused.
    const [row] = openingRows([level], 70, { userId: 9, now: '' })
    const stored = [{ ...row!, id: 1 }]
    const { calls, put } = backend(stored)
    const { isOpen, decide } = approvalOf(type, 70, { stage })
    expect(await isOpen()).toBe(true)
    await decide('approve')
    // `isOpen` and `decide` each read the rows, hence the same address twice.
    expect(calls).toEqual([read, read, write])

    // A retry does not send a saved decision again.
    stored[0]!.approved_status = 'Approved'
    expect(await isOpen()).toBe(false)
    // `toBe` compares identity: the retry returns the very row that was sent the first time.
    // Rejecting is a different decision, so it is no retry and fails.
    expect(await decide('approve')).toBe(put.mock.calls[0]![1])
    await expect(decide('reject')).rejects.toThrow('nothing left for you to decide')
    expect(put).toHaveBeenCalledOnce()
  },
)

test('a retry does not decide on the next level of the same user, but the next decision does', async () => {
  const both = [11, 12].map((id) => ({ ...levels[0]!, id, users_id: [7] }))
  const stored = openingRows(both, 70, { userId: 9, now: '' }).map((row, id) => ({ ...row, id }))
  const { put } = backend(stored)
  // Approves level 11 and opens level 12 for the same user before the response is lost. Going only
  // by the open row, a retry would approve level 12 unasked.
  put.mockImplementationOnce(async () => {
    stored[0]!.approved_status = 'Approved'
    stored[1]!.open_seq = true
    throw new Error('no answer')
  })
  const { decide } = approvalOf('Quotation', 70)
  await expect(decide('approve')).rejects.toThrow('no answer')
  // This retry finds level 11 approved and returns it without a request. That settles the first
  // decision, so the next call is a new one and goes to level 12.
  expect(await decide('approve')).toMatchObject({ approved_setting_id: 11 })
  expect(put).toHaveBeenCalledOnce()
  expect(await decide('approve')).toMatchObject({ approved_setting_id: 12 })
  expect(put).toHaveBeenCalledTimes(2)
})

test('saves a rejection in the record too, and a retry sends only that if only that has failed', async () => {
  const level = { ...levels[0]!, transaction_type: 'Customer' as const, users_id: [7] }
  const stored = [{ ...openingRows([level], 70, { userId: 9, now: '' })[0]!, id: 1 }]
  const { put } = backend(stored)
  // The mocks are used up in order: the first PUT saves the decision, the second fails on the
  // customer record, and the third gets the usual answer.
  put.mockImplementationOnce(async () => {
    stored[0]!.approved_status = 'Rejected'
    return { data: {} }
  })
  put.mockRejectedValueOnce(new Error('no answer'))
  const { decide } = approvalOf('Customer', 70)
  await expect(decide('reject', 'No papers')).rejects.toThrow('no answer')
  // The reason given with the retry is the one saved in the record.
  await decide('reject', 'No papers at all')
  expect(put.mock.calls.map(([address]) => address)).toEqual([
    '/approval_process_multiple_update',
    'customer_dtl/70',
    'customer_dtl/70',
  ])
  expect(put.mock.calls[2]![1]).toEqual({
    customer_dtl: {
      status: 'Customer Rejected',
      updated_by: 7,
      rejected_by: 7,
      rejected_on: expect.any(String),
      reason_for_rejection: 'No papers at all',
    },
  })
})

test("finishes another approver's rejection in their name", async () => {
  // `approved_by` and `approved_on` also hold who rejected and when. They become `rejected_by` and
  // `rejected_on`, while `updated_by` is the signed-in user.
  const row = { transaction_type_id: 70, approved_status: 'Rejected', approved_by: 5, approved_on: 'then' }
  const { put } = backend([row])
  await approvalOf('Customer', 70).finishRejection()
  expect(put).toHaveBeenCalledExactlyOnceWith('customer_dtl/70', {
    customer_dtl: expect.objectContaining({ updated_by: 7, rejected_by: 5, rejected_on: 'then' }),
  })
})

test('saves a rejection in the record even after a failed approval', async () => {
  const level = { ...levels[0]!, transaction_type: 'Customer' as const, users_id: [7] }
  const { put } = backend([{ ...openingRows([level], 70, { userId: 9, now: '' })[0]!, id: 1 }])
  // The row stays open, so the rejection that follows must count as a new decision and not as a
  // retry of the approval.
  put.mockRejectedValueOnce(new Error('not sent'))
  const { decide } = approvalOf('Customer', 70)
  await expect(decide('approve')).rejects.toThrow('not sent')
  await decide('reject', 'No papers')
  expect(put).toHaveBeenLastCalledWith('customer_dtl/70', {
    customer_dtl: expect.objectContaining({ status: 'Customer Rejected', reason_for_rejection: 'No papers' }),
  })
})

// The order of keys does not matter, but types do. In the fifth case both objects have one key and
// `a` reads as undefined in each, so comparing values alone would call them equal.
test.each([
  [[], [], true],
  [[{ a: 1, b: [2, { c: null }] }], [{ b: [2, { c: null }], a: 1 }], true],
  [[1], ['1'], false],
  [[1], [1, 2], false],
  [[{ a: undefined }], [{ b: 1 }], false],
  [[{ a: 1 }], [null], false],
])('%j and %j are equal: %s', (one, other, equal) => {
  expect(arraysDeepEqual(one, other)).toBe(equal)
})
