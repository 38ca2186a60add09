/*
 * Manages analytics users, and supplies and stores the data exchanged with the analytics service.
 * Calls that change users check a right first, then find the user by email and product within one
 * sub-domain, and write last. Synchronised records replace their predecessor, whereas whole
 * datasets are added anew each time.
 */
import type { Call, Calls, Handler, Right } from '../../engine/call'
import { checkRight, visibleRow } from '../../engine/scope'
import { COMMON } from '../../engine/store'
import type { Row } from '../../engine/table'
import { folded, same, toBoolean } from '../../engine/values'
import { reportRows } from '../../mechanisms/reports'
import { tenantOf, userTable } from '../../session/sessions'
import { findTable } from '../../tables'

/** Saves what was sent, and replaces what was last sent for the same record or table. */
const keepLast =
  (table: string, key: string): Handler =>
  (call) => {
    // The id sent is that of the reported record, not of a row in this table, so it is stored as
    // `record_id`. Left as `id`, it would be mixed up with the row's own.
    const { from_user: _, id: record_id, ...fields } = call.body
    const sent: Record<string, unknown> = { ...fields, record_id }
    // The key decides how much is kept. With 'record_id' there is one row per record of a table.
    // With 'table_name' the last condition repeats the one before it, which leaves one row per
    // table and sub-domain.
    const [known] = call.records.where(table, {
      sub_domain: sent.sub_domain,
      table_name: sent.table_name,
      [key]: sent[key],
    })
    return { data: known ? call.records.update(table, known.id, sent) : call.records.insert(table, sent) }
  }

/** Users of the analytics service, one per email, product and tenant, and the data reported to it. */
export const analyticsCalls: Calls = {
  'GET analytics_users': (call) => {
    const [domain, active, product] = ['sub_domain', 'active', 'product_code'].map((name) =>
      call.query.one(name),
    )
    // A filter that was not sent falls back to the user's own value and so compares it with
    // itself. Without `active`, inactive users are therefore listed too.
    return {
      data: ownUsers(call, domain).filter(
        (user) =>
          same(user.active, active ?? user.active) && same(user.product_code, product ?? user.product_code),
      ),
    }
  },
  'POST analytics_users_add': (call) => {
    // Checked before the search, so that a caller without the right does not learn whether the
    // user exists.
    checkUserRight(call, 'add_screen')
    if (named(call)) return { data: { status: 0 } }
    const { user_name, email, client, industry, product_code } = call.body
    const sub_domain = domainOf(call, call.body.sub_domain)
    call.records.insert('analytics_users', { user_name, email, client, industry, product_code, sub_domain })
    return { data: { status: 1 } }
  },
  'POST analytics_users_edit': (call) => {
    checkUserRight(call, 'edit_screen')
    const { user_name, client, industry } = call.body
    return changeNamed(call, { user_name, client, industry })
  },
  'POST analytics_users_soft_delete': (call) => {
    // The value sent can be true as well, so switching a user on again needs the same right as
    // switching one off.
    checkUserRight(call, 'delete_screen')
    return changeNamed(call, { active: toBoolean(call.body.active) })
  },
  // The client reads these records to report them to the analytics service.
  'GET tickets_report_vitalscope_getby_ticketId': reportRows('tickets', 'tkt_id=id', 'raised_date'),
  'GET walkins_report_vitalscope_getby_walkinId': reportRows(
    'walkintransactions',
    'wlk_id=walkins_id',
    'in_date',
  ),
  'GET visits_report_vitalscope_getby_visitId': reportRows('clientvisits', 'visit_id=id', 'sat_date'),
  'GET get_form_master_vitalscope_byFormID': (call) => {
    call.query.passOver('sub_domain')
    const { id, form_name, form_data, completed_form_data } = visibleRow(
      call,
      findTable('form_maintenance'),
      call.query.one('form_id'),
    )
    const fields = Array.isArray(form_data) ? (form_data as Row[]) : []
    // Fields without an id yield an empty array, which flatMap drops, so each question in the
    // answer has an id. A form whose data is not a list yields no questions.
    const form_question = fields.flatMap((field) =>
      field.id ? { question_id: field.id, question: field.field_name } : [],
    )
    return { data: [{ id, form_name, form_question, completed_form_data: completed_form_data ?? [] }] }
  },

  'POST update_sync_datas': keepLast('sync_datas', 'record_id'),
  'POST form_master_sync_add': keepLast('form_sync_datas', 'table_name'),
  'POST overall_insert_analytics': (call) => {
    // Here the sub-domain comes from the query, not from the body as in the calls for users.
    const sub_domain = domainOf(call, call.query.one('sub_domain'))
    const { overall_dataset } = call.body
    return { data: call.records.insert('overall_datasets', { overall_dataset, sub_domain }) }
  },
  'POST analytics_users_delete': (call) => {
    checkUserRight(call, 'edit_screen')
    const user = named(call)
    if (user) call.records.remove('analytics_users', user.id)
    return { data: [] }
  },
}

/** Checks the right to the tenant's own users, which also covers those of the analytics service. */
const checkUserRight = (call: Call, right: Right) =>
  checkRight(call, findTable(userTable(call.user.tenant)), right)

/** Returns the sub-domain that a platform user asks for. Users of a tenant always get their own. */
const domainOf = ({ user }: Call, sent: unknown) => (user.tenant === COMMON ? tenantOf(sent) : user.domain)

const ownUsers = (call: Call, sent: unknown): Row[] =>
  call.records.where('analytics_users', { sub_domain: domainOf(call, sent) })

/**
 * Looks only among the users of one sub-domain, so the same email and product can exist for
 * another tenant without being found here.
 */
const named = (call: Call) =>
  ownUsers(call, call.body.sub_domain).find(
    ({ email, product_code }) =>
      folded(email) === folded(call.body.email) && same(product_code, call.body.product_code),
  )

/**
 * The answer is a list of one changed user, or an empty one if nobody matched; nothing is written
 * then.
 */
function changeNamed(call: Call, fields: Record<string, unknown>) {
  const user = named(call)
  return { data: user ? [call.records.update('analytics_users', user.id, fields)] : [] }
}
