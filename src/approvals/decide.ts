import { $api } from '@/frame/requests/http'
import { noneIfMissing } from '@/kit/requests/list-of'
import { wasRejected } from '@/kit/requests/rejections'
import { FinalError, reasonOf, ExplainedError } from '@/kit/requests/save-failure'
import { isBlank, sameId } from '@/kit/values/ids'
import type { MaterialRequestStage, TransactionType, Written } from './kinds'
import { readActiveLevels } from './levels'
import { decideInInbox, hasPassedOthers, readOwnTurn } from './own-turn'
import { areUnavailable, readApprovalRows, readAskedRows } from './read-rows'
import { updateRecordStatus } from './record-status'
import {
  actingUser,
  approval,
  isWaiting,
  openRow,
  rejection,
  resubmission,
  type ApprovalLevel,
  type Decision,
  type StoredApprovalRow,
} from './rows'
import { readWritten, writeRefusal, type RefusalSources } from './write-refusal'

type Action = keyof typeof decisions

const NOTHING_LEFT = 'There is nothing left for you to decide here.'
const decisions = { approve: approval, reject: rejection, resubmit: resubmission }

export interface DecisionOptions extends RefusalSources {
  stage?: MaterialRequestStage
  /**
   * Returns the users whose turn it is. Called only if the rows cannot be loaded and all approvers of a level
   * must agree.
   */
  readOpenUsers?(): Promise<readonly number[]>
  /**
   * Leaves out later levels whose approvers were not asked; see `askedLevels`. Needed if the last approval
   * has further effects. Called only if the rows cannot be loaded.
   */
  askedLater?(later: ApprovalLevel[]): Promise<ApprovalLevel[]>
}

