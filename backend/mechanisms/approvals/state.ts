import type { Call } from '../../engine/call'
import type { Row } from '../../engine/table'
import { words } from '../../engine/values'
import { stateOf } from '../../tables/states'

/** Returns a filter for records in one of these states: "approved cancelled". */
export function inState(states: string, field = 'status') {
  const wanted = new Set(words(states))
  return () => (row: Row) => wanted.has(stateOf(row[field]))
}

/** Returns a filter for records of a kind that wait for the signed-in user's decision. */
export const forMeToApprove =
  (type: string) =>
  ({ records, user, query }: Call) => {
    // Approvers decide on records of all branches and routes.
    query.passOver('secondary_branch', 'secondary_route', 'user_id', 'logged_user_id')
    const open = records
      .where('approval_process', { user_id: user.id, transaction_type: type, active: true })
      .filter(({ open_seq, approved_status }) => open_seq === true && approved_status === 'Just Created')
    const ids = new Set(open.map(({ transaction_type_id }) => transaction_type_id))
    return (row: Row) => ids.has(row.id)
  }
