/*
 * Builds the routes for the engagement master lists from the paths and codes in screens.ts.
 * Definitions and the landing component are imported inside functions, so they load only when a
 * route needs them.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import { masterRoutes } from '@/frame/masters/routes'
import { engagementScreens } from './screens'

const { visitType, occasion, leadSource, campaign, purposeOfMeeting } = engagementScreens
const { code, places } = purposeOfMeeting

/**
 * Purposes of meeting have their own landing component, so `masterRoutes` gets only their add
 * place.
 */
export const engagementMasterRoutes: ScreenRoute[] = [
  ...masterRoutes(visitType, async () => (await import('./visit-type')).visitType),
  ...masterRoutes(occasion, async () => (await import('./occasion')).occasion),
  ...masterRoutes(leadSource, async () => (await import('./lead-source')).leadSource),
  ...masterRoutes(campaign, async () => (await import('./campaign')).campaign),
  screen(places.landing.path, places.landing.name, () => import('./PurposeLanding.vue'), {
    page_code: code,
    page_type: 'landing',
  }),
  ...masterRoutes(
    { code, places: { add: places.add } },
    async () => (await import('./purpose-of-meeting')).purposeOfMeeting,
  ),
]
