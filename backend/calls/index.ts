import type { Calls } from '../engine/call'
import { analyticsCalls } from './analytics'
import { frameCalls } from './frame'
import { liftMasterCalls } from './lift-masters'
import { masterCalls } from './masters'
import { peopleCalls } from './people'

export const calls: Calls = {
  ...frameCalls,
  ...analyticsCalls,
  ...masterCalls,
  ...peopleCalls,
  ...liftMasterCalls,
}
