import type { Call, Calls } from '../../engine/call'
import { presenter } from '../../engine/present'
import { visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { folded, isRecord, same } from '../../engine/values'
import { change } from '../../mechanisms/change'
import { check } from '../../mechanisms/check'
import { list } from '../../mechanisms/list'
import { plainCall } from '../../mechanisms/plain'
import { replaceSet } from '../../mechanisms/sets'
import { sentRows, storeOne } from '../../mechanisms/write'
import { findTable } from '../../tables'

const definitions = findTable('ticket_definition')
const reasons = findTable('reason')

const replaceDefinition = replaceSet('ticket_definition', ['policy_id'])
const replaceTerms = replaceSet('terms_and_conditions', ['module', 'entity_id'])

/** Services, the visits that policies include, reasons and terms. */
export const liftServiceCalls: Calls = {
  'GET validate_ticket_category': check('ticket_category_mstr'),
  'GET validate_schedule': check('schedule_visit_mstr'),
  'GET validate_time': check('esclation_time_mstr', { field: 'ticket_category_id' }),
  'GET validate_time_id': check('esclation_time_mstr', { field: 'ticket_category_id' }),
  'GET validate_service': check('service_mstr'),

  // The help desk saves its services here, too. Only those of lift maintenance have a field `service`.
  'POST service': (call) => {
    const sent = call.body.service
    const ofLifts = isRecord(sent) && 'service' in sent
    return plainCall(call, findTable(ofLifts ? 'service_mstr' : 'service'))
  },

  'GET get_ticket_definition': (call) => {
    const owners = new Map<unknown, Row>()
    for (const row of visibleRows(call, definitions)) owners.set(row.policy_id, row)
    const shown = [...owners.values()].map(presenter(call.records, definitions))
    return { data: shown.map(({ policy_id, policy_name }) => ({ policy_id, policy_name })) }
  },
  'GET get_ticket_definition_edit/:policy_id': (call) => {
    const policy_id = Number(call.path.policy_id)
    const definition_set = visibleRows(call, definitions).filter((row) => same(row.policy_id, policy_id))
    return { data: [{ policy_id, definition_set }] }
  },
  'DELETE delete_ticket_definition_bulk/:policy_id': change('ticket_definition', { remove: true }),
  'POST mutliple_insert_ticket_definition': (call) =>
    sentRows(definitions, call.body).length ? replaceDefinition(call) : { data: [] },

  'GET get_reasons_edit_data/:reason_type/:entity_id': list('reason', { where: { active: true }, by: '' }),
  'GET get_tkt_hold_reason/:reason_type': list('reason', { where: { active: true }, by: '' }),
  'POST reason': (call) => {
    const added = plainCall(call, reasons)
    return call.withProposals ? added : {}
  },
  'DELETE deletereasonData/:reason_type': change('reason', {
    by: 'reason_type entity_id',
    set: { active: false },
  }),
  'POST create_reasons': (call) => {
    const data = sentRows(reasons, call.body).map((sent) => storeReason(call, sent))
    return { status: 1, data }
  },

  'GET terms_and_conditions/:module': list('terms_and_conditions', { where: { active: true }, by: 'entity' }),
  'PUT terms_and_conditions/:module': (call) => {
    call.query.passOver('active')
    return { status: 1, ...replaceTerms(call) }
  },
}

/**
 * Saves a reason. Removed reasons are only inactivated, because tickets and contracts still refer to them.
 * Adding the same text again reactivates the old row.
 */
function storeReason(call: Call, { reason, reason_type, entity_id }: Record<string, unknown>) {
  const former = call.records
    .where('reason', { reason_type, entity_id, active: false })
    .find((row) => folded(row.reason) === folded(reason))
  return storeOne(call, reasons, { id: former?.id, reason, reason_type, entity_id, active: true })
}
