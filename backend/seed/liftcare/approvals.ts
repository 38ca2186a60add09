/*
 * Stores two delegation rules built from employees in stored order: contracts are approved by
 * amount range, customers without amounts.
 */
import type { Records } from '../../engine/records'
import { adder } from '../rows'

/** Adds rules for who may prepare, verify and approve documents. */
export function seedDelegations(records: Records) {
  const add = adder(records)
  // The first three employees prepare and verify, those after them approve. Slices of a short list
  // come out shorter or empty: with five employees, the upper contract range has no approver.
  const [first, second, third, ...others] = records.all('employee').map(({ id }) => id)
  const [department] = records.all('department').map(({ id }) => id)
  const one = { department, prepared_by: [first, second], entity_id: records.entity }
  add('delegation', [
    {
      ...one,
      transaction: 'Contract',
      delegation_type: 'Monetary',
      verifier: [{ employees: [third], condn: 'OR' }],
      approver: [
        { employees: others.slice(0, 2), condn: 'AND', fromamt: '0', toamt: '500000' },
        { employees: others.slice(2, 3), condn: 'OR', fromamt: '500000', toamt: '5000000' },
      ],
    },
    {
      ...one,
      transaction: 'Customer',
      delegation_type: 'NonMonetary',
      verifier: [{ employees: [second, third], condn: 'OR' }],
      approver: [{ employees: others.slice(0, 1), condn: 'OR' }],
    },
  ])
}
