/*
 * Serves the item master: searching and counting items, adding and changing them, finding
 * duplicates, and loading and saving the rows that belong to an item. Reads for the form combine
 * the options on offer with what the item already has, so that saving the form again loses
 * nothing. Calls that write an item's dependent rows first look up the item with visibleRow, then
 * pass the table through forWriter, so the right to write depends on the item. Filters and
 * approval states are shared helpers at the top, used by several calls.
 */
import type { Call, Calls } from '../../engine/call'
import { chosen } from '../../engine/filters'
import { present } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import { visibleRow } from '../../engine/scope'
import type { Names, Row, Rows } from '../../engine/table'
import { folded, isRecord, same, toBoolean, toId, toIds, words } from '../../engine/values'
import { bulk } from '../../mechanisms/bulk'
import { addItem, changeItem, forWriter } from '../../mechanisms/item-work'
import { list, question } from '../../mechanisms/list'
import { storeSet } from '../../mechanisms/sets'
import { changeRow, removeRow, sentRows } from '../../mechanisms/write'
import { findTable } from '../../tables'

const items = findTable('item')

/** Tables whose rows belong to an item and are saved with it. */
const PARTS = words(`
  item_uom item_uom_conversions item_mstr_attribute item_vendor_product_code year_mark_space item_mstr_bom
`)

const NAMES: Names = {
  // An item can have several selling units, so the answer is a list, such as ["Metre"]. A unit
  // whose row is not found gives an empty text instead of shortening the list.
  item_selling_uom_name: ({ id }, records) =>
    records
      .holding('item_uom', 'item_mstr_id', id)
      .filter(({ type, uom_id }) => type === 'Selling UOM' && uom_id)
      .map(({ uom_id }) => records.get('uom', uom_id)?.name ?? ''),
  // Only included for items that wait for approval.
  authorization_status_arr: ({ id, approved_status }, records) =>
    approved_status === 'Open' || approved_status === 'Reopen'
      ? rowsOfItem(records, id).map(({ approved_status }) => approved_status)
      : undefined,
}

/**
 * The id alone is not enough: approval rows of other transaction types can carry the same number,
 * so the type is checked too.
 */
const rowsOfItem = (records: Rows, id: unknown) =>
  records
    .holding('approval_process', 'transaction_type_id', id)
    .filter(({ transaction_type }) => transaction_type === 'ItemMaster')

/**
 * Keeps items sold in one of the requested units. With [4], an item needs a "Selling UOM" row with
 * uom_id 4; the same unit under another type does not count. An empty choice keeps every item. The
 * units are read once per request, not once per row.
 */
const soldIn = (call: Call) => {
  const units = chosen('item_selling_uom_id', question(call).list('item_selling_uom_id')).map(Number)
  return ({ id }: Row) =>
    units.length === 0 ||
    call.records
      .holding('item_uom', 'item_mstr_id', id)
      .some(({ type, uom_id }) => type === 'Selling UOM' && units.includes(Number(uom_id)))
}

/** Whether an item still occupies its codes. After a rejection, another item may use them. */
const keepsPlace = ({ approved_status }: Row) => approved_status !== 'Reject'

/** Filters by item code. The request names a code by the id of the first item that has it. */
const underCode = (call: Call) => {
  // Turns each id back into its code, so the filter finds all items that share the code, not just
  // the one whose id was sent.
  const ids = chosen('item_code_id', question(call).list('item_code_id'))
  const codes = new Set(ids.map((id) => call.records.get('item', id)?.item_code))
  return ({ item_code }: Row) => codes.size === 0 || codes.has(item_code)
}

/**
 * Held in a constant because the count call runs it as well. A filter added here therefore changes
 * the list and its total together.
 */
const filtered = list('item', {
  by: `active division_ids=spare_group_master_id section_id=spare_parts_master_id item_category_id item_type_id
    item_classification_id item_names_id=id bar_code approved_status`,
  when: [soldIn, underCode],
  date: 'created_date',
  answers: `item_code name division_name section_name item_category_name item_type_name item_classification_name
    vendor_bar_code item_selling_uom_name created_date created_at created_by created_by_name
    approved_status authorization_status_arr image_url`,
  proposed: 'image_url',
  names: NAMES,
  search: 'item_code name item_category_name bar_code vendor_bar_code brand',
})

