import { approvalOpener } from '@/approvals/ask-approvers'
import type { DecidedRecord } from '@/approvals/kinds'
import type { ApprovalLevel } from '@/approvals/rows'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { fingerprint } from '@/kit/forms/unsaved'
import type { Step } from '@/kit/requests/chain'
import { secondLook } from '@/kit/requests/shared-record'
import { today } from '@/kit/values/dates'
import { alike, isBlank, sameId, type Id } from '@/kit/values/ids'
import { addMonths } from '../../schedules/days'
import { numberOf } from '../../schedules/figures'
import { unlessChanged } from '../../schedules/records/overtaken'
import { pressable } from '../../schedules/records/pressable'
import { obstacleOf } from '../purpose'
import type { ContractRecord, LoadedContract } from '../stored-contract'
import { onlyWhen, unlessWaiting, writeContract } from '../views/request'
import { isInForce } from '../write/into-force'
import { leaving } from './demerges'
import { readDemerges, readPendingDemerges, type Demerge } from './stored-demerges'

/** The lifts that can leave a contract, with what the back end would set off if they left today. */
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

/** Lifts leave on a day of their contract, a month from now at the latest. */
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
 * Why no lifts can ask to leave. A request that broke off has named them in the contract, but without any amounts: it can be
 * gone on with.
 */
export const demergeObstacle = (contract: DecidedRecord, isWaiting: boolean, pending: readonly Demerge[]) =>
  obstacleOf(pending.length ? contract : { ...contract, new_demerged_ids: [] }, isWaiting)

/** Notes which lifts want to leave; somebody looks at that before the approvers do. */
export function demergeRequest(contract: Contract, lifts: () => readonly Demerge[]) {
  const { id, version } = contract
  const look = () => secondLook<Demerge[]>([], () => readPendingDemerges(id))
  return pressable([
    unlessWaiting(contract, async (now, isWaiting) => demergeObstacle(now, isWaiting, await look())),
    {
      failure: 'The demerge was not requested.',
      sends: () => lifts().map(({ lift_id }) => lift_id),
      run: (new_demerged_ids) =>
        writeContract(id, { demerger_date: today(), demerger_flag: true, new_demerged_ids }),
    },
    {
      failure: 'The demerge is requested, but its amounts are not saved.',
      sends: () =>
        lifts().map((row) => ({ ...storedRow(id, version, row), adjustment: row.adjustment_value })),
      // A second set must not be added to the first.
      async isStored(rows: SentDemerge[]) {
        const pending = await readPendingDemerges(id)
        return rows.every((row) =>
          pending.some((one) => alike(one, row, 'lift_id', 'demerged_date', 'reason_for_demerge')),
        )
      },
      run: (rows) => $api.post('/multipleInsert/Demerger', { demerger_details_bulk: rows }),
    } as Step,
  ])
}

/** A demerge in the dialog of its review. */
export interface ReviewedDemerge extends Demerge {
  /** It is new, or is to be taken back. */
  add_flag: boolean
  delete_flag: boolean
}

const NONE = 'no_set_found'
const orNone = <Entry>(entries: Entry[]) => (entries.length ? entries : NONE)

/** What a review changes, and which lifts want to leave after it. */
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

/** Once the approvers are asked, what they decide on stays as it is. */
const unlessSent = ({ status }: DecidedRecord, isWaiting: boolean) => {
  if (status !== 'Contract Approved') return 'This contract is not in force.'
  return isWaiting ? 'A request for this contract is already waiting for approval.' : ''
}

/** What people enter in a review. */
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

/** Stores a review of the demerges that were `read`. */
export function demergeReview(
  contract: Contract,
  read: readonly Demerge[],
  rows: () => readonly ReviewedDemerge[],
) {
  const { id } = contract
  const review = () => reviewChanges(contract, rows())
  return pressable([
    unlessWaiting(contract, unlessSent),
    unlessChanged(async () => entriesOf(await readDemerges(id)) !== entriesOf(read)),
    {
      failure: 'The review was not saved.',
      sends: review,
      // New rows must not be added twice; all others can be.
      async isStored({ changes, new_demerged_ids: wanted }: Review) {
        if (changes.insert_params === NONE) return false
        const pending = (await readPendingDemerges(id)).map(({ lift_id }) => lift_id!)
        return pending.length === wanted.length && pending.every((lift) => wanted.includes(lift))
      },
      run: ({ changes }: Review) => $api.post('/multipleAction/Demerger', changes),
    },
    {
      failure: 'The review is saved, but the list of lifts to demerge is not.',
      sends: () => review().new_demerged_ids,
      run: (new_demerged_ids) => writeContract(id, { new_demerged_ids }),
    },
  ])
}

/** Asks the approvers; without any the lifts leave at once. */
export function demergeSubmission(contract: Contract, levels: ApprovalLevel[], lifts: () => readonly Id[]) {
  const { id } = contract
  const open = approvalOpener('Contract', levels, { keepsStatus: true })
  return pressable([
    unlessWaiting(contract, unlessSent),
    {
      failure: 'The demerge was not sent for approval.',
      async run() {
        // After a refusal the contract names no lifts any more, and its approvers would end it as a whole.
        const new_demerged_ids = lifts()
        if (String(contract.new_demerged_ids) !== String(new_demerged_ids))
          await writeContract(id, { demerger_date: today(), demerger_flag: true, new_demerged_ids })
      },
    },
    { failure: 'The demerge was not sent for approval.', run: () => open(id) },
    ...onlyWhen(() => isInForce(levels, id), [leaving(id, lifts)]),
  ])
}
