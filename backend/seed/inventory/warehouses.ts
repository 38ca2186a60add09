/*
 * Builds a tree of storage places in which the level of a place follows from its parent. Each row
 * carries the ids of the places above it, and business center and duty status pass down from
 * parent to child. Parents must be inserted first, since their stored rows supply these values.
 */
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'

/** The levels of storage places, from site to bin, each with the field for its id in the levels below. */
const LEVELS = [
  ['SiteMaster', 'site_point_id'],
  ['StorageLocationMaster', 'storage_location_id'],
  ['StockPointMaster', 'stock_point_id'],
  ['StorageSectionMaster', 'storage_section_id'],
  ['BinGroupMaster', 'bin_group_id'],
  ['BinMaster', ''],
] as const

/** Adds three active sites, one of them with all levels, and an inactive one. */
export function seedWarehouses(records: Records) {
  const [branch] = records.all('branch')

  function add(name: string, parent?: Row, more: object = {}): Row {
    // Without a parent this is -1, so the new place becomes LEVELS[0], a site. A bin can't be a
    // parent, since no level follows it.
    const place = parent ? LEVELS.findIndex(([level]) => level === parent.typ_of_warehouse) : -1
    // Under a stock point (place 2) the site and location ids are copied from the parent, and
    // stock_point_id is the parent's own id.
    const above = LEVELS.slice(0, place + 1).map(([, key], index) => [
      key,
      index === place ? parent?.id : parent?.[key],
    ])
    const kept = {
      business_center_id: parent?.business_center_id ?? null,
      is_duty_free_paid: parent?.is_duty_free_paid ?? null,
    }
    // Later spreads win: more overrides both the defaults and the inherited values, as the damaged
    // flag of Returns does.
    return records.insert('ware_house', {
      name,
      typ_of_warehouse: LEVELS[place + 1]![0],
      parent_id: parent?.id ?? null,
      is_testers_stock: false,
      is_damaged_stock: false,
      ...Object.fromEntries(above),
      ...kept,
      ...more,
    })
  }

  const [okhla] = ['Okhla', 'Sitapura', 'Guindy'].map((name) => add(name))
  add('Old yard', undefined, { active: false })
  const duty = { business_center_id: branch?.id, is_duty_free_paid: 'Duty Paid' }
  const hall = add('Hall A', okhla, duty)
  add('Bonded store', okhla, { ...duty, is_duty_free_paid: 'Duty Free' })
  const parts = add('Spare parts', hall)
  add('Returns', hall, { is_damaged_stock: true })
  for (const [section, groups] of [
    ['Small parts', ['Rack 1', 'Rack 2']],
    ['Ropes and belts', ['Drum stand']],
  ] as const) {
    const stored = add(section, parts)
    for (const group of groups) {
      const rack = add(group, stored)
      for (const place of [1, 2, 3])
        add(`${group}-${place}`, rack, { capacity: 50, allow_reservation: true, default_bin: place === 1 })
    }
  }
}
