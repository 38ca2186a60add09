/*
 * Maps addresses of service, reason and terms calls to the functions that answer them. Simple
 * checks, lists, changes and bulk inserts come ready-made from the shared mechanisms, which get a
 * table name and options. Handlers written out here choose a table by the body, group rows by
 * policy or alter the answer. The table definitions are looked up once, when the module loads.
 */
import type { Calls } from '../../engine/call'
import { presenter } from '../../engine/present'
import { visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { isRecord, same } from '../../engine/values'
import { bulk } from '../../mechanisms/bulk'
import { change } from '../../mechanisms/change'
import { check } from '../../mechanisms/check'
import { list } from '../../mechanisms/list'
import { plainCall } from '../../mechanisms/plain'
import { replaceSet } from '../../mechanisms/sets'
import { storeAll } from '../../mechanisms/write'
import { findTable } from '../../tables'

const definitions = findTable('ticket_definition')
const reasons = findTable('reason')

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
    // The presence of the inner key decides, not its value: `{ service: { service: null } }` goes
    // to `service_mstr`, while `{ service: { name: 'x' } }` goes to `service`. A body without a
    // record under `service` also takes the second way.
    const sent = call.body.service
    const ofLifts = isRecord(sent) && 'service' in sent
    return plainCall(call, findTable(ofLifts ? 'service_mstr' : 'service'))
  },

  'GET get_ticket_definition': (call) => {
    // A policy can have several definitions but is listed once. The map keeps the last row of each
    // policy at the place of its first one: rows of policies 5, 7 and 5 give 5, then 7.
    const owners = new Map<unknown, Row>()
    for (const row of visibleRows(call, definitions)) owners.set(row.policy_id, row)
    const shown = [...owners.values()].map(presenter(call.records, definitions))
    return { data: shown.map(({ policy_id, policy_name }) => ({ policy_id, policy_name })) }
  },
  'GET get_ticket_definition_edit/:policy_id': (call) => {
    const policy_id = Number(call.path.policy_id)
    const definition_set = visibleRows(call, definitions).filter((row) => same(row.policy_id, policy_id))
    // A policy without visible definitions still gets one entry, with an empty `definition_set`.
    return { data: [{ policy_id, definition_set }] }
  },
  'DELETE delete_ticket_definition_bulk/:policy_id': change('ticket_definition', { remove: true }),
  'POST mutliple_insert_ticket_definition': bulk('ticket_definition'),

  'GET get_reasons_edit_data/:reason_type/:entity_id': list('reason', { where: { active: true }, by: '' }),
  'GET get_tkt_hold_reason/:reason_type': list('reason', { where: { active: true }, by: '' }),
  'POST reason': (call) => {
    // The reason is stored in both cases. Only the answer depends on `withProposals`.
    const added = plainCall(call, reasons)
    return call.withProposals ? added : {}
  },
  // Tickets and contracts still refer to the reasons, so they are only inactivated.
  'DELETE deletereasonData/:reason_type': change('reason', {
    by: 'reason_type entity_id',
    set: { active: false },
  }),
  'POST create_reasons': (call) => ({ status: 1, ...storeAll(call, reasons) }),

  'GET terms_and_conditions/:module': list('terms_and_conditions', { where: { active: true }, by: 'entity' }),
  'PUT terms_and_conditions/:module': (call) => {
    call.query.passOver('active')
    return { status: 1, ...replaceTerms(call) }
  },
}
