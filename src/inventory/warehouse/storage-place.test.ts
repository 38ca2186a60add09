/*
 * Checks the functions that turn storage places into addresses, new places and a tree, without a
 * page or a server. Places made by hand go in, and the results are compared with written-out
 * values. In the address tests the ids count down the levels, from 1 for the site to 5 for the bin
 * group, so a wrong number shows which level was mixed up.
 */
import { expect, it } from 'vitest'
import type { LevelType } from './levels'
import { buildTree, levelQuery, newPlace, placeIn, type StoragePlace } from './storage-place'

const place = (
  id: number,
  typ_of_warehouse: LevelType,
  parent_id: number | null,
  more = {},
): StoragePlace => ({
  id,
  name: `Place ${id}`,
  typ_of_warehouse,
  parent_id,
  site_point_id: null,
  storage_location_id: null,
  stock_point_id: null,
  storage_section_id: null,
  bin_group_id: null,
  business_center_id: null,
  is_duty_free_paid: null,
  is_testers_stock: false,
  is_damaged_stock: false,
  ...more,
})

const above = { site_point_id: 1, storage_location_id: 2, stock_point_id: 3, storage_section_id: 4 }
const shared = { business_center_id: 7, is_duty_free_paid: 'Duty Free' }
const group = place(5, 'BinGroupMaster', 4, { ...above, ...shared })

it('leads to the page of a level with the ids of all levels above it', () => {
  const passed = { passing_business_center_id: 7, is_duty_free_paid: 'Duty Free' }
  // The bin group's own `bin_group_id` is null, so its id has to come from `id`: its depth is 4
  // and the target 5, and `levelQuery` takes `place.id` at index 4.
  expect(levelQuery(group, 'Add')).toEqual({
    path: '/warehouse_mstr/bin_mstr/add_edit',
    query: { ...above, bin_group_id: 5, bin_mstr_id: null, ...passed, typ_of_status: 'Add' },
  })
  expect(levelQuery(group, 'Edit').query).toEqual({
    ...above,
    bin_group_id: 5,
    ...passed,
    typ_of_status: 'Edit',
  })
  // Sites and storage locations get neither a business centre nor a duty.
  expect(levelQuery(place(1, 'SiteMaster', null), 'Add')).toEqual({
    path: '/warehouse_mstr/storage_location/add_edit',
    query: { site_point_id: 1, storage_location_id: null, typ_of_status: 'Add' },
  })
  // Without a place the depth is -1 and the target 0, so no level above is read.
  expect(levelQuery(null, 'Add').query).toEqual({ site_point_id: null, typ_of_status: 'Add' })
})

it('creates a new place from the values in the address', () => {
  const query = {
    bin_group_id: '5',
    site_point_id: '1',
    stock_point_id: 'x',
    passing_business_center_id: '7',
  }
  // 'x' becomes null, as an id must be a number above zero.
  expect(newPlace('BinMaster', query)).toEqual({
    typ_of_warehouse: 'BinMaster',
    parent_id: 5,
    bin_group_id: 5,
    site_point_id: 1,
    storage_location_id: null,
    stock_point_id: null,
    storage_section_id: null,
    business_center_id: 7,
    is_duty_free_paid: null,
    is_testers_stock: false,
    is_damaged_stock: false,
  })
  expect(placeIn({ bin_mstr_id: null }, 'BinMaster')).toBeNull()
  expect(placeIn({ site_point_id: '3' }, 'SiteMaster')).toBe(3)
})

it('builds the tree only from sites and the places below them', () => {
  // Place 3 may come before its parents, because places are grouped by parent first. 8 is dropped
  // as its parent 99 is not listed, 9 goes with it, and 10 is no root because its parent is 0, not
  // null.
  const tree = buildTree([
    place(3, 'StockPointMaster', 2),
    place(1, 'SiteMaster', null),
    place(2, 'StorageLocationMaster', 1),
    place(8, 'StockPointMaster', 99),
    place(9, 'StorageSectionMaster', 8),
    { ...place(10, 'SiteMaster', null), parent_id: 0 },
  ])
  expect(tree).toMatchObject([{ key: 1, children: [{ key: 2, children: [{ key: 3, children: [] }] }] }])
  expect(tree).toHaveLength(1)
})
