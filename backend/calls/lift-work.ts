/*
 * Maps the requests for the lift company's master data to their handlers. Most entries are made by
 * shared helpers such as check, list and change, from a table name and a few options. The others
 * are written out because they choose one row of several, group rows, or bring a stored set in
 * line with a sent one. Those that read prices and definitions start from visibleRows, so a
 * caller's scope is applied before any grouping.
 */
import type { Call, Calls } from '../engine/call'
import { toDay } from '../engine/dates'
import { present } from '../engine/present'
import { checkRight, visibleRows } from '../engine/scope'
import type { Row } from '../engine/store'
import { folded, isRecord, same } from '../engine/values'
import { change } from '../mechanisms/change'
import { check } from '../mechanisms/check'
import { list } from '../mechanisms/list'
import { plainCall } from '../mechanisms/plain'
import { replaceSet } from '../mechanisms/sets'
import { sentRows, storeOne } from '../mechanisms/write'
import { findTable } from '../tables'

const definitions = findTable('ticket_definition')
const prices = findTable('price_mstr')
const reasons = findTable('reason')
const terms = findTable('terms_and_conditions')

/**
 * Made once for the call that stores ticket definitions. That call runs it only when at least one
 * row was sent, so an empty body answers with an empty list and leaves the stored set alone.
 */
const replaceDefinition = replaceSet('ticket_definition', ['policy_id'])

/** Where the lift company works, what its visits and tickets are sorted by, its spares, prices and terms. */
export const liftWorkCalls: Calls = {
  'GET validate_area': check('area_mstr'),
  'GET validate_area_id': check('area_mstr'),
  'GET validate_location': check('location_mstr'),
  'GET validate_route': check('route_mstr'),
  'GET validate_team': check('team'),
  'GET validate_city': check('city_mstr'),
  'GET validate_ticket_category': check('ticket_category_mstr'),
  'GET validate_schedule': check('schedule_visit_mstr'),
  'GET validate_time': check('esclation_time_mstr', { field: 'ticket_category_id' }),
  'GET validate_time_id': check('esclation_time_mstr', { field: 'ticket_category_id' }),
  'GET validate_service': check('service_mstr'),
  'GET validate_material_id': check('material_mstr'),
  'GET validate_spare_group_master': check('spare_group_master'),
  'GET validate_spare_parts_master': check('spare_parts_master', { within: ['spare_group_name'] }),

  // Services of the help desk and of lift maintenance are sent to one address; only the latter name a service.
  'POST service': (call) => {
    const sent = call.body.service
    // The presence of the key decides, not its value, so a lift service with a blank name still
    // goes to service_mstr.
    const ofLifts = isRecord(sent) && 'service' in sent
    return plainCall(call, findTable(ofLifts ? 'service_mstr' : 'service'))
  },

  'GET reason_for_requirement_data': list('reason_for_requirement', { where: { active: true } }),
  // One row for each item and branch: the price that began last.
  'GET price_mstr_data': (call) => {
    const today = toDay(call.now)
    const rows = visibleRows(call, prices).filter(({ active }) => active)
    const current = new Map<string, Row>()
    // Rows come in order of their start, so a later one that has begun replaces an earlier one.
    // With today 2024-05-10 and starts in January, on 1 May and on 1 June, the May price stays.
    // The first row of a place is taken even if it lies ahead, so an item with only a June price
    // still shows it.
    for (const row of rows.sort((a, b) => startOf(a).localeCompare(startOf(b)))) {
      const place = `${row.item_mstr_id} ${row.branch_id}`
      if (!current.has(place) || startOf(row) <= today) current.set(place, row)
    }
    return { data: [...current.values()].map((row) => present(call.records, prices, row)) }
  },
  'GET get_price_mstr_view_data/:item_mstr_id/:branch_id': list('price_mstr', { where: { active: true } }),
  'GET spare_parts_master_by_spare_group': list('spare_parts_master', {
    where: { active: true },
    keys: { spare_group_id: 'spare_group_name' },
    // Leaves out the spares that the caller already has in spare_ids; without that list nothing is
    // left out.
    only: (row, call) => !call.query.list('spare_ids').some((id) => same(id, row.id)),
  }),

  'GET get_ticket_definition': (call) => {
    // Definitions hold several rows for a policy, and the map keeps one of them, as only the
    // policy's id and name are answered.
    const owners = new Map<unknown, Row>()
    for (const row of visibleRows(call, definitions)) owners.set(row.policy_id, row)
    const shown = [...owners.values()].map((row) => present(call.records, definitions, row))
    return { data: shown.map(({ policy_id, policy_name }) => ({ policy_id, policy_name })) }
  },
  'GET get_ticket_definition_edit/:policy_id': (call) => {
    // The path holds text, so it is made a number for the answer. A policy without visible rows
    // gets an empty definition_set, not a refusal.
    const policy_id = Number(call.path.policy_id)
    const definition_set = visibleRows(call, definitions).filter((row) => same(row.policy_id, policy_id))
    return { data: [{ policy_id, definition_set }] }
  },
  'DELETE delete_ticket_definition_bulk/:policy_id': change('ticket_definition', { remove: true }),
  'POST mutliple_insert_ticket_definition': (call) =>
    sentRows(definitions, call.body).length ? replaceDefinition(call) : { data: [] },

  'GET get_reasons_edit_data/:reason_type/:entity_id': list('reason', { where: { active: true } }),
  'GET get_tkt_hold_reason/:reason_type': list('reason', { where: { active: true } }),
  'DELETE deletereasonData/:reason_type': change('reason', {
    by: ['reason_type', 'entity_id'],
    set: { active: false },
  }),
  'POST create_reasons': (call) => {
    const data = sentRows(reasons, call.body).map((sent) => storeReason(call, sent))
    return { status: 1, data }
  },

  'GET terms_and_conditions/:module': list('terms_and_conditions', { where: { active: true } }),
  'PUT terms_and_conditions/:module': (call) => {
    const { records, path } = call
    const entity_id = records.entity
    const sent = sentRows(terms, call.body)
    // The sent list is the whole new set of this module. With rows 1, 2 and 3 stored and 1 and 3
    // sent, row 2 is removed; an empty list removes them all.
    const former = records.where('terms_and_conditions', { module: path.module, entity_id })
    for (const row of former) {
      if (sent.some(({ id }) => same(id, row.id))) continue
      checkRight(call, terms, 'edit_screen', row)
      records.remove('terms_and_conditions', row.id)
    }
    // The module and entity come last in the spread, so they win over whatever the sent row says.
    const data = sent.map((row) => storeOne(call, terms, { ...row, module: path.module, entity_id }))
    return { status: 1, data }
  },
}

/**
 * A price without a start gives an empty text, which sorts before every date and counts as begun.
 */
const startOf = (price: Row) => String(price.effective_from ?? '')

/**
 * Tickets and contracts go on naming a reason that was taken out of its set, so it is only switched off; the same
 * text brings it back under its old id.
 */
function storeReason(call: Call, { reason, reason_type, entity_id }: Record<string, unknown>) {
  // Only inactive rows are searched. Without a match the id stays undefined, and an id in the sent
  // row is not used at all.
  const former = call.records
    .where('reason', { reason_type, entity_id, active: false })
    .find((row) => folded(row.reason) === folded(reason))
  return storeOne(call, reasons, { id: former?.id, reason, reason_type, entity_id, active: true })
}
