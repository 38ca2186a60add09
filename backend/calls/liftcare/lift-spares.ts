/*
 * Answers checks and lists about spare parts, mostly through the shared mechanisms. The price list
 * is worked out here: it sorts the active prices by their start and keeps one for each item and
 * branch in a map.
 */
import type { Calls } from '../../engine/call'
import { toDay } from '../../engine/dates'
import { presenter } from '../../engine/present'
import { visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same } from '../../engine/values'
import { check } from '../../mechanisms/check'
import { list } from '../../mechanisms/list'
import { findTable } from '../../tables'

const prices = findTable('price_mstr')

/** Spare parts of lifts and their prices. */
export const liftSpareCalls: Calls = {
  'GET validate_material_id': check('material_mstr'),
  'GET validate_spare_group_master': check('spare_group_master'),
  'GET validate_spare_parts_master': check('spare_parts_master', { within: ['spare_group_name'] }),

  'GET reason_for_requirement_data': list('reason_for_requirement', {
    where: { active: true },
    by: '',
    answers: 'reason',
  }),
  // Returns one price per item and branch: the current one, or the next one if there is none yet.
  'GET price_mstr_data': (call) => {
    const today = toDay(call.now)
    const rows = visibleRows(call, prices).filter(({ active }) => active)
    const current = new Map<string, Row>()
    // The map relies on ascending starts. If today is 2026-03-10 and prices start on 2026-01-01,
    // 2026-03-01 and 2026-04-01, the second replaces the first and the third is passed over. If
    // only April and May exist, April takes the free place and May can't replace it. The filter
    // above made a new array, so sorting leaves its source as it was.
    for (const row of rows.sort((a, b) => startOf(a).localeCompare(startOf(b)))) {
      // The space keeps pairs apart: item 1 with branch 12 is "1 12", item 11 with branch 2 is "11
      // 2".
      const place = `${row.item_mstr_id} ${row.branch_id}`
      if (!current.has(place) || startOf(row) <= today) current.set(place, row)
    }
    return { data: [...current.values()].map(presenter(call.records, prices)) }
  },
  'GET get_price_mstr_view_data/:item_mstr_id/:branch_id': list('price_mstr', {
    where: { active: true },
    by: '',
  }),
  'GET getSpare/byPolicy': list('policy_spare', {
    where: { active: true },
    by: 'policy_id drive_type_id lift_category_id',
    answers: 'spare_group_id spare_id policy_id spare_flag spare_name policy_name',
  }),
  'GET spare_parts_master_by_spare_group': list('spare_parts_master', {
    where: { active: true },
    by: 'spare_group_id=spare_group_name',
    answers: 'spare_parts_name',
    only: (row, call) => !call.query.list('spare_ids').some((id) => same(id, row.id)),
  }),
}

/**
 * A price without a start becomes empty text, which sorts before all dates and counts as already
 * begun.
 */
const startOf = (price: Row) => String(price.effective_from ?? '')
