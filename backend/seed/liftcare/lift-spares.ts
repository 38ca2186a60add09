/*
 * Adds the spare parts catalogue in layers: groups, then the parts in them, then the items that
 * can be bought, and finally the prices of items by branch and period. Every layer stores ids from
 * the one before, so the order is fixed. Materials and reasons for a requirement stand beside this
 * chain.
 */
import type { Records } from '../../engine/records'
import { adder, idsOf } from '../rows'

/** Adds spare parts of lifts with their prices by branch. */
export function seedLiftSpares(records: Records) {
  const add = adder(records)
  const year = records.now.getFullYear()
  const [delhi, jaipur] = idsOf(records, 'branch')

  const [doors, cabin] = add('spare_group_master', [
    { group_name: 'Doors', code: 'DR', description: 'Landing and car doors' },
    { group_name: 'Cabin', code: 'CB', description: 'Inside the car' },
  ])
  // The field spare_group_name holds the id of a group, despite its name. The gap skips the door
  // sensors, for which no item is added.
  const [rollers, , lamps] = add('spare_parts_master', [
    { spare_parts_name: 'Door rollers', spare_group_name: doors, code: 'DR1' },
    { spare_parts_name: 'Door sensors', spare_group_name: doors, code: 'DR2' },
    { spare_parts_name: 'Cabin lamps', spare_group_name: cabin, code: 'CB1' },
  ])
  add('material_mstr', [
    {
      matcode: 'M-100',
      policy: 'Comprehensive',
      drive: 'Traction',
      category: 'Doors',
      uom: 'NOS',
      price: '450',
    },
    {
      matcode: 'M-200',
      policy: 'Labour only',
      drive: 'Hydraulic',
      category: 'Cabin',
      uom: 'NOS',
      price: '300',
    },
  ])
  add('reason_for_requirement', [
    { reason: 'Worn out', scope_bill: 0 },
    { reason: 'Damaged by the customer', scope_bill: 1 },
  ])
  // Requests for material take the first two items as roller and lamp, so these have to stay in
  // front.
  const [roller, lamp] = add('item', [
    {
      name: 'Door roller 40 mm',
      item_code: 'DR1-40',
      spare_group_master_id: doors,
      spare_parts_master_id: rollers,
    },
    {
      name: 'Cabin lamp 12 W',
      item_code: 'CB1-12',
      spare_group_master_id: cabin,
      spare_parts_master_id: lamps,
    },
  ])
  // Periods of one item in one branch must not overlap. The roller in Delhi costs 420 until 31
  // December of last year and 450 from 1 January of this year. Prices without effective_to have no
  // end date.
  add('price_mstr', [
    {
      item_mstr_id: roller,
      branch_id: delhi,
      purchase_price: 280,
      selling_price: 420,
      discount_rate: 20,
      discount_per: 5,
      effective_from: `${year - 1}-01-01`,
      effective_to: `${year - 1}-12-31`,
    },
    {
      item_mstr_id: roller,
      branch_id: delhi,
      purchase_price: 300,
      selling_price: 450,
      discount_rate: 0,
      discount_per: 0,
      effective_from: `${year}-01-01`,
    },
    {
      item_mstr_id: lamp,
      branch_id: jaipur,
      purchase_price: 150,
      selling_price: 240,
      discount_rate: 12,
      discount_per: 5,
      effective_from: `${year}-01-01`,
    },
    {
      item_mstr_id: roller,
      branch_id: jaipur,
      purchase_price: 310,
      selling_price: 460,
      discount_rate: 0,
      discount_per: 0,
      effective_from: `${year}-01-01`,
    },
  ])
}
