import type { ReadTicket } from './ticket'

/** Returns the latest comment on the work, or undefined if no one has written any. */
export function latestComment(ticket: ReadTicket) {
  const { ticket_status, hold_comments, reopen_comments, comments } = ticket
  const fact = {
    Hold: { label: 'Hold comments', text: hold_comments },
    Reopened: { label: 'Reopening comments', text: reopen_comments },
    'In progress': { label: 'Comments', text: comments },
    'Awaiting response': { label: 'Closing comments', text: comments },
    Closed: { label: 'Closing comments', text: comments },
  }[String(ticket_status)]
  return fact?.text ? { ...fact, long: true } : undefined
}
