import type { RouteLocationRaw, Router } from 'vue-router'
import { stepBack } from '@/frame/routing/step-back'

/** The phone app shows the client from its own device, and has no second window. */
const isPhoneApp = () => location.host === 'localhost'

/** Servers refuse longer addresses. */
const LONGEST_ADDRESS = 8000

/** Opens what belongs to a row of a report, beside the report wherever that is possible. */
export function openDetails(router: Router, page: RouteLocationRaw) {
  const { href } = router.resolve(page)
  // Within the same window no request carries the address.
  if (isPhoneApp() || href.length >= LONGEST_ADDRESS) return router.push(page)
  window.open(href, '_blank')
}

/** Leads back to the report: its window is still there, unless the page was opened in its place. */
export function closeDetails(router: Router) {
  if (!isPhoneApp()) window.close()
  if (isPhoneApp() || !window.closed) stepBack(router, '/showlist_all_report')
}
