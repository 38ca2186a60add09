/*
 * Runs the item calls against a backend created in memory, signed in as an administrator, a
 * manager and a technician. The tests follow items through approval, check who may write to them,
 * and cover duplicate counts, list paging and inactive options. Each test calls people() for its
 * own backend, so rows added in one do not reach another. State is read either through the calls
 * or straight from the backend's rows.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../backend'
import { approvalRequest, inboxDecision, signIn } from '../../testing'

const LEVELS = {
  division_id: 1,
  section_id: 1,
  item_category_id: 1,
  item_type_id: 1,
  item_classification_id: 1,
}
const ITEM = { ...LEVELS, name: 'Rope', brand: 'Otto', bar_code: 'V-1', vendor_bar_code: 'V-1' }
/**
 * Shared list request. The text ~~nodata~~ means that no search text was given, and flags such as
 * is_off_set travel as strings.
 */
const ASKED = { active: true, page: 1, pageSize: 10, is_off_set: 'true', search_Text_value: '~~nodata~~' }

async function people() {
  const backend = createBackend()
  const [asha, vikram, imran] = await Promise.all(
    ['Administrator', 'Manager', 'Technician'].map((role) => signIn(role, 'acme', backend)),
  )
  // The order follows the roles above: administrator, manager, technician.
  const call = { asha: asha!, vikram: vikram!, imran: imran! }
  const add = async (material?: true) => {
    const { body } = await call.asha('POST', '/tapi/item', { item: ITEM })
    const { id } = body.data as { id: number }
    const request = approvalRequest(backend, 'ItemMaster', id, 'Technician')
    // A material's request carries item_mstrs_id, another item's the transaction_type. The test of
    // the creator's own level relies on this difference: the first ends as Approved, the second
    // stays Open.
    const more = material ? { item_mstrs_id: id } : { transaction_type: 'ItemMaster' }
    await call.asha('POST', '/tapi/approval_process__multiple_insert', { ...request, ...more })
    return id
  }
  const decide = (who: keyof typeof call, id: number, status: string) => {
    // Passes 1 when the administrator decides and 2 for the manager, whose decision comes first in
    // these tests.
    const decision = inboxDecision(backend, 'ItemMaster', id, who === 'asha' ? 1 : 2, status)
    return call[who]('POST', '/tapi/approval_process_bulk_all', decision)
  }
  const stateOf = (id: number) => backend.rows('item').find((item) => item.id === id)?.approved_status
  return { backend, call, add, decide, stateOf }
}

test('takes an item through its approval levels, including a hold and a reopening', async () => {
  const { call, add, decide, stateOf } = await people()
  const id = await add()
  const states = [stateOf(id)]
  // Looks only at this item's rows in the inbox. [true] means one waiting row with a positive
  // approval id, and [] means that nothing waits for this person.
  const waiting = async (who: 'asha' | 'vikram') => {
    const { body } = await call[who]('GET', '/tapi/approval_process_all?approval_status=Just Created')
    return (body.data as { transaction_mstr_id: number; proc_approval_id: number }[])
      .filter((row) => row.transaction_mstr_id === id)
      .map((row) => row.proc_approval_id > 0)
  }
  // Levels open one after another, so the administrator sees nothing until the manager has
  // approved.
  expect([await waiting('vikram'), await waiting('asha')]).toEqual([[true], []])

  await decide('vikram', id, 'Hold')
  states.push(stateOf(id))
  const reopened = { item_mstrs_id: [id], transaction_type: 'ItemMaster', approved_status: 'Reopen' }
  // The technician may not reopen the item, so the state recorded next comes from the
  // administrator's request alone.
  expect((await call.imran('POST', '/tapi/approval_process_bulk_only_status', reopened)).status).toBe(403)
  await call.asha('POST', '/tapi/approval_process_bulk_only_status', reopened)
  states.push(stateOf(id))
  // Reopening starts again at the manager's level. The administrator is refused until the manager
  // has approved once more.
  expect((await decide('asha', id, 'Approved')).status).toBe(403)
  await decide('vikram', id, 'Approved')
  expect(await waiting('asha')).toEqual([true])
  await decide('asha', id, 'Approved')
  states.push(stateOf(id))
  expect(states).toEqual(['Open', 'Hold', 'Reopen', 'Approved'])
})

