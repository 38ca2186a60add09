// The storage places of a tenant have six levels, from the site down to the bin, all in one table.

const PATH = '/warehouse_mstr'

/** The levels with their labels, the keys of their ids and the addresses of their pages. */
export const LEVELS = [
  { type: 'SiteMaster', label: 'Site', key: 'site_point_id', path: `${PATH}/site_mstr/add_edit` },
  {
    type: 'StorageLocationMaster',
    label: 'Storage Location',
    key: 'storage_location_id',
    path: `${PATH}/storage_location/add_edit`,
  },
  {
    type: 'StockPointMaster',
    label: 'Stock Point',
    key: 'stock_point_id',
    path: `${PATH}/stock_point/add_edit`,
  },
  {
    type: 'StorageSectionMaster',
    label: 'Storage Section',
    key: 'storage_section_id',
    path: `${PATH}/storage_section/add_edit`,
  },
  { type: 'BinGroupMaster', label: 'Bin Group', key: 'bin_group_id', path: `${PATH}/bin_group/add_edit` },
  { type: 'BinMaster', label: 'Bin', key: 'bin_mstr_id', path: `${PATH}/bin_mstr/add_edit` },
] as const

export type LevelType = (typeof LEVELS)[number]['type']
