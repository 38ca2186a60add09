/*
 * Binds help desk GET routes to the shared `check` and `list` mechanisms, so a route consists of
 * the table it reads and, where needed, the query keys that filter it.
 */
import type { Calls } from '../engine/call'
import { check } from '../mechanisms/check'
import { list } from '../mechanisms/list'

export const helpdeskCalls: Calls = {
  'GET validate_service/:name/:entity_id': check('service'),
  'GET validate_service/:name/:id/:entity_id': check('service'),
  'GET validate_service_category/:name/:entity_id': check('service_category'),
  'GET validate_service_category/:name/:id/:entity_id': check('service_category'),

  'GET discussion/by_ticket_no': list('ticket_discussion', { by: 'ticket_no entity_id' }),
  'GET esclationtriggerTicket/:user_id/:ticket_id': list('esclationtrigger'),
}
