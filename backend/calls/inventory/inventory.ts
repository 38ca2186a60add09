/*
 * Serves warehouse lists, a tax rate check and the taxes of an HS code. The tax form reads through
 * one call, which joins the visible tax rates with the flags stored for the code, and saves
 * through another, which replaces the hsn_tax rows per hs_code_id.
 */
import type { Calls } from '../../engine/call'
import { presenter } from '../../engine/present'
import { visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toId, words } from '../../engine/values'
import { check } from '../../mechanisms/check'
import { list } from '../../mechanisms/list'
import { replaceSet } from '../../mechanisms/sets'
import { findTable } from '../../tables'

export const inventoryCalls: Calls = {
  'GET ware_house_with_expand_records': list('ware_house', {
    by: 'active typ_of_warehouse',
    answers: `name typ_of_warehouse parent_id site_point_id storage_location_id stock_point_id storage_section_id
      bin_group_id business_center_id is_duty_free_paid is_testers_stock is_damaged_stock active`,
  }),
  'GET tax_rate_edit/:name/:id': check('tax_rate'),
  // The form saves every tax in this list, so it includes inactive taxes that the HS code still has.
  'POST to_get_all_tax_rate_by_hsntax': (call) => {
    const { records, body } = call
    const table = findTable('tax_rate')
    const own = records.holding('hsn_tax', 'hs_code_id', toId(body.hs_code_id))
    const show = presenter(records, table, words('tax_name taxes_agency_name tax_rate_type'))
    // If the code has several rows for a tax, the last one wins. Undefined means that the code
    // lacks the tax: an inactive rate is then left out, and an active one answers null for both
    // flags.
    const flagsOf = ({ id }: Row) => own.findLast(({ tax_id }) => same(tax_id, id))
    return {
      data: visibleRows(call, table)
        .filter((rate) => rate.active || flagsOf(rate))
        .map((rate) => ({
          ...show(rate),
          is_included_in_po: flagsOf(rate)?.is_included_in_po ?? null,
          to_be_added_in_cogs: flagsOf(rate)?.to_be_added_in_cogs ?? null,
        })),
    }
  },
  'POST hsn_tax_dtl_multiple_insert': replaceSet('hsn_tax', ['hs_code_id']),
}
