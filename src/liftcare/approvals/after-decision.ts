import { backTo, openerOfPage } from '@/kit/lists/visit-state'

const INBOX = '/approval_inbox'

/** Whether the user opened this page from their inbox. */
export const isFromInbox = () => openerOfPage() === INBOX

/**
 * Returns the page to open after a decision: the user's inbox if they came from there, otherwise the list.
 */
export const afterDecision = (list: string) => backTo(isFromInbox() ? INBOX : list)
