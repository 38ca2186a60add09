import type { LocationQuery } from 'vue-router'
import { isOn } from '@/kit/values/switches'

/** How the page of a stored quotation or contract was opened. */
export interface Opening {
  /** The user wants to decide. */
  decides: boolean
  /** The user was led here to decide, and only reads once that is done. */
  onlyDecides: boolean
  /** The approval rows are sent already. */
  isSent: boolean
  /** The user comes back from a lift. */
  isBack: boolean
}

export function openingOf({ flag, approve_flag, approval_send_flag }: LocationQuery): Opening {
  const isBack = flag !== undefined
  return {
    isBack,
    onlyDecides: isOn(approve_flag),
    // The page of a lift that was only viewed does not say any more that the user came to decide.
    decides: isOn(approve_flag) || (isBack && approve_flag === undefined),
    isSent: isBack && isOn(approval_send_flag),
  }
}
