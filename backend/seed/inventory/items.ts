/*
 * Fills the item master tables in dependency order: ids returned by one insert become links in
 * later rows, as with the electrical category and its shelf life. Categories are also tied to
 * spare part sections, which must already be stored because they are looked up by name.
 */
import type { Records } from '../../engine/records'
import { adder } from '../rows'

/** Adds the types, categories and attributes of items. */
export function seedItems(records: Records) {
  const add = adder(records)
  // Spread into a category row. The section's spare_group_name holds the id of its group, not a
  // text, so it can fill spare_group_master_id. An unknown section yields undefined for both
  // fields instead of an error.
  const under = (section: string) => {
    const found = records.where('spare_parts_master', { spare_parts_name: section })[0]
    return { spare_parts_master_id: found?.id, spare_group_master_id: found?.spare_group_name }
  }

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
  add('shelf_life', [{ item_category_id: electrical, no_of_life_days: 730 }])

  const [size, storage] = add('attribute_lookup_group', [
    { name: 'Size', description: 'How large it is', drive_type: [] },
    { name: 'Storage', description: 'How long it keeps', drive_type: [] },
  ])
  // Types point at their group by id, so the groups come first.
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
