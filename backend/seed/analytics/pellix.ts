/*
 * Builds a jeweller's tenant: an admin user, performance data, divisions, two employees and three
 * customers with monthly targets. Rows refer to those added before them, partly through returned
 * ids and partly through fixed numbers, so the steps must keep their order.
 */
import type { Records } from '../../engine/records'
import { seedUser } from '../people/people'
import { seedPerformance } from '../performance/performance'
import { adder, addNames } from '../rows'
import { seedRoles } from '../people/roles'

/** UCC name, customer, type, sub-division, and targets for three months. */
const CUSTOMERS = `
  AURUM, Aurum House, Retail, Gold rings, 120000 135000 150000
  BRIDE, The Bridal Room, Retail, Gold chains, 80000 90000 160000
  SOLITE, Solite Exports, Wholesale, Solitaires, 400000 400000 420000
`
/**
 * Matched to the targets of a customer by position. A fourth target would have no month.
 */
const MONTHS = ['Apr', 'May', 'Jun']

/** Adds a jeweller whose customers have sales fields and targets. */
export function seedPellix(records: Records, entity: number[]) {
  const add = adder(records)
  seedUser(records, {
    name: 'Leela Shah',
    email: 'leela@pellix.co',
    roles: [seedRoles(records).admin],
    entity,
  })
  seedPerformance(records)
  // Gold comes first and Diamond second, as the division ids 1 and 2 below expect.
  addNames(records, { division: 'Gold, Diamond' })
  add('subdivision', [
    { name: 'Gold rings', division_id: 1 },
    { name: 'Gold chains', division_id: 1 },
    { name: 'Solitaires', division_id: 2 },
  ])
  const [department_id] = add('department', [{ name: 'Showroom', sales: true }])
  // Only the first id is taken, so all customers and targets belong to Tarun Mittal.
  const [seller] = add('employee', [
    { name: 'Tarun Mittal', empno: 'P001', email: 'tarun@pellix.co', department_id },
    { name: 'Usha Dev', empno: 'P002', email: 'usha@pellix.co', department_id },
  ])
  const { now } = records
  // The year starts in April, and getMonth counts from 0, so January to March belong to the year
  // before: February 2025 gives "2024-25" and April 2025 gives "2025-26".
  const first = now.getFullYear() - (now.getMonth() < 3 ? 1 : 0)
  const year = `${first}-${String(first + 1).slice(-2)}`
  for (const line of CUSTOMERS.trim().split('\n')) {
    // Fields are split at a comma and a space, while the targets inside the last field are
    // separated by spaces alone.
    const [ucc_name = '', name, customer_type, subdivision, targets = ''] = line.trim().split(', ')
    const [customer_id] = add('customer', [
      {
        name,
        ucc_name,
        customer_type,
        subdivision,
        type: 'Customer',
        employee_id: seller,
        email: `orders@${ucc_name.toLowerCase()}.co`,
        mobile: '9820011001',
        division_id: subdivision === 'Solitaires' ? 2 : 1,
      },
    ])
    add(
      'customer_target',
      targets
        .split(' ')
        .map((target, index) => ({
          customer_id,
          employee_id: seller,
          year,
          month: MONTHS[index],
          target: Number(target),
        })),
    )
  }
}