test("counts a material as approved up to its creator's own level, but no other item", async () => {
  const { add, stateOf } = await people()
  expect([stateOf(await add()), stateOf(await add(true))]).toEqual(['Open', 'Approved'])
})

test('lets the creator complete an item on hold, but no one else without the right to edit', async () => {
  const { backend, call } = await people()
  // The technician counts as creator of the first item (4) but not of the second (2), which is
  // otherwise the same.
  const [own, others] = [4, 2].map((created_by) =>
    backend.insert('item', { ...ITEM, created_by, approved_status: 'Hold' }),
  )
  // Only the units are flagged as 'true'. The empty list of vendor codes is flagged 'false' and
  // must leave the stored codes alone.
  const rows = (id: unknown) => ({
    item_mstrs_id: id,
    item_uom: [{ item_mstr_id: id, type: 'Selling UOM', uom_id: 1 }],
    is_item_uom: 'true',
    item_vendor_product_code: [],
    is_item_vendor_product_code: 'false',
  })
  // Stored before the writes, so that the last check can tell whether the unflagged part was
  // touched.
  backend.insert('item_vendor_product_code', { item_mstr_id: own!.id, bar_code: 'KEPT' })
  const writes = async (id: unknown) => [
    (await call.imran('PUT', `/tapi/item/${id}`, { item: { name: 'Belt', approved_status: 'Approved' } }))
      .status,
    (await call.imran('POST', '/tapi/all_items_dtls_multiple_insert', rows(id))).status,
  ]
  expect([await writes(own!.id), await writes(others!.id)]).toEqual([
    [200, 200],
    [403, 403],
  ])
  // The new name is saved, but the approved_status sent with it is not: editing cannot approve an
  // item.
  expect(backend.rows('item').find(({ id }) => id === own!.id)).toMatchObject({
    name: 'Belt',
    approved_status: 'Hold',
  })
  const { body } = await call.imran(
    'GET',
    `/tapi/item_uom_to_item_mstr_data?active=true&item_mstrs_id=${own!.id}`,
  )
  expect(body.data).toMatchObject([{ type: 'Selling UOM', uom_id: 1 }])
  expect(backend.rows('item_vendor_product_code').at(-1)).toMatchObject({ bar_code: 'KEPT', active: true })
})

test('counts duplicate bar codes, vendor codes and combinations, except those of rejected items', async () => {
  const { call, add, decide } = await people()
  const id = await add()
  const counts = async (more: object) => {
    // The brand differs from the stored "Otto" in case and outer spaces and must still match. An
    // mstr_id of 0 belongs to an item not yet saved, so no stored item is left out.
    const asked = {
      ...LEVELS,
      brand: ' OTTO ',
      colors: '~~nodata~~',
      packaging_unit: '~~nodata~~',
      mstr_id: 0,
    }
    const { body } = await call.asha('POST', '/tapi/validate_item_combination_and_barcode', {
      ...asked,
      ...more,
    })
    return [body.barcode_cnt, body.item_combination_cnt, body.vendor_bar_code_product]
  }
  expect(await counts({ bar_code: 'v-1', vendor_bar_code: '~~nodata~~' })).toEqual([1, 1, 0])
  // Another brand breaks the combination, and an empty bar code matches nothing, but V-1 in the
  // list of vendor codes still finds the item.
  expect(await counts({ brand: 'Otis', bar_code: '', vendorarr_set: ['V-1'] })).toEqual([0, 0, 1])
  // With its own id sent, the item is not its own duplicate, although all its values match.
  expect(await counts({ mstr_id: id, bar_code: 'V-1', vendor_bar_code: 'V-1' })).toEqual([0, 0, 0])
  await decide('vikram', id, 'Reject')
  // The rejected item gives up its bar code, vendor code and combination together.
  expect(await counts({ bar_code: 'V-1', vendorarr_set: ['V-1'] })).toEqual([0, 0, 0])
})

