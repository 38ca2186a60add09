/*
 * Adds the lists for walk-ins, visits and surveys, and three customers to go with them. It needs
 * no earlier rows apart from the visit types, which it adds itself before the purposes that refer
 * to them.
 */
import type { Records } from '../engine/records'
import { adder, addNames } from './rows'

/** What walk-ins, visits and surveys choose from. */
export function seedEngagement(records: Records) {
  const add = adder(records)

  addNames(records, {
    occasions: 'Wedding, Anniversary, Festival',
    visittype: 'Sales, Service, Collection',
  })
  add('campaigns', [
    { name: 'Monsoon check', description: 'Free check of every lift' },
    { name: 'New year', description: 'Calendars' },
    { name: 'Trade fair', description: 'Stand 14' },
  ])
  add('leadsources', [
    { name: 'Website', description: 'Form on the home page' },
    { name: 'Referral', description: 'Named by a customer' },
    { name: 'Exhibition', description: 'Met at a stand' },
  ])
  // The numbers follow the order of the visit types above: Offer goes with Sales, Inspection with
  // Service and Payment with Collection. Reordering those names would change what each purpose
  // belongs to.
  add('purposeofmeeting', [
    { name: 'Offer', visittype_id: 1 },
    { name: 'Inspection', visittype_id: 2 },
    { name: 'Payment', visittype_id: 3 },
  ])
  // Two customers and one vendor share this table, and only type tells them apart.
  add('customer', [
    {
      name: 'Sunrise Towers',
      email: 'office@sunrise.co',
      mobile: '9810012001',
      type: 'Customer',
      city: 'New Delhi',
    },
    {
      name: 'Lake View Hospital',
      email: 'admin@lakeview.co',
      mobile: '9810012002',
      type: 'Customer',
      city: 'Jaipur',
    },
    {
      name: 'Satpura Steel',
      email: 'sales@satpura.co',
      mobile: '9810012003',
      type: 'Vendor',
      city: 'Nagpur',
    },
  ])
}
