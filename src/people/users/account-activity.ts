/*
 * Switches a user account on or off. Both directions first save the date on the user, then start
 * the same change in analytics without waiting for it, and finally call the endpoint for the new
 * state.
 */
import { switchAnalyticsUser } from '@/analytics/analytics-users'
import { $tenant } from '@/frame/requests/http'
import { now } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { countOpenTasks } from './open-tasks'

/** Inactivates an account, which abandons the user's open tasks. `mail` sends the user an email. */
export async function inactivateAccount(id: Id, email: string, mail: boolean) {
  await $tenant.put(path`users/${id}`, { user: { in_activation_date: now() } })
  followInAnalytics(email, false)
  // Counted before the last request because the result is part of its path: user 7 with mail and
  // three open tasks gives `users/7/true/true/inactivate`.
  const hasTasks = (await countOpenTasks(id)) > 0
  await $tenant.put(path`users/${id}/${mail}/${hasTasks}/inactivate`, {})
}

export async function activateAccount(id: Id, email: string, mail: boolean) {
  await $tenant.put(path`users/${id}`, { user: { activation_date: now() } })
  followInAnalytics(email, true)
  await $tenant.put(path`users/${id}/activate`, {}, { params: { mail_flag: mail } })
}

function followInAnalytics(email: string, active: boolean) {
  // A failure here is only logged, so it can't stop the change of the account itself.
  switchAnalyticsUser(email, active).catch((error) => logFailure('Analytics user', error))
}
