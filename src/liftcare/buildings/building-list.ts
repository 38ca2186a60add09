/*
 * Defines the list of all buildings as data: its columns, the exported sheet, the filters and the
 * buttons of each row. Table and sheet are described separately but share their last three
 * columns. Filter options come from lookups in the tables of customers, buildings, blocks and
 * contacts; for contacts, just the primary ones are offered. The definition is built anew on each
 * call, so the right to edit is looked up at that moment and not when the module is loaded.
 */
import { mdiElevator } from '@mdi/js'
import { screen_auth } from '@/frame/session/rights'
import type { Column } from '@/kit/lists/record-rows'
import { EDIT, VIEW } from '@/kit/lists/row-buttons'
import type { Id } from '@/kit/values/ids'
import { askByAddress, lookup, type ScopedList } from '../lists/scoped-list'

/**
 * Holds the fields that the row buttons need, besides the name. The columns also show values that
 * are not declared here, such as `lift_count`.
 */
export interface ListedBuilding {
  building_id: Id
  building_code: string
  buildingname: string
  customer_id: Id
  /**
   * Null if the building has no branch. The same goes for the area below, and "Add Lift" then
   * leaves out the parameter.
   */
  cust_branch_id: Id | null
  area_id: Id | null
}

/**
 * Appended to both the table and the sheet, so a change here affects both.
 */
const numbers: Column<ListedBuilding>[] = [
  { text: 'No of lifts', value: 'lift_count', align: 'end' },
  { text: 'Blocks', value: 'block_wing' },
  { text: 'Contact Name', value: 'name' },
]

/**
 * Used for viewing and editing: the id goes into the path and the building code into the query.
 */
const toPage = ({ building_id: id, building_code: bCode }: ListedBuilding) => ({
  params: { id },
  query: { bCode },
})

/** The definition of the list of all buildings. */
export const buildings = (): ScopedList<ListedBuilding> => ({
  name: 'Buildings',
  ask: askByAddress('building_details'),
  columns: [
    { text: 'S.No', value: 'sno', align: 'center' },
    { text: 'Action', value: 'actions' },
    { text: 'Building Code', value: 'building_code' },
    { text: 'Building_Name', value: 'buildingname', lead: true },
    { text: 'Customer_Name', value: 'customername' },
    { text: 'Customer_Code', value: 'cust_code' },
    ...numbers,
  ],
  keeps: 'buildingHeader',
  sheet: [
    { text: 'S.No', value: 'sno' },
    { text: 'Building Code', value: 'building_code' },
    { text: 'Building Name', value: 'buildingname' },
    { text: 'Customer Name', value: 'customername' },
    { text: 'Customer Code', value: 'cust_code' },
    ...numbers,
  ],
  filters: [
    {
      column: 'customername',
      label: 'Customer Name',
      key: 'cust_name_id',
      offers: lookup('cust_name_dataset', 'customer_dtl', 'customername'),
    },
    {
      column: 'cust_code',
      label: 'Customer Code',
      key: 'cust_code_id',
      offers: lookup('cust_code_dataset', 'customer_dtl', 'cust_code'),
    },
    {
      column: 'buildingname',
      label: 'Building Name',
      key: 'buildingname_id',
      offers: lookup('buildingname_dataset', 'building', 'buildingname'),
    },
    {
      column: 'building_code',
      label: 'Building Code',
      key: 'building_code_id',
      offers: lookup('building_code_dataset', 'building', 'building_code'),
    },
    {
      column: 'block_wing',
      label: 'Building Blocks',
      key: 'block_wing_id',
      shared: true,
      offers: lookup('building_blocks_dataset', 'building_blocks', 'block_wing', 'building_id'),
    },
    {
      column: 'name',
      label: 'Customer Contact',
      key: 'customercontact_id',
      shared: true,
      offers: {
        ...lookup('customercontact_dataset', 'customercontact', 'name', 'building_id'),
        where: { primary_contact: true },
      },
    },
  ],
  buttons: [
    {
      name: 'Add Lift',
      icon: mdiElevator,
      page: 'lift_add',
      // Prefills the lift form from the row. Null is turned into undefined because Vue Router
      // omits undefined parameters but writes null as a key without a value. With customer 3,
      // building 7 and no branch or area, the query has just `_from`, `customer` and `building`.
      pageParams: ({ building_id, customer_id, cust_branch_id, area_id }) => ({
        query: {
          _from: 'building',
          customer: customer_id,
          building: building_id,
          branch: cust_branch_id ?? undefined,
          building_area: area_id ?? undefined,
        },
      }),
    },
    {
      ...EDIT,
      name: 'Edit Building',
      page: 'buildingEdit',
      pageParams: toPage,
      right: screen_auth('SCN_FMS_BUILDING', 'edit_screen'),
    },
    { ...VIEW, name: 'View Building', page: 'buildingView', pageParams: toPage },
  ],
})
