import type { Calls } from '../engine/call'
import { adminCalls } from './admin'
import { analyticsCalls } from './analytics'
import { approvalCalls } from './approvals'
import { contractCalls } from './contracts'
import { engagementCalls } from './engagement'
import { frameCalls } from './frame'
import { helpdeskCalls } from './helpdesk'
import { inventoryCalls } from './inventory'
import { liftMasterCalls } from './lift-masters'
import { liftWorkCalls } from './lift-work'
import { lookupCalls } from './lookups'
import { masterCalls } from './masters'
import { peopleCalls } from './people'
import { performanceCalls } from './performance'
import { planningCalls } from './planning'
import { serviceTicketCalls } from './service-tickets'
import { taskCalls } from './tasks'

/** Every answer that has an address of its own. */
export const calls: Calls = {
  ...frameCalls,
  ...approvalCalls,
  ...masterCalls,
  ...peopleCalls,
  ...taskCalls,
  ...helpdeskCalls,
  ...engagementCalls,
  ...performanceCalls,
  ...planningCalls,
  ...analyticsCalls,
  ...adminCalls,
  ...contractCalls,
  ...inventoryCalls,
  ...liftMasterCalls,
  ...liftWorkCalls,
  ...lookupCalls,
  ...serviceTicketCalls,
}
