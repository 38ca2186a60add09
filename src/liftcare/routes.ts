import type { ScreenRoute } from '@/frame/screen-route'
import { masterRoutes } from '@/frame/masters/routes'
import { contractTypeMasters } from './masters/contract-types'
import { customerMasters } from './masters/customers'
import { liftClassMasters } from './masters/lift-classes'
import { materialMasters } from './masters/materials/material-masters'
import { ownScreens } from './masters/own-screens'
import { partMasters } from './masters/parts'
import { paymentMasters } from './masters/payments'
import { placeMasters } from '@/masters/places/place-masters'
import { taxMasters } from './masters/taxes'
import { termMasters } from './masters/terms/term-masters'
import { ticketMasters } from './masters/tickets/ticket-masters'

const masters = [
  ...partMasters,
  ...liftClassMasters,
  ...customerMasters,
  ...contractTypeMasters,
  ...paymentMasters,
  ...taxMasters,
  ...placeMasters,
  ...ticketMasters,
  ...termMasters,
  ...materialMasters,
]

/** Every screen of lift maintenance. */
export const routes: ScreenRoute[] = [...masters.flatMap(masterRoutes), ...ownScreens]
