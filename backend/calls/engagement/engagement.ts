/*
 * Binds request patterns to handlers, most of them built by `list`, `check` and `bulk` from a
 * table name and options that hold field names separated by spaces. One handler is written out: it
 * reads the query and passes the same call on to one of two lists built beforehand.
 */
import type { Calls } from '../../engine/call'
import { bulk } from '../../mechanisms/bulk'
import { check } from '../../mechanisms/check'
import { list } from '../../mechanisms/list'

/**
 * Used by both customer lists, so a field added here reaches the answers of both, and also the
 * `by` of `customer_multi_filter`.
 */
const CUSTOMER = 'name email city state mobile'

const leadSources = list('leadsources', { where: { active: true }, by: '', answers: 'name' })
const campaigns = list('campaigns', { where: { active: true }, by: '', answers: 'name' })

export const engagementCalls: Calls = {
  'GET occasions': list('occasions', { by: 'entity_id', answers: 'name active', proposed: 'active' }),
  'GET validate_occasions/:name/:entity_id': check('occasions'),
  'GET validate_occasions/:name/:id/:entity_id': check('occasions'),
  'GET validate_purposeofmeeting/:name/:entity_id': check('purposeofmeeting'),
  'GET validate_visittype/:name/:entity_id': check('visittype'),
  'GET validate_visittype/:name/:id/:entity_id': check('visittype'),
  'GET crm_validation_edit/:id': check('crm_account', { field: 'account_name' }),

  'GET lead_transactions_type': (call) => {
    call.query.passOver('filter')
    // The match is exact, so a missing `type`, or `campaign` in small letters, gets the lead
    // sources.
    return (call.query.one('type') === 'Campaign' ? campaigns : leadSources)(call)
  },

  'GET customer_multi_filter': list('customer', { by: `${CUSTOMER} entity_id`, answers: CUSTOMER }),
  'GET getCustomerbyType': list('customer', { by: 'active type entity_id', answers: CUSTOMER }),
  'GET employees_filter_by_desi_id': list('employee', {
    where: { active: true },
    by: 'designation_id entity_id',
    answers: 'name designation_id designation_name',
  }),
  'GET employees_filter_by_dpt_id': list('employee', {
    where: { active: true },
    by: 'department_id branch_id entity_id',
    answers: 'name branch_id branch_name',
  }),
  'GET get_survey_answer_edit': list('survey_answers', {
    by: 'entity question_id',
    answers: 'answer_text question_type correct_answer marks min max interval multiple_answer scale_flag',
  }),
  'POST survey_answers_multiple': bulk('survey_answers'),
}
