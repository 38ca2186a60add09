import type { Calls } from '../engine/call'
import { frameCalls } from './frame'

export const calls: Calls = {
  ...frameCalls,
}
