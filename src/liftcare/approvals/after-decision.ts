import { backTo } from '@/kit/lists/visit-state'

const INBOX = '/approval_inbox'

/**
 * Returns the page to open after a decision: the user's inbox if they came from there, otherwise the list.
 */
export const afterDecision = (list: string) => backTo(history.state?.back === INBOX ? INBOX : list)
