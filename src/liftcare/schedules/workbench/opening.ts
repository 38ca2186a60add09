import type { LocationQuery } from 'vue-router'
import { isOn } from '@/kit/values/switches'

/** How the user has opened the page of a saved quotation or contract. */
export interface Opening {
  /** Whether the user wants to decide on the record. */
  decides: boolean
  /** Whether the user was sent here to decide. After the decision, the page is read-only. */
  onlyDecides: boolean
  /** Whether the page had already sent the record for approval before the user went to the page of a lift. */
  isSent: boolean
  /** Whether the user returns from the page of a lift. */
  isBack: boolean
}

export function openingOf({ flag, approve_flag, approval_send_flag }: LocationQuery): Opening {
  const isBack = flag !== undefined
  return {
    isBack,
    onlyDecides: isOn(approve_flag),
    // After a lift was viewed, the address may lack `approve_flag`. The user may still want to decide.
    decides: isOn(approve_flag) || (isBack && approve_flag === undefined),
    isSent: isBack && isOn(approval_send_flag),
  }
}
