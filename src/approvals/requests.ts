import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { foundOrNone, wasRefused } from '@/kit/requests/lost-answers'
import { path } from '@/kit/requests/path'
import { FinalError, reasonOf, TellingError } from '@/kit/requests/save-failure'
import { now } from '@/kit/values/dates'
import { fittingRows, isBlank, sameId } from '@/kit/values/ids'
import {
  approvalKinds,
  materialRequestStages,
  rowsAddress,
  type DecidedRecord,
  type MaterialRequestStage,
  type TransactionType,
  type Written,
} from './kinds'
import { withoutLeavers } from './leavers'
import { decideInInbox, hasPassedOthers, readOwnTurn } from './own-turn'
import {
  approval,
  isOpenRow,
  openingRows,
  isWaiting,
  openRow,
  rejection,
  resubmission,
  type ApprovalLevel,
  type Decision,
  type StoredApprovalRow,
} from './rows'

/** The signed-in user, acting now. */
export const actingUser = () => ({ userId: session.number('USER_ID') ?? 0, now: now() })

/**
 * The levels that a kind of record has to pass. It fails when they cannot be read: only an empty list means
 * that nobody has to approve.
 */
export async function readApprovalLevels<Level extends object = ApprovalLevel>(
  type: TransactionType,
): Promise<Level[]> {
  const address = approvalKinds[type].levels ?? '/get_approval_list_asclevel'
  const params = { active: true, setting_type: 'NonMonetaryLevel', transaction_type: type }
  const answer = await $api.get<{ data: (Level & { effective_to?: string | null })[] }>(address, { params })
  const levels = answer.data.data
  if (!Array.isArray(levels)) throw new Error(`The approval levels of ${type} could not be read`)
  return withoutLeavers(type === 'ItemMaster' ? levels.filter((level) => !level.effective_to) : levels)
}

/** An answer that holds the rows of other records alone says nothing of this one. */
class ForeignRowsError extends Error {}

/** The rows of one record; a service may not answer them. */
export async function readApprovalRows(
  type: TransactionType,
  recordId: number,
  stage?: MaterialRequestStage,
) {
  const { address, parameter, others } = rowsAddress(type, stage)
  const params = { ...others, [parameter]: recordId }
  const rows = listOf<StoredApprovalRow>(await $api.get(address, { params }))
  const own = fittingRows(rows, { transaction_type: type, transaction_type_id: recordId })
  if (rows.length && !own.length) throw new ForeignRowsError(`No approval rows of ${type} ${recordId}`)
  return own
}

type Told = StoredApprovalRow[] | null | undefined

/** What else tells who has been asked about a record; undefined where it does not name the record. */
const toldElsewhere: Partial<Record<TransactionType, (recordId: number) => Promise<Told>>> = {
  /** The list of those that wait. */
  async Customer(recordId) {
    const params = {
      active: true,
      entity_id: session.text('ENTITY_ID'),
      status: 'Pending',
      user_id: session.number('USER_ID'),
    }
    const listed = listOf<{ id: number; approval_process?: Told }>(await $api.get('customer_dtl', { params }))
    return listed.find(({ id }) => sameId(id, recordId))?.approval_process
  },
  /** Its view. */
  async Lift(lift_id) {
    const params = { lift_id }
    const [lift] = listOf<{ approval_list?: Told }>(await $api.get('/getLiftViewData', { params }))
    return lift?.approval_list
  },
  /** Its technical approvers come first. */
  MR: (recordId) => readApprovalRows('MR', recordId, 'Technical'),
}

/** The same, where it only matters who has been asked: not everybody answers the rows by themselves. */
async function readAskedRows(type: TransactionType, recordId: number, stage?: MaterialRequestStage) {
  try {
    return await readApprovalRows(type, recordId, stage)
  } catch (error) {
    const rows = await toldElsewhere[type]?.(recordId)
    if (rows === undefined) throw error
    return rows ?? []
  }
}

type OpenedType = Exclude<TransactionType, 'ItemMaster'>

/**
 * Sends one saved record into approval and has its status brought in line. The function rejects when that fails; called
 * again, it only does what is missing, and opens no second set of rows when an answer was lost. A running record that is
 * about to change keeps its status. The rows of a record that passes its approval `once` can only be its own; else those
 * that still wait are. Whoever completes what somebody has begun looks first whether they are `perhapsSent`. Where nobody
 * tells the rows, a refusal after a lost answer can mean that they are stored: the user is told to look.
 */
