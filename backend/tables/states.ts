import type { Row, Rows } from '../engine/table'
import { same } from '../engine/values'

/** The approval state that a record's status stands for. Any other status means "approved". */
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

/** Returns the status of a new record as it was sent, or its first status if the record claims to be approved. */
export const unapproved = ({ status }: Record<string, unknown>, first: string) =>
  stateOf(status) === 'approved' ? first : status

/** Returns a function that checks whether a record is settled. It is, unless its status is one of these. */
export const settledBut =
  (...open: (State | RegExp)[]) =>
  ({ status }: Row): boolean =>
    !open.some((one) => (one instanceof RegExp ? one.test(String(status)) : one === stateOf(status)))

const approvalRows = (records: Rows, type: string, id: unknown) =>
  records
    .holding('approval_process', 'transaction_type_id', id)
    .filter(({ transaction_type }) => transaction_type === type)

/**
 * Returns a function that checks whether an approval has ended, for records whose status does not show it.
 */
export const settledBy =
  (type: string) =>
  ({ id }: Row, records: Rows): boolean => {
    const rows = approvalRows(records, type, id)
    return (
      rows.length > 0 &&
      !rows.some((row) => row.active !== false && stateOf(row.approved_status) === 'pending')
    )
  }

/** Returns a function that lists the users asked to approve a record, even those who have not decided. */
export const approversAs =
  (type: string) =>
  ({ id }: Row, records: Rows): number[] =>
    approvalRows(records, type, id).map(({ user_id }) => Number(user_id))

/**
 * Returns a function that checks whether a record is out of its author's hands. Either someone else has
 * decided on it, or it is approved and records of this kind have approvers. Records that were sent back for
 * correction are in their author's hands again. `hasState` is false for kinds whose status does not show
 * whether a record is approved.
 */
export const decidedAs =
  (type: string, hasState = true) =>
  ({ id, created_by, status }: Row, records: Rows): boolean => {
    const rows = approvalRows(records, type, id)
    const sentBack = new Set(
      rows.flatMap(({ approved_status, round }) => (stateOf(approved_status) === 'resubmitted' ? round : [])),
    )
    return (
      (hasState &&
        stateOf(status) === 'approved' &&
        records.where('approval_list', { transaction_type: type, active: true }).length > 0) ||
      rows.some(
        ({ approved_by, round }) => !sentBack.has(round) && approved_by && !same(approved_by, created_by),
      )
    )
  }
