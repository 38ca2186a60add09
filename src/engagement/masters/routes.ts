import { screen, type ScreenRoute } from '@/frame/screen-route'
import { masterRoutes } from '@/frame/masters/routes'
import { campaign } from './campaign'
import { leadSource } from './lead-source'
import { occasion } from './occasion'
import { purposeOfMeeting } from './purpose-of-meeting'
import { visitType } from './visit-type'

const { landing } = purposeOfMeeting.places

export const engagementMasterRoutes: ScreenRoute[] = [
  ...[visitType, occasion, leadSource, campaign].flatMap(masterRoutes),
  screen(landing.path, landing.name, () => import('./PurposeLanding.vue'), {
    page_code: purposeOfMeeting.code,
    page_type: 'landing',
  }),
  ...masterRoutes(purposeOfMeeting).filter(({ name }) => name !== landing.name),
]
