/*
 * Declares the landing screens for performance ratings and customer targets. Their components are
 * passed as import functions, so loading this list does not load them.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

const landing = (page_code: string) => ({ page_code, page_type: 'landing' }) as const

export const ratingRoutes: ScreenRoute[] = [
  screen(
    '/performance_rating',
    'performance_rating_landing',
    () => import('./PerformanceRatingLanding.vue'),
    landing('SCN_PERFORMANCE_RATING'),
  ),
  screen(
    '/customer_target',
    'customer_target_page',
    () => import('../customer-targets/CustomerTargetPage.vue'),
    landing('SCN_CUSTOMER_TARGET'),
  ),
]
