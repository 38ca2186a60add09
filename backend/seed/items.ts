/*
 * Seeds the lookup data for items in one pass: classification, taxes, HS codes, shelf life, sites
 * and attributes. Ids returned by earlier inserts link later rows, while some links are fixed
 * numbers that hold only when the tables start empty and number their rows from 1. The spare part
 * sections must be stored beforehand.
 */
import type { Records } from '../engine/records'
import { adder, addNames } from './rows'

/** What items are sorted, taxed and stored by. */
export function seedItems(records: Records) {
  const add = adder(records)
  // Finds a section by its exact name and returns the two links a category needs. spare_group_name
  // holds a group id, so it goes straight into spare_group_master_id; with no match both are
  // undefined.
  const under = (section: string) => {
    const found = records.where('spare_parts_master', { spare_parts_name: section })[0]
    return { spare_parts_master_id: found?.id, spare_group_master_id: found?.spare_group_name }
  }

  addNames(records, { tax_agency: 'Central, State, Union territory' })
  add('item_type', [
    { name: 'Single', code: '01', description: 'One part' },
    { name: 'Package', code: '02', description: 'Several parts' },
    { name: 'Consumable', code: '03', description: 'Used up at work' },
  ])
  add('item_classification', [
    { name: 'Fast moving', code: '01', description: 'Every week' },
    { name: 'Slow moving', code: '02', description: 'Every quarter' },
    { name: 'Critical', code: '03', description: 'Always in stock' },
  ])
  const [electrical] = add('item_category', [
    { name: 'Electrical', code: 'EL', description: 'Wires, relays and boards', ...under('Door sensors') },
    { name: 'Mechanical', code: 'ME', description: 'Ropes, gears and guides', ...under('Door rollers') },
    { name: 'Cabin', code: 'CA', description: 'Panels and doors', ...under('Cabin lamps') },
  ])
  // tax_agency_id 1 and 2 mean Central and State by their place in the list of names above, so
  // reordering that list would move the rates to other agencies. Only the id of the first rate is
  // kept, for the codes below.
  const [full] = add('tax_rate', [
    {
      tax_name: 'GST 18%',
      tax_agency_id: 1,
      sales_flag: true,
      sales_rate: 18,
      purchase_flag: true,
      purchase_rate: 18,
    },
    {
      tax_name: 'GST 12%',
      tax_agency_id: 1,
      sales_flag: true,
      sales_rate: 12,
      purchase_flag: true,
      purchase_rate: 12,
    },
    {
      tax_name: 'Exempt',
      tax_agency_id: 2,
      sales_flag: true,
      sales_rate: 0,
      purchase_flag: true,
      purchase_rate: 0,
    },
  ])
  // Categories 2 and 3 are Mechanical and Cabin by insertion order; a category inserted before
  // them would shift these links.
  const [code] = add('hs_code', [
    {
      name: '853650',
      description: 'Switches',
      item_category_id: electrical,
      purchase_tax_id: full,
      selling_tax_id: full,
    },
    {
      name: '731210',
      description: 'Ropes of steel',
      item_category_id: 2,
      purchase_tax_id: full,
      selling_tax_id: full,
    },
    {
      name: '843131',
      description: 'Parts of lifts',
      item_category_id: 3,
      purchase_tax_id: full,
      selling_tax_id: full,
    },
  ])
  // Only the first code, for switches, gets a tax row here.
  add('hsn_tax', [{ hs_code_id: code, tax_id: full, is_included_in_po: true, to_be_added_in_cogs: false }])
  add('shelf_life', [{ item_category_id: electrical, no_of_life_days: 730 }])
  add('ware_house', [
    { name: 'Okhla', typ_of_warehouse: 'SiteMaster' },
    { name: 'Sitapura', typ_of_warehouse: 'SiteMaster' },
    { name: 'Guindy', typ_of_warehouse: 'SiteMaster' },
  ])

  const [size, storage] = add('attribute_lookup_group', [
    { name: 'Size', description: 'How large it is', drive_type: [] },
    { name: 'Storage', description: 'How long it keeps', drive_type: [] },
  ])
  add('attribute_lookup_type', [
    { name: 'Should Expiry be Tracked', field_type: 'Yes/No', lookup_group_id: storage },
    {
      name: 'Shelf Life (in Days)',
      description: 'Shelf Life',
      field_type: 'Integer',
      lookup_group_id: storage,
    },
    ...['Length', 'Breadth', 'Height', 'Sqft'].map((name) => ({
      name,
      description: name,
      field_type: 'Integer',
      lookup_group_id: size,
    })),
  ])
}
