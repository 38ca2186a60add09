import type { Row, Rows } from '../engine/table'
import { same } from '../engine/values'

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

/** Whether a record's status is none of those in which it can still change. */
export const settledBut =
  (...open: (State | RegExp)[]) =>
  ({ status }: Row): boolean =>
    !open.some((one) => (one instanceof RegExp ? one.test(String(status)) : one === stateOf(status)))

const approvalRows = (records: Rows, type: string, id: unknown) =>
  records
    .holding('approval_process', 'transaction_type_id', id)
    .filter(({ transaction_type }) => transaction_type === type)

/** The same where the status tells nothing: nobody has to decide on the record any more. */
export const settledBy =
  (type: string) =>
  ({ id }: Row, records: Rows): boolean => {
    const rows = approvalRows(records, type, id)
    return (
      rows.length > 0 &&
      !rows.some((row) => row.active !== false && stateOf(row.approved_status) === 'pending')
    )
  }

/** Those who decide on a record of this kind, or have done so. */
export const approversAs =
  (type: string) =>
  ({ id }: Row, records: Rows): number[] =>
    approvalRows(records, type, id).map(({ user_id }) => Number(user_id))

/**
 * Whether a record is out of its author's hands: somebody else has decided on it, or it is approved and such records have
 * approvers. The status of some kinds `tells` nothing of that. Whoever gets it back to correct it has it in hand again.
 */
export const decidedAs =
  (type: string, tells = true) =>
  ({ id, created_by, status }: Row, records: Rows): boolean => {
    const rows = approvalRows(records, type, id)
    const sentBack = new Set(
      rows.flatMap(({ approved_status, round }) => (stateOf(approved_status) === 'resubmitted' ? round : [])),
    )
    return (
      (tells &&
        stateOf(status) === 'approved' &&
        records.where('approval_list', { transaction_type: type, active: true }).length > 0) ||
      rows.some(
        ({ approved_by, round }) => !sentBack.has(round) && approved_by && !same(approved_by, created_by),
      )
    )
  }
