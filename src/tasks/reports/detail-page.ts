import type { RouteLocationRaw, Router } from 'vue-router'
import { stepBack } from '@/frame/routing/step-back'

/** Whether this is the phone app. It loads the client from the device and has no second window. */
const isPhoneApp = () => location.host === 'localhost'

/** The length from which servers may reject an address. */
const LONGEST_ADDRESS = 8000

/** Opens the details of a row in a new window, or in place of the report if that is impossible. */
export function openDetails(router: Router, page: RouteLocationRaw) {
  const { href } = router.resolve(page)
  // Within the same window, the address is not sent to a server.
  if (isPhoneApp() || href.length >= LONGEST_ADDRESS) return router.push(page)
  window.open(href, '_blank')
}

/** Returns to the report. If the page has its own window, this closes it. */
export function closeDetails(router: Router) {
  if (!isPhoneApp()) window.close()
  if (isPhoneApp() || !window.closed) stepBack(router, '/showlist_all_report')
}