export const itemCalls: Calls = {
  'POST items_mstr_by_universal_filters': filtered,
  'POST items_mstr_by_universal_count': (call) => {
    // Forces paging on and page 1, so the total does not depend on the page asked for and only one
    // page of rows is built. The count covers all matches, not the rows of that page.
    const first = { ...call, body: { ...call.body, is_off_set: 'true', page: 1 } }
    return { data: (filtered(first) as { count: number }).count }
  },
  'GET item_mstr_get_all': list('item', {
    by: '',
    when: [() => keepsPlace],
    answers: `bar_code division_id section_id item_category_id item_type_id item_classification_id brand colors`,
  }),
  'GET item_common_item_codes': (call) => {
    const { data } = list('item', { by: 'active', answers: 'item_code' })(call) as { data: Row[] }
    // Reversing lets the first item of a code win, since later entries of a Map overwrite earlier
    // ones. For A with id 1, B with id 2 and A with id 3, the Map ends with A as 1 and B as 2. The
    // second reverse turns the order back, and items without a code are dropped.
    const first = new Map(data.map(({ id, item_code }) => [item_code, id] as const).reverse())
    return { data: [...first].flatMap(([name, id]) => (name ? { id, name } : [])).reverse() }
  },

  'POST item': (call) => {
    const { id, name } = addItem(call, call.body)
    return { data: { id, name } }
  },
  'PUT item/:id': (call) => {
    // Looks the item up among the rows visible to the caller before changing it, so the id in the
    // path alone gives no access.
    const stored = visibleRow(call, items, call.path.id)
    return { data: { id: changeItem(call, stored, call.body).id } }
  },
  'POST item_mstr_multiple_insert': (call) => ({
    data: sentRows(items, call.body).map(({ seq_no, ...sent }) => ({ id: addItem(call, sent).id, seq_no })),
  }),

  'POST validate_item_combination_and_barcode': ({ records, body }) => {
    // Leaves out the item being edited, which would otherwise match itself, and rejected items,
    // whose codes are free again.
    const others = records.all('item').filter((row) => !same(row.id, body.mstr_id) && keepsPlace(row))
    // The form sends ~~nodata~~ for a field without a value. It becomes an empty text here, so
    // that it equals a stored item without that value.
    const asked = (name: string) => (body[name] === '~~nodata~~' ? '' : folded(body[name]))
    const texts = ['brand', 'colors', 'packaging_unit']
    const ids = words('division_id section_id item_category_id item_type_id item_classification_id')
    // Alike means that all five ids and all three texts agree; one different brand is enough to
    // tell items apart. The request may use another name for an id than the table does, so
    // items.same supplies the stored name where there is one.
    const isAlike = (row: Row) =>
      ids.every((name) => same(row[items.same[name] ?? name], body[name])) &&
      texts.every((name) => folded(row[name]) === asked(name))
    // Combines the single vendor code with vendorarr_set, which may be a list or one value.
    const codes = new Set([asked('vendor_bar_code'), ...[body.vendorarr_set ?? []].flat().map(folded)])
    // Without this, an item that has no vendor code would match a request that has none either.
    codes.delete('')
    // Vendor codes are also kept in rows of their own, and inactive rows no longer count.
    // Collecting item ids lets the filter below count an item once, even if both its own field and
    // such a row match.
    const sold = new Set(
      records
        .where('item_vendor_product_code', { active: true })
        .filter(({ bar_code }) => codes.has(folded(bar_code)))
        .map(({ item_mstr_id }) => item_mstr_id),
    )
    return {
      barcode_cnt: others.filter((row) => asked('bar_code') && folded(row.bar_code) === asked('bar_code'))
        .length,
      item_combination_cnt: others.filter(isAlike).length,
      vendor_bar_code_product: others.filter(
        (row) => codes.has(folded(row.vendor_bar_code)) || sold.has(row.id),
      ).length,
    }
  },
  'POST validate_item_shelf_life_passing_query': ({ records, body }) => {
    const rows = records.where('shelf_life', { item_category_id: body.item_category_id, active: true })
    // The row with the highest id counts as the newest, whatever the order of the rows. A category
    // without an active row answers an empty list.
    const newest = rows.reduce<Row | undefined>(
      (last, row) => (last && last.id > row.id ? last : row),
      undefined,
    )
    return { data: newest ? [{ no_of_life_days: newest.no_of_life_days }] : [] }
  },
  'GET onchanges_division_To_Section': list('spare_parts_master', {
    by: 'active division_id=spare_group_name',
    answers: 'spare_parts_name name code',
  }),
  'GET onchanges_section_To_ItemCategory': list('item_category', {
    by: 'active section_id=spare_parts_master_id',
    answers: 'name code',
  }),

  'GET item_uom_to_item_mstr_data': list('item_uom', {
    by: 'active item_mstrs_id=item_mstr_id',
    answers: 'type uom_id',
  }),
  'GET item_uom_conversions_to_item_mstr_data': list('item_uom_conversions', {
    by: 'active item_mstrs_id=item_mstr_id',
    answers: 'from_uom_id to_uom_id factors',
  }),
  // Leaves out attributes of lifts, whose groups name drive types. The form saves the whole list, so it
  // includes inactive attributes and values that the item still has.
  'GET attribute_lookup_type_by_item_mstr': ({ records, query }) => {
    const own = records.holding('item_mstr_attribute', 'item_mstr_id', toId(query.one('item_mstrs_id')))
    // Inactive entries are held back only when the request asks for active ones. The test is used
    // for both the attribute types and their options.
    const isOffered = ({ active }: Row) => active || !toBoolean(query.one('active'))
    // A type without a group, or whose group has no drive types, belongs to items.
    const isOfItems = ({ lookup_group_id }: Row) =>
      toIds(records.get('attribute_lookup_group', lookup_group_id)?.drive_type).length === 0
    // The last stored row wins if the item has several for one type.
    const valueOf = ({ id }: Row) => own.findLast(({ attribute_type_id }) => same(attribute_type_id, id))
    return {
      data: records
        .all('attribute_lookup_type')
        .filter((type) => isOfItems(type) && (isOffered(type) || valueOf(type)))
        .map((type) => {
          // Besides filling in the answer, the stored value keeps its own option in the dataset
          // when that option has become inactive. Types that the item lacks get null for both
          // values.
          const value = valueOf(type)
          return {
            id: type.id,
            name: type.name,
            description: type.description ?? null,
            field_type: type.field_type,
            is_display: type.is_display !== false,
            attribute_lookup_dataset: records
              .where('attribute_lookup', { attribute_lookup_type_id: type.id })
              .filter((option) => isOffered(option) || same(option.id, value?.attribute_list_id))
              .map(({ id, lookup_name }) => ({ id, name: lookup_name })),
            attribute_list_id: value?.attribute_list_id ?? null,
            attribute_text: value?.attribute_text ?? null,
          }
        }),
    }
  },
  'POST yms_based_item_mstr_id': ({ records, body }) => {
    const places = records.all('ware_house')
    const own = records.holding('year_mark_space', 'item_mstr_id', toId(body.item_mstr_id))
    // The item's last row for a stock point. It keeps an inactive point in the list and tells
    // which storage section is chosen there.
    const ownAt = ({ id }: Row) => own.findLast(({ stock_point_id }) => same(stock_point_id, id))
    return {
      data: places
        .filter((place) => place.typ_of_warehouse === 'StockPointMaster' && (place.active || ownAt(place)))
        .map((point) => {
          const { id, name } = point
          // Undefined if the item has no row at this point. The section is then answered as null,
          // and the dataset holds only the active sections directly below the point.
          const section = ownAt(point)?.storage_section_id
          return {
            stock_point_id: id,
            stock_point_name: name,
            storage_section_id: section ?? null,
            storage_section_name: records.get('ware_house', section)?.name ?? null,
            storage_section_dataset: places
              .filter(
                (place) =>
                  place.typ_of_warehouse === 'StorageSectionMaster' &&
                  same(place.parent_id, id) &&
                  (place.active || same(place.id, section)),
              )
              .map((place) => ({ last_id: place.id, name: place.name })),
          }
        }),
    }
  },

  'POST all_items_dtls_multiple_insert': (call) => {
    const { body } = call
    // The item is looked up once, before any part is stored, and its id is written into the rows
    // of every part.
    const item = visibleRow(call, items, body.item_mstrs_id)
    for (const part of PARTS) {
      // Only the text 'true' marks a part for saving. Parts without the flag keep their stored
      // rows, so a request may send the units alone and leave the vendor codes untouched.
      if (body[`is_${part}`] !== 'true') continue
      const table = findTable(part)
      // Accepts one row or a list of rows, and drops entries that are not objects, including a
      // missing part.
      const rows = [body[part]].flat().filter(isRecord)
      // Rows of storage places come with fields that are not saved for an item.
      const own = rows.map((row) =>
        Object.fromEntries(Object.entries(row).filter(([name]) => table.sent.has(name))),
      )
      // The item id and the active flag are passed apart from the sent rows. forWriter is asked
      // per part, since it takes the table as well as the item.
      storeSet(call, forWriter(call, item, table), own, { item_mstr_id: item.id, active: true })
    }
    return { data: { id: item.id } }
  },
  'PUT item_vendor_product_code/:id/inactivate': (call) => {
    const table = findTable('item_vendor_product_code')
    const row = visibleRow(call, table, call.path.id)
    // The right to change a vendor code follows from the item that owns it, so the lookup goes
    // from the code to its item. The row stays stored but inactive, and the duplicate check then
    // no longer reads it.
    const item = visibleRow(call, items, row.item_mstr_id)
    const writable = forWriter(call, item, table)
    return {
      data: present(
        call.records,
        table,
        changeRow(call, writable, row.id, { active: false }, 'delete_screen'),
      ),
    }
  },
  // Only these tables can be emptied for an item before its rows are saved again.
  'GET update_delete_tenant_all_masters': (call) => {
    const { records, query } = call
    const name = query.one('table_name') ?? ''
    const isKnown = ['item_uom', 'item_uom_conversions', 'item_mstr_attribute'].includes(name)
    const isRemoval = query.one('is_delete_update') === 'Delete'
    // All three conditions are checked before the first removal, so a refused request leaves every
    // row in place.
    if (!isKnown || !isRemoval || query.one('id_column_name') !== 'item_mstr_id')
      throw new Refusal(422, 'These rows cannot be removed this way.')
    const table = findTable(name)
    // Handles the items one by one, looking each up before its rows are removed. An item without
    // rows in the table passes through unchanged.
    for (const id of toIds(query.list('mstr_id_arr'))) {
      const item = visibleRow(call, items, id)
      for (const row of records.holding(name, 'item_mstr_id', item.id))
        removeRow(call, forWriter(call, item, table), row.id, 'edit_screen')
    }
    return { data: null }
  },
  'POST all_po_excel_upload_multiple_insert': bulk('po_excel_upload'),
}
