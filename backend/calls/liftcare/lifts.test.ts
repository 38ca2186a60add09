/*
 * Tests two rules for lifts through requests by an administrator: which reference and document
 * numbers count as free, and whether a copied lift is approved at once. Each test uses its own
 * backend, so rows inserted or changed in one don't affect the other.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../backend'
import { signIn } from '../../testing'

test('frees the numbers of rejected records', async () => {
  const backend = createBackend()
  const asha = await signIn('Administrator', 'acme', backend)
  const isFree = async (address: string) => (await asha('GET', `/tapi/${address}`)).body.status === 1
  const lift = { reference_type: 'TPN', entity_id: 1 }
  backend.insert('lift', { ...lift, reference_type_value: '001', status: 'Approved' })
  backend.insert('lift', { ...lift, reference_type_value: '2', status: 'Lift Rejected' })
  backend.insert('customer_dtl', { gstno: '07ABCDE1234F1Z5', status: 'Customer Rejected', entity_id: 1 })

  // Leading zeros don't count: 1 is taken by the approved lift with 001.
  expect(await isFree('lift_ref_no_check?reference_type=TPN&reference_type_value=1')).toBe(false)
  // 002 matches the stored 2, but that lift is rejected, so the number is free again.
  expect(await isFree('lift_ref_no_check?reference_type=TPN&reference_type_value=002')).toBe(true)
  expect(await isFree('check_cust_document?doc_id=07ABCDE1234F1Z5&doc_type=GST')).toBe(true)
})

test('lists a copied lift as approved if lifts need no approval', async () => {
  const backend = createBackend()
  const asha = await signIn('Administrator', 'acme', backend)
  for (const { id, transaction_type } of backend.rows('approval_list'))
    if (transaction_type === 'Lift')
      await asha('PUT', `/tapi/approval_list/${id}`, { approval_list: { active: false } })
  const { id } = backend.row('lift', { lift_code: 'L-001' })
  const reference = { reference_type: 'LO', reference_type_value: '77' }
  const copy = await asha('POST', `/tapi/lift/${id}/copy`, reference)
  const copied = (copy.body.data as { id: number }).id
  // The filter asks for the copy alone, and the match below requires exactly one row with its id.
  const list = `get_lift_approved_Dataset?user_id=1&logged_user_id=1&lift_code_id[]=${copied}`
  expect((await asha('GET', `/tapi/${list}`)).body.data).toMatchObject([{ id: copied }])
})
