/*
 * Keeps the analytics service's users in step with who holds the product here. Users are matched
 * by email within the tenant, which is identified by a fixed product code and the session's
 * domain. Adding and editing send the same body, and building it first loads the tenant's
 * industries.
 */
import { $tenant } from '@/frame/requests/http'
import type { NamedRecord } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { global_push_toast } from '@/kit/messages/toast'
import { readNumber } from '@/kit/values/numbers'

/** The product whose users must also be known to the analytics service. */
export const ANALYTICS_PRODUCT = 'MIROVANE_ANALYTICS'

export interface AnalyticsPerson {
  name: string
  email: string
}

/** Returns what identifies this tenant in the analytics service. */
const tenant = () => ({ product_code: 'VXRT', sub_domain: session.text('domain') })

async function isAnalyticsUser(email: string): Promise<boolean> {
  const params = { active: true, ...tenant() }
  const users = await rowsOrNone<{ email: string }>($tenant.get('analytics_users', { params }))
  return users.some((user) => user.email === email)
}

/**
 * The default for `client` is read from the session at each call. It also applies when
 * `addAnalyticsUser` passes on an `entity` that is undefined.
 */
async function analyticsBody({ name, email }: AnalyticsPerson, client = session.text('ENTITY_ID')) {
  const address = path`industry_all/${session.text('domain')}/domain`
  const industries = await rowsOrNone<NamedRecord>($tenant.get(address, { params: { active: true } }))
  const industry = industries.map(({ id, name }) => ({ id, name }))
  const { sub_domain, product_code } = tenant()
  return { user_name: name, token: null, email, sub_domain, client, industry, product_code }
}

async function addAnalyticsUser(person: AnalyticsPerson, entity?: string) {
  const { data } = await $tenant.post('analytics_users_add', await analyticsBody(person, entity))
  // A status of 0 in the body only shows a toast. The promise still resolves, so callers cannot
  // tell that nobody was added.
  if (readNumber(data.data?.status) === 0) global_push_toast('error', 'E-mail Already Exists')
}

const editAnalyticsUser = async (person: AnalyticsPerson) =>
  $tenant.post('analytics_users_edit', await analyticsBody(person))

const removeAnalyticsUser = (email: string) => $tenant.post('analytics_users_delete', { email, ...tenant() })

/**
 * Unlike removal, this works in both directions: `active` carries the wanted state.
 */
export const switchAnalyticsUser = (email: string, active: boolean) =>
  $tenant.post('analytics_users_soft_delete', { active, email, ...tenant() })

/** Adds a user to the analytics service, unless their email is already there. */
export async function registerAnalyticsUser(person: AnalyticsPerson, entity?: string) {
  if (!(await isAnalyticsUser(person.email))) await addAnalyticsUser(person, entity)
}

/** Updates the analytics service after the products of a user have changed. */
export async function followProducts(person: AnalyticsPerson, had: boolean, has: boolean) {
  if (has) {
    // The lookup is skipped for a user who did not have the product, and they are added directly.
    // One who had it but is unknown to the service is added too, as there is no entry to edit.
    const isKnown = had && (await isAnalyticsUser(person.email))
    await (isKnown ? editAnalyticsUser : addAnalyticsUser)(person)
  } else if (had) await removeAnalyticsUser(person.email)
}
