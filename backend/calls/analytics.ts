/*
 * Lists, adds, changes and removes analytics users. Each call first narrows the table to one
 * sub-domain, and those that write then look for the user by email and product within it. A user
 * who is not found is no error: the answer is an empty list.
 */
import type { Call, Calls } from '../engine/call'
import { COMMON, type Row } from '../engine/store'
import { folded, same, toBoolean } from '../engine/values'
import { tenantOf } from '../session/sessions'

/** The users of the analytics service: one for each address, product and tenant. */
export const analyticsCalls: Calls = {
  'GET analytics_users': (call) => ({
    data: ownUsers(call, call.query.one('sub_domain')).filter(
      ({ active, product_code }) =>
        same(active, call.query.one('active') ?? true) &&
        same(product_code, call.query.one('product_code') ?? product_code),
    ),
  }),
  'POST analytics_users_add': (call) => {
    // Status 0 means that the user was there already and nothing was stored.
    if (named(call)) return { data: { status: 0 } }
    const { user_name, email, client, industry, product_code } = call.body
    const sub_domain = domainOf(call, call.body.sub_domain)
    call.records.insert('analytics_users', { user_name, email, client, industry, product_code, sub_domain })
    return { data: { status: 1 } }
  },
  'POST analytics_users_edit': (call) => {
    const { user_name, client, industry } = call.body
    return changeNamed(call, { user_name, client, industry })
  },
  'POST analytics_users_soft_delete': (call) => changeNamed(call, { active: toBoolean(call.body.active) }),
  'POST analytics_users_delete': (call) => {
    const user = named(call)
    if (user) call.records.remove('analytics_users', user.id)
    return { data: [] }
  },
}

/** The tenant asked for; a tenant's user always means the own one. */
const domainOf = ({ user }: Call, sent: unknown) => (user.tenant === COMMON ? tenantOf(sent) : user.tenant)

const ownUsers = (call: Call, sent: unknown): Row[] =>
  call.records.where('analytics_users', { sub_domain: domainOf(call, sent) })

/**
 * The product is part of the match, so one email can occur once for each product. Case does not
 * tell two emails apart.
 */
const named = (call: Call) =>
  ownUsers(call, call.body.sub_domain).find(
    ({ email, product_code }) =>
      folded(email) === folded(call.body.email) && same(product_code, call.body.product_code),
  )

/**
 * Email and product code find the record, and no caller passes them in `fields`, so they stay
 * unchanged.
 */
function changeNamed(call: Call, fields: Record<string, unknown>) {
  const user = named(call)
  return { data: user ? [call.records.update('analytics_users', user.id, fields)] : [] }
}
