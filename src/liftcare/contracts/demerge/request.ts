import { approvalOpener } from '@/approvals/ask-approvers'
import type { DecidedRecord } from '@/approvals/kinds'
import { isApprovedAtOnce, type ApprovalLevel } from '@/approvals/rows'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { fingerprint } from '@/kit/forms/unsaved'
import { onlyWhen, resumable, type Step } from '@/kit/requests/chain'
import { fewNames } from '@/kit/requests/partly-saved'
import { ExplainedError } from '@/kit/requests/save-failure'
import { refreshed } from '@/kit/requests/shared-record'
import { today } from '@/kit/values/dates'
import { sameValues, isBlank, sameId, type Id } from '@/kit/values/ids'
import { addMonths } from '../../schedules/days'
import { numberOf } from '../../schedules/figures'
import { unlessChanged } from '../../schedules/records/overtaken'
import { obstacleOf } from '../purpose'
import type { ContractRecord, LoadedContract } from '../stored-contract'
import { unlessWaiting, writeContract, type Reason } from '../views/request'
import { leaving } from './demerges'
import { readDemerges, readPendingDemerges, type Demerge } from './stored-demerges'

/** Returns the lifts that can leave a contract, with the amounts that apply if they leave today. */
export const liftsToLeave = ({ answer, record }: Pick<LoadedContract, 'answer' | 'record'>): Demerge[] =>
  answer.lift_dataset
    .filter(({ id }) => !record.demerged_ids?.some((gone) => sameId(gone, id)))
    .map((lift) => ({
      lift_id: lift.id,
      lift_code: lift.lift_code,
      active: false,
      outstanding: lift.outstanding,
      current_outstanding: lift.outstanding,
      accured: lift.D_accured,
      inadvance: lift.D_inadvance,
      adjustment_value: lift.adjustment_value,
      demerged_date: null,
      reason_for_demerge: null,
      reason: null,
    }))

/** Returns the days on which lifts can leave: from the start of the contract until a month from today. */
export const demergeDays = ({ lifts }: LoadedContract) => ({
  min: lifts.flatMap(({ total_start_date: day }) => day ?? []).sort()[0],
  max: addMonths(today(), 1),
})

const storedRow = (contract_id: number, version: number | null, row: Demerge) => ({
  contract_id,
  lift_id: row.lift_id,
  demerged_date: row.demerged_date ?? '',
  accured: row.accured,
  inadvance: row.inadvance,
  reason_for_demerge: row.reason_for_demerge,
  outstanding: isBlank(row.outstanding) ? null : Number(row.outstanding),
  entity_id: session.number('ENTITY_ID'),
  version: Number(version ?? 0) + 1,
})

type SentDemerge = ReturnType<typeof storedRow>

type Contract = DecidedRecord & Pick<ContractRecord, 'id' | 'version'>

/**
 * Returns why no demerge can be requested, or an empty string. Saved amounts are still to be reviewed, even
 * after a rejection. After an interrupted request, the contract names the lifts but there are no amounts.
 * Such a request can be continued.
 */
export const demergeObstacle = (contract: DecidedRecord, isWaiting: boolean, pending: readonly Demerge[]) =>
  pending.length
    ? obstacleOf({ ...contract, new_demerged_ids: pending.flatMap(({ lift_id }) => lift_id ?? []) }, true)
    : obstacleOf({ ...contract, new_demerged_ids: [] }, isWaiting)

/**
 * Throws if lifts would leave a contract without a date, or without a reason if there are any to choose from.
 */
export function needDateAndReason(lifts: readonly Demerge[], reasons: readonly Reason[]) {
  const missing = lifts.filter(
    ({ demerged_date, reason_for_demerge }) =>
      !demerged_date || (reasons.length > 0 && isBlank(reason_for_demerge)),
  )
  const entries = reasons.length ? 'the date and the reason' : 'the date'
  if (missing.length)
    throw new ExplainedError(
      `Enter ${entries} for ${fewNames(missing.map(({ lift_code }) => lift_code ?? ''))}.`,
    )
}

/** Returns a function that requests a demerge. The request is reviewed before it is sent for approval. */
export function demergeRequest(contract: Contract, lifts: () => readonly Demerge[]) {
  const { id, version } = contract
  const look = () => refreshed<Demerge[]>([], () => readPendingDemerges(id))
  return resumable([
    unlessWaiting(contract, async (now, isWaiting) => demergeObstacle(now, isWaiting, await look())),
    {
      failure: 'The demerge was not requested.',
      sends: () => lifts().map(({ lift_id }) => lift_id),
      run: (new_demerged_ids) =>
        writeContract(contract, { demerger_date: today(), demerger_flag: true, new_demerged_ids }),
    },
    {
      failure: 'The demerge is requested, but its amounts are not saved.',
      sends: () =>
        lifts().map((row) => ({ ...storedRow(id, version, row), adjustment: row.adjustment_value })),
      // A retry must not add a second set of rows.
      async isStored(rows: SentDemerge[]) {
        const pending = await readPendingDemerges(id)
        return rows.every((row) =>
          pending.some((one) => sameValues(one, row, 'lift_id', 'demerged_date', 'reason_for_demerge')),
        )
      },
      run: (rows) => $api.post('/multipleInsert/Demerger', { demerger_details_bulk: rows }),
    } as Step,
  ]).press
}

