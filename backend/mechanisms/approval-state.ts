import type { Call } from '../engine/call'
import type { Row } from '../engine/store'
import { words } from '../engine/values'

/** What a record's status says about its approval. Any other word comes after the approval. */
const STATES = {
  rejected: /reject/i,
  incomplete: /incomplete|^$/i,
  resubmitted: /resubmit/i,
  cancelled: /cancel/i,
  pending: /^(just created|created|open|reopen|hold|technical approved)$| generated$/i,
}

export type State = keyof typeof STATES | 'approved'

export const stateOf = (status: unknown): State => {
  const found = Object.entries(STATES).find(([, says]) => says.test(String(status ?? '')))
  return found ? (found[0] as State) : 'approved'
}

/** Lets through the records in some of these states: "approved cancelled". */
export function inState(states: string, field = 'status') {
  const wanted = new Set(words(states))
  return () => (row: Row) => wanted.has(stateOf(row[field]))
}

/** Lets through the records of a kind that wait for the decision of the signed-in user. */
export const forMeToApprove =
  (type: string) =>
  ({ records, user, query }: Call) => {
    // Whoever has to decide does so wherever the record lies.
    query.passOver('secondary_branch', 'secondary_route', 'user_id', 'logged_user_id')
    const open = records
      .where('approval_process', { user_id: user.id, transaction_type: type, active: true })
      .filter(({ open_seq, approved_status }) => open_seq === true && approved_status === 'Just Created')
    const ids = new Set(open.map(({ transaction_type_id }) => transaction_type_id))
    return (row: Row) => ids.has(row.id)
  }
