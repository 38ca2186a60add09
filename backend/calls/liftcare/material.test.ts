/*
 * Calls the backend as signed-in users of three roles and checks which material requests,
 * quotations and contracts they may see or change. Between calls the tests write rows straight
 * into the backend to set up a case. They share one backend that is created when the module loads,
 * so rows changed by one test are still changed for the tests after it.
 */
import { expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { decisionOn, signIn } from '../../testing'

const backend = createBackend()
/**
 * Promise.all keeps the order of the role names, so each name on the left must stand at the place
 * of its role.
 */
const [asha, vikram, imran] = await Promise.all(
  ['Administrator', 'Manager', 'Technician'].map((role) => signIn(role, 'acme', backend)),
)
type Caller = typeof asha
const read = async (call: Caller, address: string) =>
  (await call!('GET', `/tapi/${address}`)).body.data as Row[]

test('quotes only lines that all approvers have ticked, and contracts only lines ticked in the quotation', async () => {
  const request = backend.row('material_request', { status: 'Approved' })
  const lines = await read(asha, `get_mr_itemsForquotation/${request.id}`)
  // The copy keeps its id and therefore takes the place of the stored line. Without their ticks
  // these lines must leave the answer, and only the first one stays.
  for (const { id } of lines.slice(1))
    backend.insert('mr_items', { ...backend.row('mr_items', { id }), technical_approval_flag: false })
  expect(await read(asha, `get_mr_itemsForquotation/${request.id}`)).toEqual(lines.slice(0, 1))

  const [quoted] = backend.rows('mr_quotation_item')
  const contracted = async () =>
    (await read(asha, `get_mr_itemsForcontract/${quoted!.mr_quotation_id}`)).length
  const before = await contracted()
  backend.insert('mr_quotation_item', { ...quoted, approval_flag: false })
  expect(await contracted()).toBe(before - 1)
})

test('lists rejected quotations and contracts with the cancelled ones', async () => {
  for (const [table, list, key] of [
    ['mr_quotation', 'get_mr_quotation_landing_data', 'mq_id'],
    ['mr_contract', 'get_mr_contract_landing_data', 'mc_id'],
  ] as const) {
    const ids = ['Rejected', 'Cancelled'].map((status) => {
      // The id is taken out of the sample so that the insert adds a row instead of overwriting the
      // sample itself.
      const { id: _, ...sample } = backend.rows(table)[0]!
      return backend.insert(table, { ...sample, status }).id
    })
    // toEqual compares the whole list, so the two new rows must be its only entries, in the order
    // of their insertion.
    expect((await read(asha, `${list}?status=Cancelled`)).map((row) => row[key])).toEqual(ids)
  }
})

test('shows the requests of the people asked for, if they are in the team', async () => {
  const { created_by } = backend.row('material_request', { status: 'Approved' })
  const raisedBy = async (call: Caller, id: unknown) =>
    (await read(call, `get_mr_landing_data?reporting_to[]=${id}`)).length
  expect(await raisedBy(vikram, created_by)).toBeGreaterThan(0)
  expect(await raisedBy(vikram, 2)).toBe(0)
  backend.insert('material_request', {
    ...backend.row('material_request', { status: 'Approved' }),
    created_by: 1,
  })
  // User 1 now has an approved request, so this zero comes from the limit to the team and not from
  // a lack of rows.
  expect(await raisedBy(vikram, 1)).toBe(0)
})

test('lets the creator change a quotation until someone has decided on it', async () => {
  const waiting = () => read(imran, 'get_mr_quotation_landing_data?status=To_Be_Approved')
  const [quotation] = await waiting()
  const change = async () =>
    (await imran!('PUT', `/tapi/mr_quotation/${quotation!.mq_id}`, { mr_quotation: { total_amt: '800.00' } }))
      .status
  expect(await change()).toBe(200)
  await vikram!(
    'PUT',
    '/tapi/approval_process_multiple_update',
    decisionOn(backend, 'MRQuotation', Number(quotation!.mq_id), 'Approved'),
  )
  expect(await waiting()).toEqual([])
  expect(await change()).toBe(403)
})