/** A demerge as it is edited in a review. */
export interface ReviewedDemerge extends Demerge {
  /** Whether the row is new, and whether it is to be removed. */
  add_flag: boolean
  delete_flag: boolean
}

const NONE = 'no_set_found'
const orNone = <Entry>(entries: Entry[]) => (entries.length ? entries : NONE)

/** Returns the changes to save after a review, and the lifts that are then to leave the contract. */
export function reviewChanges({ id, version }: Contract, rows: readonly ReviewedDemerge[]) {
  const kept = rows.filter((row) => !row.active && !row.delete_flag && row.lift_id !== null)
  const amounts = (row: Demerge) => ({
    accured: row.accured || 0,
    inadvance: row.inadvance || 0,
    adjustment: isBlank(row.adjustment_value) ? 0 : row.adjustment_value,
  })
  return {
    changes: {
      insert_params: orNone(
        kept
          .filter(({ add_flag }) => add_flag)
          .map((row) => ({
            ...storedRow(id, version, row),
            active: false,
            ...amounts(row),
            accured: String(row.accured || 0),
            inadvance: String(row.inadvance || 0),
            outstanding: numberOf(row.outstanding),
          })),
      ),
      update_params: orNone(
        kept
          .filter(({ add_flag }) => !add_flag)
          .map((row) => ({
            id: row.id,
            lift_id: row.lift_id,
            demerged_date: row.demerged_date ?? '',
            reason_for_demerge: row.reason_for_demerge,
            ...amounts(row),
          })),
      ),
      delete_params: orNone(rows.flatMap((row) => (row.delete_flag && !row.add_flag ? row.id! : []))),
    },
    new_demerged_ids: kept.map(({ lift_id }) => lift_id!),
  }
}

type Review = ReturnType<typeof reviewChanges>

/** Returns why a review cannot be saved or sent now, or an empty string. */
const unlessSent = ({ status }: DecidedRecord, isWaiting: boolean) => {
  if (status !== 'Contract Approved') return 'This contract is not in force.'
  return isWaiting ? 'A request for this contract is already waiting for approval.' : ''
}

/** Returns what the user enters in a review, as a single string for comparison. */
const entriesOf = (rows: readonly Demerge[]) =>
  fingerprint(
    rows.map(({ lift_id, active, demerged_date, reason_for_demerge, adjustment_value }) => ({
      lift_id,
      active,
      demerged_date,
      reason_for_demerge,
      adjustment_value,
    })),
  )

/** Returns a function that saves a review, unless the demerges have changed since they were `read`. */
export function demergeReview(
  contract: Contract,
  read: readonly Demerge[],
  rows: () => readonly ReviewedDemerge[],
) {
  const { id } = contract
  const review = () => reviewChanges(contract, rows())
  return resumable([
    unlessWaiting(contract, unlessSent),
    unlessChanged(async () => entriesOf(await readDemerges(id)) !== entriesOf(read)),
    {
      failure: 'The review was not saved.',
      sends: review,
      // A retry must not add new rows twice, or remove rows that are gone. Changed rows can safely be saved
      // again.
      async isStored({ changes, new_demerged_ids: wanted }: Review) {
        if (changes.insert_params === NONE && changes.delete_params === NONE) return false
        const pending = (await readPendingDemerges(id)).map(({ lift_id }) => lift_id!)
        return pending.length === wanted.length && pending.every((lift) => wanted.includes(lift))
      },
      run: ({ changes }: Review) => $api.post('/multipleAction/Demerger', changes),
    },
    {
      failure: 'The review is saved, but the list of lifts to demerge is not.',
      sends: () => review().new_demerged_ids,
      run: (new_demerged_ids) => writeContract(contract, { new_demerged_ids }),
    },
  ]).press
}

/** Returns a function that sends a demerge for approval. If none is needed, the lifts leave immediately. */
export function demergeSubmission(contract: Contract, levels: ApprovalLevel[], lifts: () => readonly Id[]) {
  const { id } = contract
  const open = approvalOpener('Contract', levels, { keepsStatus: true })
  return resumable([
    unlessWaiting(contract, unlessSent),
    {
      failure: 'The demerge was not sent for approval.',
      async run() {
        // A rejection empties this list, and without it the approvers would decide on a cancellation.
        const new_demerged_ids = lifts()
        if (String(contract.new_demerged_ids) !== String(new_demerged_ids))
          await writeContract(contract, { demerger_date: today(), demerger_flag: true, new_demerged_ids })
      },
    },
    { failure: 'The demerge was not sent for approval.', run: () => open(id) },
    ...onlyWhen(() => isApprovedAtOnce(levels), [leaving(id, lifts)]),
  ]).press
}
