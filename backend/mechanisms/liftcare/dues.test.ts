import { expect, test } from 'vitest'
import { callOf } from '../../testing'
import { canBill } from './dues'

test.each([
  ['Contract Approved', null, [true, true, true]],
  ['Contract Renewed', null, [true, true, false]],
  ['Merged with O/S', '2027-02-01', [true, false, false]],
  ['Contract Cancelled', null, [false, false, false]],
])(
  'status "%s", merge date %s: finds the payments that can still be billed',
  (status, merged_date, expected) => {
    const { records } = callOf('Administrator')
    const [terms] = records.all('contract_payment_schedule')
    records.update('contract_payment_schedule', terms!.id, { payment_start_date: '2027-03-01' })
    const contract = { id: 0, status, merged_date, new_contract_id: terms!.contract_detail_id }
    const days = ['2027-01-31', '2027-02-01', '2027-03-01']
    expect(days.map((payment_date) => canBill(records, contract)({ id: 0, payment_date }))).toEqual(expected)
  },
)
