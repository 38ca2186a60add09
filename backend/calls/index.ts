import type { Calls } from '../engine/call'
import { frameCalls } from './frame'
import { liftMasterCalls } from './lift-masters'
import { masterCalls } from './masters'

export const calls: Calls = {
  ...frameCalls,
  ...masterCalls,
  ...liftMasterCalls,
}
