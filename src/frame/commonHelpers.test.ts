/*
 * Checks which requests the approval functions send and in what order, and how arrays are compared
 * by value. `backend` replaces `get`, `post` and `put` of `$api` with mocks that note a call as
 * one line of text, so a test can compare the whole sequence at once. Session and toasts outlive a
 * single test, so they are reset around each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { toasts } from '@/kit/messages/toast'
import type { ApprovalLevel } from './approvals/rows'
import { arraysDeepEqual, insertApprovalDataset, readApprovalLevels, sendDecision } from './commonHelpers'
import { $api } from './http'
import { session } from './session'

const levels: ApprovalLevel[] = [
  { id: 11, level: 'Level 1', transaction_type: 'Quotation', users_id: [5], condition_apply: 'OR' },
]

beforeEach(() => session.store({ USER_ID: '7' }))
afterEach(() => {
  vi.restoreAllMocks()
  toasts.splice(0)
  session.empty()
})

/**
 * Parameters are flattened into the line: `{ params: { id: 70 } }` gives "GET /update_lift_status/
 * id 70". A body without `params` adds nothing, so the contents of posted rows are not compared.
 */
function backend() {
  const calls: string[] = []
  const answer = (method: string) => async (address: string, body?: unknown) => {
    calls.push(
      [
        method,
        address,
        ...Object.entries((body as { params?: object } | undefined)?.params ?? {}).flat(),
      ].join(' '),
    )
    return { data: {} }
  }
  return {
    calls,
    get: vi.spyOn($api, 'get').mockImplementation(answer('GET')),
    post: vi.spyOn($api, 'post').mockImplementation(answer('POST')),
    put: vi.spyOn($api, 'put').mockImplementation(answer('PUT')),
  }
}

const rows = 'POST /approval_process__multiple_insert'

// Without levels, a customer causes no request, a quotation still has its status updated, and a
// material request still posts its rows.
test.each([
  ['Customer', levels, [rows, 'GET /update_customer_status/ id 70']],
  ['Customer', [], []],
  ['Quotation', levels, [rows, 'GET /update_quotation_status/ quotation_id 70']],
  ['Quotation', [], ['GET /update_quotation_status/ quotation_id 70']],
  ['MR', [], [rows]],
] as const)('a %s with the levels %j', async (type, itsLevels, expected) => {
  const { calls } = backend()
  expect(await insertApprovalDataset(type, 70, [...itsLevels])).toBe(true)
  expect(calls).toEqual(expected)
})

test('a failure is told, and the second try sends only what is missing', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { calls, post, get } = backend()
  const tryAgain = async () => {
    const toast = toasts.shift()
    expect(toast).toMatchObject({ type: 'error', action: { name: 'Try again' } })
    await toast?.action?.run()
  }

  // A rejection set for one call bypasses the noting mock, so failed requests are missing from
  // `calls`. First the rows fail; then they succeed and the status fails; the last try repeats the
  // status alone.
  post.mockRejectedValueOnce(new Error('no answer'))
  expect(await insertApprovalDataset('Lift', 70, levels)).toBe(false)
  get.mockRejectedValueOnce(new Error('no answer'))
  await tryAgain()
  await tryAgain()

  expect(calls).toEqual([rows, 'GET /update_lift_status/ id 70'])
  expect(toasts).toEqual([])
})

test('levels that cannot be read are not taken for none', async () => {
  const { get } = backend()
  // The mock answers `{}`, without a list, and that has to fail just like a lost request.
  await expect(readApprovalLevels('Lift')).rejects.toThrow()
  get.mockRejectedValueOnce(new Error('no answer'))
  await expect(readApprovalLevels('Lift')).rejects.toThrow()
  get.mockResolvedValueOnce({ data: { data: [] } })
  await expect(readApprovalLevels('Lift')).resolves.toEqual([])
})

test.each([
  ['Lift', undefined, 'PUT /approval_process_multiple_update'],
  ['MR', 'Technical', 'PUT /approval_process_multiple_update_mr'],
  ['MR', 'Commercial', 'PUT /approval_process_multiple_update_mr_comm'],
] as const)('a decision on a %s (%s) goes to its own address', async (transaction_type, stage, call) => {
  const { calls } = backend()
  const decision = { approval_process_bulk: [], approved_setting_id: 11, transaction_type_id: 70 }
  await sendDecision({ ...decision, transaction_type, mr_transaction_type: stage })
  expect(calls).toEqual([call])
})

// Both `{ a: undefined }` and `{ b: 1 }` have one key, and reading `a` from the second gives
// undefined too, so equal counts and values are not enough.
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
