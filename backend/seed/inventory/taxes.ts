/*
 * Stores tax agencies and rates, then HS codes that point at a rate, and last the rows that link
 * codes to their taxes. Later steps need ids from earlier ones, and the item categories must
 * already be stored.
 */
import type { Records } from '../../engine/records'
import { adder, addNames } from '../rows'

/** Adds taxes of two agencies, and HSN codes that use them. */
export function seedTaxes(records: Records) {
  const add = adder(records)
  const year = records.now.getFullYear()
  addNames(records, { tax_agency: 'Central, State, Union territory' })
  const [central, state] = records.all('tax_agency').map(({ id }) => id)

  // One percentage serves sales and purchases alike, and both start dates are 1 April of the
  // calendar year of records.now.
  const rate = (tax_name: string, tax_agency_id: number | undefined, percent: number, type = 'Indirect') => ({
    tax_name,
    tax_agency_id,
    tax_rate_type: type,
    valid_from: `${year}-04-01`,
    effective_from: `${year}-04-01`,
    filling_recovery: 'Monthly',
    reporting_method: 'Accural',
    sales_flag: 1,
    sales_rate: percent,
    purchase_flag: 1,
    purchase_rate: percent,
    report_avbl: 1,
  })
  const [full, , customs, cess] = add('tax_rate', [
    rate('GST 18%', central, 18),
    rate('GST 12%', central, 12),
    rate('Customs duty', central, 7.5, 'Direct'),
    rate('State cess', state, 1, 'Direct'),
    rate('Exempt', state, 0),
  ])

  // Categories are matched by position, so they must be stored in the order electrical,
  // mechanical, cabin.
  const [electrical, mechanical, cabin] = records.all('item_category').map(({ id }) => id)
  const taxes = { purchase_tax_id: full, selling_tax_id: full }
  const [switches, ropes] = add('hs_code', [
    { name: '853650', description: 'Switches', item_category_id: electrical, ...taxes },
    { name: '731210', description: 'Ropes of steel', item_category_id: mechanical, ...taxes },
    { name: '843131', description: 'Parts of lifts', item_category_id: cabin, ...taxes },
  ])
  // Switches carry two taxes, GST and customs duty, of which only the duty is marked for COGS.
  add('hsn_tax', [
    { hs_code_id: switches, tax_id: full, is_included_in_po: true, to_be_added_in_cogs: false },
    { hs_code_id: switches, tax_id: customs, is_included_in_po: true, to_be_added_in_cogs: true },
    { hs_code_id: ropes, tax_id: cess, is_included_in_po: false, to_be_added_in_cogs: true },
  ])
}
