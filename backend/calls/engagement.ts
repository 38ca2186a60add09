/*
 * Maps request patterns, each an HTTP method and a path, to handlers that `check`, `list` and
 * `bulk` build once when the module loads; apart from the `active: true` condition on the two
 * employee lists, the entries pass just a table name.
 */
import type { Calls } from '../engine/call'
import { bulk } from '../mechanisms/bulk'
import { check } from '../mechanisms/check'
import { list } from '../mechanisms/list'

export const engagementCalls: Calls = {
  'GET validate_occasions/:name/:entity_id': check('occasions'),
  'GET validate_occasions/:name/:id/:entity_id': check('occasions'),
  'GET validate_purposeofmeeting/:name/:entity_id': check('purposeofmeeting'),
  'GET validate_visittype/:name/:entity_id': check('visittype'),
  'GET validate_visittype/:name/:id/:entity_id': check('visittype'),

  'GET customer_multi_filter': list('customer'),
  'GET getCustomerbyType': list('customer'),
  'GET employees_filter_by_desi_id': list('employee', { where: { active: true } }),
  'GET employees_filter_by_dpt_id': list('employee', { where: { active: true } }),
  'GET get_survey_answer_edit': list('survey_answers'),
  'POST survey_answers_multiple': bulk('survey_answers'),
}
