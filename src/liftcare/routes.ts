import type { ScreenRoute } from '@/frame/screen-route'
import { masterRoutes } from '@/masters/engine/routes'
import { contractTypeMasters } from './masters/contract-types'
import { customerMasters } from './masters/customers'
import { liftClassMasters } from './masters/lift-classes'
import { partMasters } from './masters/parts'
import { paymentMasters } from './masters/payments'
import { taxMasters } from './masters/taxes'

const masters = [
  ...partMasters,
  ...liftClassMasters,
  ...customerMasters,
  ...contractTypeMasters,
  ...paymentMasters,
  ...taxMasters,
]

/** Every screen of lift maintenance. */
export const routes: ScreenRoute[] = masters.flatMap(masterRoutes)
