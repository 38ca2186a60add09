/*
 * Lets clients read several lists in one call and check whether a value is already taken. Both
 * calls choose tables from fixed sets in the code. The catalogue is parsed once into `lookups`,
 * keyed by table and sorted columns. `read` finds its entry there, filters the rows that the user
 * may see and returns the listed columns.
 */
import type { Call, Calls } from '../../engine/call'
import { presenter } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import { visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { folded, isRecord, same, toBoolean } from '../../engine/values'
import { findTable } from '../../tables'

/**
 * The lists that can be requested by name: table, columns, and the conditions allowed besides "active". Any
 * other request is rejected, so that no name from a request ever selects a table.
 */
const CATALOGUE = `
  approval_list: id active condition_apply effective_from effective_to transaction_type users_id | setting_type transaction_type
  billing_details: id billing_no
  branch: id name
  building: id buildingname
  building: id building_code
  building_blocks: building_id block_wing
  client_type_mstr: id clitype
  contract_details: id contract_no
  contract_payment_schedule: contract_detail_id work_order_no
  customer_dtl: id customername
  customer_dtl: id cust_code
  customer_dtl: id city_name
  customer_dtl: id status
  customer_grade: id name
  customer_group_mstr: id custgrp
  customercontact: building_id name | primary_contact
  deposits: id
  deposits: id reference_no
  hs_code: id name description | item_category_id
  item: id name | approved_status
  item: id name bar_code | approved_status
  item_category: id name code
  item_classification: id name code
  item_code_setting: id active created_by fifth_part first_part fourth_part overall_part second_part third_part updated_by refresh_prefix digit_prefix
  item_type: id name code
  lift: id lift_code | status
  location_mstr: id location
  payment_received: id payment_received
  policy_type_mstr: id ptype
  quotation_details: id quotation_no
  reason_for_requirement: id reason scope_bill
  receipt: id
  receipt: id rc_no
  route_mstr: id routeno
  spare_group_master: id group_name
  spare_group_master: id group_name code
  spare_parts_master: id spare_parts_name code
  ticket_category_mstr: id tcatg
  ticket_detail: id ticket_code
  ticket_detail: id ticket_code status | auto_assign
  uom: id name
  users: id name
`

/**
 * `columns` keeps the order of the catalogue, which the returned objects follow. `conditions`
 * names the columns that a request may filter by.
 */
interface Lookup {
  table: string
  columns: string[]
  conditions: string[]
}

/**
 * Makes the order and repetition of columns irrelevant: "name", "id", "name" becomes "id name".
 */
const sorted = (columns: string[]) => [...new Set(columns)].sort().join(' ')

const lookups = new Map(
  CATALOGUE.trim()
    .split('\n')
    .map((line): [string, Lookup] => {
      // The line "item: id name | approved_status" splits into the table, its columns and its
      // extra conditions. The separators need their spaces exactly as written in the catalogue.
      const [table = '', columns = '', conditions = ''] = line.trim().split(/: | \| /)
      const lookup = { table, columns: columns.split(' '), conditions: ['active', ...conditions.split(' ')] }
      // The key must be unique, because a second line with the same table and the same set of
      // columns would replace the first along with its conditions.
      return [`${table}: ${sorted(lookup.columns)}`, lookup]
    }),
)

/** The columns, by table, in which the client can count a value to see whether it is taken. */
const COUNTED: Record<string, string> = {
  division_item: 'name',
  selection: 'name',
  item_category: 'name',
  item_type: 'name',
  item_classification: 'name',
  hs_code: 'name',
  uom: 'name',
  item: 'image_url',
}

export const lookupCalls: Calls = {
  'POST to_get_all_mstr_custom_route': (call) => {
    const { tbl_params: entries } = call.body
    if (!Array.isArray(entries)) throw new Refusal(422, 'The lists are missing.')
    // Each list is returned under the name that the client chose for it, and of two with the same
    // name the last wins. One refused list fails the whole call.
    return {
      data: Object.fromEntries(entries.map((entry) => [String(entry?.final_variable), read(call, entry)])),
    }
  },
  'GET validate_tenant_Master': ({ records, query }) => {
    // `add_edit` says whether the record is new, which its id already shows.
    query.passOver('add_edit', 'mstr_id')
    const name = query.one('table_name') ?? ''
    // `hasOwn` keeps inherited names such as "constructor" from passing as tables.
    const column = Object.hasOwn(COUNTED, name) ? COUNTED[name] : undefined
    if (!column || query.one('column_name') !== column)
      throw new Refusal(422, 'This column cannot be checked.')
    // Two of the names are not tables themselves but stand for the spare part masters.
    const table =
      name === 'division_item' ? 'spare_group_master' : name === 'selection' ? 'spare_parts_master' : name
    // A table can map a requested column to the field that really holds it. Without such an entry,
    // the name is used as it is.
    const field = findTable(table).same[column] ?? column
    // Counts matches in all rows of the table, not just those the user may see. The record being
    // edited is excluded by its id, so keeping its own name gives 0.
    const taken = records
      .all(table)
      .filter(
        (row) => folded(row[field]) === folded(query.one('name')) && !same(row.id, query.one('mstr_id')),
      )
    return { data: taken.length }
  },
}

function read(call: Call, entry: unknown): Partial<Row>[] {
  // An entry that is not an object ends up with the key "undefined: ", which the catalogue does
  // not have, so it is refused below like any unknown list.
  const { table_name, select_condition, if_exist_where, where_condition } = isRecord(entry) ? entry : {}
  const columns = Array.isArray(select_condition) ? select_condition.map(String) : []
  const lookup = lookups.get(`${String(table_name)}: ${sorted(columns)}`)
  // Conditions count only if the flag is set as well. Otherwise they are ignored, without being
  // checked, and the list is not narrowed.
  const isNarrowed = toBoolean(if_exist_where) && isRecord(where_condition)
  const conditions = isNarrowed ? Object.entries(where_condition) : []
  if (!lookup || conditions.some(([column]) => !lookup.conditions.includes(column))) {
    throw new Refusal(422, 'One of the lists is not available.')
  }
  const table = findTable(lookup.table)
  const show = presenter(call.records, table, lookup.columns)
  // Every condition must match. With none, all rows that the user may see are returned.
  return visibleRows(call, table)
    .filter((row) => conditions.every(([column, value]) => same(row[column], value)))
    .map((row) => {
      const shown = show(row)
      // Rebuilt so that each object has exactly the columns of the catalogue, whatever else `show`
      // may return.
      return Object.fromEntries(lookup.columns.map((column) => [column, shown[column]]))
    })
}