export function approvalOpener(
  type: OpenedType,
  levels: ApprovalLevel[],
  { keepsStatus = false, once = false, perhapsSent = false } = {},
) {
  const { status, statusWithoutLevels, rowsWithoutLevels, refusesRepeats } = approvalKinds[type]
  let rowsMissing = levels.length > 0 || Boolean(rowsWithoutLevels)
  const statusNeeded = status && !keepsStatus && (levels.length > 0 || statusWithoutLevels)
  /** Whether the rows may be stored although nobody said so. */
  let isUnsure = perhapsSent
  /** Whether nobody could say so when it was asked. */
  let isUntold = false

  async function isSent(recordId: number) {
    const reading = readAskedRows(type, recordId)
    isUntold = await reading.then(
      () => false,
      () => true,
    )
    const rows = await foundOrNone(reading)
    return once ? rows.length > 0 : rows.some(isWaiting)
  }

  async function sendRows(recordId: number) {
    const approval_process = openingRows(levels, recordId, actingUser())
    try {
      await $api.post('/approval_process__multiple_insert', { approval_process })
    } catch (error) {
      isUnsure = !wasRefused(error)
      if (isUnsure || !isUntold || !refusesRepeats) throw error
      const hint = `Your first attempt may have been saved. Check the record in its list. ${reasonOf(error)}`
      global_push_toast('warning', hint)
    }
  }

  return async function open(recordId: number): Promise<void> {
    if (rowsMissing && !(isUnsure && (await isSent(recordId)))) await sendRows(recordId)
    rowsMissing = false
    if (statusNeeded) await updateRecordStatus(type, recordId)
  }
}

/**
 * Does the same after a form that does not wait for it. Answers whether it is done; when it is not, the user is told and
 * can repeat what is missing, wherever the screen has gone meanwhile. Forms that save in steps use `approvalOpener`.
 */
export function insertApprovalDataset(
  type: OpenedType,
  recordId: number,
  levels: ApprovalLevel[],
): Promise<boolean> {
  const open = approvalOpener(type, levels)

  async function send(): Promise<boolean> {
    try {
      await open(recordId)
      return true
    } catch (error) {
      logFailure('Approval rows', error)
      global_push_toast('error', 'The record is saved, but was not sent for approval.', {
        name: 'Try again',
        run: send,
      })
      return false
    }
  }
  return send()
}

type Action = keyof typeof decisions

/** What a refusal writes into the record; nothing for a kind that leaves that to the back end. */
async function readWritten(
  type: TransactionType,
  recordId: number,
  readRecord?: DecidedHow['readRecord'],
): Promise<Written | undefined> {
  const { decidedBy, written } = approvalKinds[type]
  if (typeof written !== 'function') return written
  if (readRecord) return written(await readRecord())
  const { address, parameter } = decidedBy!
  const params = { [parameter]: recordId, version: 0 }
  return written((await $api.get<{ data: DecidedRecord }>(address, { params })).data.data)
}

interface Refusal {
  table: string
  recordId: number
  action: 'reject' | 'resubmit'
  reason: string
}

/** Says in the record itself who has rejected it or sent it back, when and why, and frees what it was to take. */
async function writeRefusal(
  { table, recordId, action, reason }: Refusal,
  { [action]: status, takenBack, withEntity, ends, lifts, frees }: Written,
) {
  if (!status && !takenBack) return
  const { userId, now } = actingUser()
  const by =
    action === 'reject'
      ? { rejected_by: userId, rejected_on: now, reason_for_rejection: reason }
      : { resubmited_by: userId, resubmitted_on: now }
  const record = {
    ...(withEntity && { entity_id: session.number('ENTITY_ID') }),
    ...(status ? { status, ...(ends ? { active: false } : by) } : takenBack),
    updated_by: userId,
  }
  await $api.put(path`${table}/${recordId}`, { ...(ends && { id: recordId }), [table]: record })
  if (action !== 'reject') return
  if (frees)
    await $api.put(path`${frees.table}/${frees.id}`, {
      [frees.table]: { status: frees.status, updated_by: userId },
    })
  if (lifts)
    await $api.get('/updateStatus/forLift', {
      params: { status: lifts, table_name: table, table_id: recordId },
    })
}

const NOTHING_LEFT = 'There is nothing left for you to decide here.'
const decisions = { approve: approval, reject: rejection, resubmit: resubmission }

interface DecidedHow {
  stage?: MaterialRequestStage
  /** Whose turn it is, as a list tells it: asked where the rows cannot be read, and what follows hangs on the others. */
  readOpenUsers?(): Promise<readonly number[]>
  /** The record, where its own answer does not tell everything that a refusal hangs on. */
  readRecord?(): Promise<DecidedRecord>
}