test('filters, counts and pages the list of items', async () => {
  const { call } = await people()
  const ask = async (more: object, address = 'filters') => {
    const asked = { ...ASKED, approved_status: ['Approved'], to_approve: 'false', division_ids: '~~nodata~~' }
    return (await call.asha('POST', `/tapi/items_mstr_by_universal_${address}`, { ...asked, ...more })).body
      .data
  }
  const all = Number(await ask({}, 'count'))
  expect(all).toBeGreaterThan(150)
  expect(await ask({ page: 2 })).toHaveLength(10)
  // Without paging, the answer holds all matches despite a pageSize of 10, as many as the count
  // call reported.
  expect(await ask({ is_off_set: 'false' })).toHaveLength(all)
  const [first] = (await ask({ search_Text_value: 'p-1010/' })) as {
    id: number
    item_selling_uom_name: string[]
  }[]
  expect(first).toMatchObject({ item_selling_uom_name: ['Metre'], item_code: expect.any(String) })
  const metres = Number(await ask({ item_selling_uom_id: [4] }, 'count'))
  // Being above zero and below the total shows that the unit filter neither drops all items nor is
  // ignored.
  expect([metres > 0, metres < all]).toEqual([true, true])
})

test('offers inactive options to an item or HSN code that still has them', async () => {
  const { backend, call } = await people()
  const insert = (table: string, row: Record<string, unknown>) => backend.insert(table, row).id
  // Sets active last, so the row is inactive whatever the caller passes.
  const insertOld = (table: string, row: object) => insert(table, { ...row, active: false })
  const attribute_type_id = insertOld('attribute_lookup_type', { name: 'Weave', field_type: 'List' })
  const attribute_list_id = insertOld('attribute_lookup', {
    lookup_name: 'Plain',
    attribute_lookup_type_id: attribute_type_id,
  })
  const stock_point_id = insertOld('ware_house', { name: 'Old hall', typ_of_warehouse: 'StockPointMaster' })
  const tax_id = insertOld('tax_rate', { name: 'Old tax' })
  // Ties the inactive attribute, storage place and tax to item 1 and HS code 1 only. Item 2 and
  // code 2 serve as the contrast.
  insert('item_mstr_attribute', { item_mstr_id: 1, attribute_type_id, attribute_list_id })
  insert('year_mark_space', { item_mstr_id: 1, stock_point_id })
  insert('hsn_tax', { hs_code_id: 1, tax_id, is_included_in_po: true })

  const offers = async (item: number, code: number) => {
    const answers = await Promise.all([
      call.asha('GET', `/tapi/attribute_lookup_type_by_item_mstr?active=true&item_mstrs_id=${item}`),
      call.asha('POST', '/tapi/yms_based_item_mstr_id', { item_mstr_id: item }),
      call.asha('POST', '/tapi/to_get_all_tax_rate_by_hsntax', { hs_code_id: code }),
    ])
    const [attributes, places, taxes] = answers.map(({ body }) => body.data as Record<string, unknown>[])
    return [
      attributes!.find(({ id }) => id === attribute_type_id)?.attribute_lookup_dataset,
      places!.some((place) => place.stock_point_id === stock_point_id),
      taxes!.some(({ id }) => id === tax_id),
    ]
  }
  expect(await offers(1, 1)).toEqual([[{ id: attribute_list_id, name: 'Plain' }], true, true])
  // Undefined means that the attribute type itself is missing, not that it came with an empty list
  // of options.
  expect(await offers(2, 2)).toEqual([undefined, false, false])
})
