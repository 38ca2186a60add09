import type { Calls } from '../engine/call'
import { analyticsCalls } from './analytics'
import { approvalCalls } from './approvals'
import { contractCalls } from './contracts'
import { frameCalls } from './frame'
import { liftMasterCalls } from './lift-masters'
import { liftWorkCalls } from './lift-work'
import { masterCalls } from './masters'
import { peopleCalls } from './people'

export const calls: Calls = {
  ...frameCalls,
  ...analyticsCalls,
  ...approvalCalls,
  ...masterCalls,
  ...peopleCalls,
  ...contractCalls,
  ...liftMasterCalls,
  ...liftWorkCalls,
}