/** What the signed-in user may decide on one record; its rows are read anew each time. */
export function approvalOf(
  type: TransactionType,
  recordId: number,
  { stage, readOpenUsers = () => Promise.resolve([]), readRecord }: DecidedHow = {},
) {
  const read = () => readApprovalRows(type, recordId, stage)
  /** The levels, where nobody has told the rows of the record but the user's inbox. */
  let inboxLevels: ApprovalLevel[] | undefined
  async function readToDecide() {
    try {
      const rows = await read()
      inboxLevels = undefined
      return rows
    } catch (error) {
      const isUntold = wasRefused(error) || error instanceof ForeignRowsError
      const levels = isUntold && (await readApprovalLevels(type).catch(() => undefined))
      const rows = levels && (await readOwnTurn(type, recordId, levels, readOpenUsers).catch(() => undefined))
      if (!rows) throw new TellingError(`Its approvers could not be loaded. ${reasonOf(error)}`)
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
  /** What has been decided here, or perhaps: the answer may be lost, and what follows the decision may have failed. */
  let decided: { action: Action; decision: Decision } | undefined
  let written: Written | undefined

  async function store(action: Action, reason: string): Promise<Decision> {
    const rows = await readToDecide()
    if (decided?.action === action && !isOpenIn(rows)) return decided.decision
    const decision = decisions[action](rows, actingUser())
    if (!decision) throw new TellingError(NOTHING_LEFT)
    decided = { action, decision }
    await send(action, decision, reason).catch((error) => {
      if (wasRefused(error)) decided = undefined
      throw error
    })
    return decision
  }

  return {
    /** Whether it is the user's turn: then there are buttons. Where nobody says so, the decision itself tells. */
    isOpen: () => readToDecide().then(isOpenIn, () => true),

    /** Goes before whatever else a decision writes: it fails unless it is the user's turn. */
    async needTurn() {
      if (!isOpenIn(await readToDecide())) throw new FinalError(NOTHING_LEFT)
    },

    /** Whether anybody has been asked to decide. */
    hasRows: async () => (await readAskedRows(type, recordId, stage)).length > 0,

    /** Whether somebody still has to decide. */
    isWaiting: async () => (await read()).some(isWaiting),

    /** The rows of those whose turn it is. */
    readAwaited: async () => (await read()).filter(isOpenRow),

    /** The row of whoever has rejected it. */
    readRejected: async () => (await read()).find(({ approved_status }) => approved_status === 'Rejected'),

    /** Whether the user's approval would complete the level on which it is given. */
    async completesLevel() {
      const { approval_process_bulk: rows } = approval(await readToDecide(), actingUser()) ?? {}
      return Boolean(rows?.every(({ approved_status }) => approved_status === 'Approved'))
    },

    /** Whether others have passed a level before the one on which it is the user's turn. */
    async followsOthers(creator: number) {
      const rows = await readToDecide()
      const own = openRow(rows, actingUser().userId)
      if (!own) return false
      const passed = rows.filter(
        ({ approved_status, approval_setting_id: level }) =>
          approved_status === 'Approved' && !sameId(level, own.approval_setting_id),
      )
      const isUntold = passed.some((row) => isBlank(row.approved_by) || isBlank(row.created_by))
      if (inboxLevels || isUntold)
        return hasPassedOthers(inboxLevels ?? (await readApprovalLevels(type)), own, creator)
      return passed.some(({ approved_by, created_by }) => !sameId(approved_by, created_by))
    },

    /**
     * Stores a decision and answers it; rejects without sending anything when it is not the user's turn any more. Called
     * again after a failure, it only does what is missing.
     */
    async decide(action: Action, reason = ''): Promise<Decision> {
      // Afterwards the record no longer tells what was decided on. An approval that did not arrive has not asked.
      if (action !== 'approve' && !(decided && written))
        written = await readWritten(type, recordId, readRecord)
      const decision = await store(action, reason)
      const { table } = approvalKinds[type]
      if (action !== 'approve' && table && written)
        await writeRefusal({ table, recordId, action, reason }, written)
      return decision
    },
  }
}

const decisionAddress = ({ mr_transaction_type }: Decision) =>
  mr_transaction_type ? '/approval_process_multiple_update_mr' : '/approval_process_multiple_update'

/** Has the back end bring a record's status in line with its approval rows. */
export async function updateRecordStatus(
  type: TransactionType,
  recordId: number,
  stage?: MaterialRequestStage,
): Promise<void> {
  const { status, parameter = 'id' } = stage ? materialRequestStages[stage] : approvalKinds[type]
  if (status) await $api.get(status, { params: { [parameter]: recordId } })
}
