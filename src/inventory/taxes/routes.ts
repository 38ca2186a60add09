/*
 * Builds the routes for HSN codes and tax rates. HSN codes have their own components for list and
 * form, while tax rates have their own list and view but take the add and edit pages from the
 * definition in tax-rate.ts, which is imported on demand.
 */
import { formProps, masterRoutes } from '@/frame/masters/routes'
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import { hsCodeScreens, taxRateScreens } from './screens'

const codes = hsCodeScreens.places
/**
 * The form shares these values with the list, so both carry the same screen code.
 */
const ofCodes = { page_code: hsCodeScreens.code, page_type: 'landing' } as const

const { landing, add, edit } = taxRateScreens.places
const ofRates = { page_code: taxRateScreens.code, page_type: 'landing' } as const

export const taxScreens: ScreenRoute[] = [
  screen(codes.landing.path, codes.landing.name, () => import('./HSCodeLanding.vue'), ofCodes),
  screen(
    codes.form.path,
    codes.form.name,
    () => import('./HSCodeAddEdit.vue'),
    ofCodes,
    formProps(hsCodeScreens.code, codes.form),
  ),
  screen(landing.path, landing.name, () => import('./TaxRateLanding.vue'), ofRates),
  ...masterRoutes(
    { code: taxRateScreens.code, places: { add, edit } },
    async () => (await import('./tax-rate')).taxRate,
  ),
  screen('/tax_rate/view/:id', 'tax_rate_view', () => import('./TaxRateView.vue'), ofRates, true),
]
