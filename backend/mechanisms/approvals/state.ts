import type { Call } from '../../engine/call'
import type { Row } from '../../engine/table'
import { words } from '../../engine/values'
import { stateOf } from '../../tables/states'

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