/** Returns what the signed-in user can do about the approval of one record. Reloads its rows each time. */
export function approvalOf(
  type: TransactionType,
  recordId: number,
  { stage, readOpenUsers = () => Promise.resolve([]), askedLater, ...sources }: DecisionOptions = {},
) {
  const read = () => readApprovalRows(type, recordId, stage)
  /** The levels may all have been inactivated since the record was sent. */
  const readLevels = () => noneIfMissing(readActiveLevels(type))
  /** The approval levels, if the rows could not be loaded and the user's inbox was used instead. */
  let inboxLevels: ApprovalLevel[] | undefined
  async function readToDecide(asked?: typeof askedLater) {
    try {
      const rows = await read()
      inboxLevels = undefined
      return rows
    } catch (error) {
      const levels = areUnavailable(error) && (await readLevels().catch(() => undefined))
      const rows =
        levels && (await readOwnTurn(type, recordId, levels, readOpenUsers, asked).catch(() => undefined))
      if (!rows) throw new ExplainedError(`Its approvers could not be loaded. ${reasonOf(error)}`)
      inboxLevels = levels
      return rows
    }
  }
  function send(action: Action, decision: Decision, reason: string) {
    if (!inboxLevels) return $api.put(decisionAddress(decision), decision)
    const own = decision.approval_process_bulk.filter(({ id }) => id)
    if (action === 'resubmit')
      return $api.put(decisionAddress(decision), { ...decision, approval_process_bulk: own })
    const row = {
      proc_transaction_type: type,
      transaction_mstr_id: recordId,
      proc_approval_id: own[0]!.id!,
      proc_approval_setting_id: decision.approved_setting_id,
    }
    return decideInInbox(row, action === 'approve' ? 'Approved' : 'Reject', reason)
  }
  const isOpenIn = (rows: StoredApprovalRow[]) => Boolean(openRow(rows, actingUser().userId))
  /**
   * The last decision that was saved, or may have been. A retry then does only what is missing. With
   * `isComplete`, nothing is missing, so the next call can decide on the next level.
   */
  let decided: { action: Action; decision: Decision; isComplete?: true } | undefined
  let written: Written | undefined

  /**
   * Whether an earlier attempt has saved this decision. If the user also approves the next level, that one
   * may be open now, and a retry must not decide on it.
   */
  function isSaved({ decision, isComplete }: NonNullable<typeof decided>, rows: StoredApprovalRow[]) {
    const open = openRow(rows, actingUser().userId)
    return !open || (!isComplete && !sameId(open.approval_setting_id, decision.approved_setting_id))
  }

  async function store(action: Action, reason: string): Promise<Decision> {
    const rows = await readToDecide(action === 'approve' ? askedLater : undefined)
    if (decided?.action === action && isSaved(decided, rows)) return decided.decision
    const decision = decisions[action](rows, actingUser())
    if (!decision) throw new ExplainedError(NOTHING_LEFT)
    decided = { action, decision }
    await send(action, decision, reason).catch((error) => {
      if (wasRejected(error)) decided = undefined
      throw error
    })
    return decision
  }

  /** Returns a row that says who rejected the record and when, if it was rejected. */
  const readRejected = async () =>
    (await read()).find(({ approved_status }) => approved_status === 'Rejected')

  return {
    /**
     * Whether it is the user's turn. Also true if that cannot be loaded: the decision itself checks it again.
     */
    isOpen: () => readToDecide().then(isOpenIn, () => true),

    /**
     * Throws unless it is the user's turn. Runs before anything that has to be saved ahead of the decision.
     */
    async needTurn() {
      if (!isOpenIn(await readToDecide())) throw new FinalError(NOTHING_LEFT)
    },

    /** Whether the record has been sent to approvers. */
    hasRows: async () => (await readAskedRows(type, recordId, stage)).length > 0,

    /** Whether an approver still has to decide. */
    isWaiting: async () => (await read()).some(isWaiting),

    /** Loads the rows of all approvers. */
    readRows: read,

    readRejected,

    /** Whether the user's approval would complete its level. */
    async completesLevel() {
      const { approval_process_bulk: rows } = approval(await readToDecide(), actingUser()) ?? {}
      return Boolean(rows?.every(({ approved_status }) => approved_status === 'Approved'))
    },

    /** Whether an earlier level was approved by someone other than the creator of the record. */
    async followsOthers(creator: number) {
      const rows = await readToDecide()
      const own = openRow(rows, actingUser().userId)
      if (!own) return false
      const passed = rows.filter(
        ({ approved_status, approval_setting_id: level }) =>
          approved_status === 'Approved' && !sameId(level, own.approval_setting_id),
      )
      const isIncomplete = passed.some((row) => isBlank(row.approved_by) || isBlank(row.created_by))
      if (inboxLevels || isIncomplete)
        return hasPassedOthers(inboxLevels ?? (await readLevels()), own, creator)
      return passed.some(({ approved_by, created_by }) => !sameId(approved_by, created_by))
    },

    /**
     * Saves a decision and returns it. Throws without sending anything if it is not the user's turn. Calling
     * it again after a failure does only what is missing.
     */
    async decide(action: Action, reason = ''): Promise<Decision> {
      // Read this before the decision is sent, because the decision changes the record. A retry keeps the
      // first result.
      if (action !== 'approve' && !(decided && written)) written = await readWritten(type, recordId, sources)
      const decision = await store(action, reason)
      if (action !== 'approve' && written) await writeRefusal({ type, recordId, action, reason }, written)
      if (decided) decided.isComplete = true
      return decision
    },

    /** Updates the record if its approver has rejected it, but could not save that in the record itself. */
    async finishRejection(): Promise<void> {
      written ??= await readWritten(type, recordId, sources)
      const { approved_by, approved_on } = (await readRejected()) ?? {}
      const rejection = approved_by ? { rejected_by: approved_by, rejected_on: approved_on! } : undefined
      if (written) await writeRefusal({ type, recordId, action: 'reject', reason: '', rejection }, written)
    },

    /**
     * Updates the record after an approval that was sent through the inbox. Otherwise the server does so. Not
     * for contracts in force, whose status stays.
     */
    async showApproval() {
      if (inboxLevels) await updateRecordStatus(type, recordId)
    },
  }
}

const decisionAddress = ({ mr_transaction_type }: Decision) =>
  mr_transaction_type ? '/approval_process_multiple_update_mr' : '/approval_process_multiple_update'
