/*
 * Maps request addresses for objectives, strategies and business figures to handlers built by
 * shared mechanisms, each set up with a table name and sometimes options.
 */
import type { Calls } from '../engine/call'
import { bulk } from '../mechanisms/bulk'
import { check } from '../mechanisms/check'
import { list } from '../mechanisms/list'
import { addWithId } from '../mechanisms/plain'

/**
 * Both validate addresses of a table use the same check; the longer one also carries an `id`.
 */
export const planningCalls: Calls = {
  'GET validate_objective/:name/:entity_id': check('objectives'),
  'GET validate_objective/:name/:id/:entity_id': check('objectives'),
  'GET validate_strategy/:name/:entity_id': check('strategys'),
  'GET validate_strategy/:name/:id/:entity_id': check('strategys'),

  'POST objectives': addWithId('objectives'),
  'POST strategys': addWithId('strategys'),

  'GET get_business_target_dataset': list('business_targets', { by: 'id' }),
  'GET get_business_actual_dataset': list('business_actuals', { by: 'id' }),
  'PUT bulk_update_business_actual': bulk('business_actuals'),
}
