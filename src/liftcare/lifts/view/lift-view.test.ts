import { expect, test } from 'vitest'
import { openClient } from '../../../../test/client'
import { contractStatus } from './lift-view'

test.each([
  ['Contract Approved', '2026-03-01', 'ANR'],
  ['Contract Approved', '2026-02-28T23:00:00', 'Expiry'],
  ['Contract Approved', '2026-05-29', 'DFR'],
  ['Contract Approved', '2026-05-30', 'Live'],
  ['Created', '2026-02-28', 'Created'],
])('a contract "%s" until %s is on 1 March %s', (status, payment_end_date, shown) => {
  const contract = { contract_no: 'CN-1', payment_start_date: null, payment_end_date, status }
  expect(contractStatus(contract, '2026-03-01')).toBe(shown)
})

test('a lift is read with its place, and leads back to the quotation that has opened it', async () => {
  const client = await openClient('/lift')
  const lift = client.backend.row('lift', { lift_code: 'L-006' })
  await client.goTo(`/lift_view/${lift.id}?flag=true&name=/building/&id=1&cancel_flag=true`)
  await client.see('View Lift - L-006')
  await client.see('CN-1001')
  await client.see('ANR')
  await client.click('Lift Details')
  await client.see('Sunrise Towers')
  const nameIn = (table: string, id: unknown, field: string) =>
    String(client.backend.rows(table).find((one) => one.id === id)![field])
  await client.see(nameIn('route_mstr', lift.route_no, 'routeno'))
  await client.see(nameIn('lift_type_mstr', lift.lift_type_id, 'lifttype'))
  await client.click('Back')
  await expect.poll(() => client.path).toContain('/building/1?name=/Lift&flag=true&router_cancel_flag=true')
})
