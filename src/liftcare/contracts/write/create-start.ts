/*
 * Reads what a new contract starts from and turns it into a reactive schedule with its row sets.
 * readCreateStart refuses taken lifts while loading and returns the same check again in begin, the
 * steps that a save runs before it writes rows. newSchedule takes that result and looks up the
 * lift summaries through kindOf to fill in visit and split rows.
 */
import { reactive } from 'vue'
import { readApprovalLevels } from '@/approvals/levels'
import { runOnce } from '@/kit/requests/chain'
import { answerOr, refreshed } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'
import { readCustomer } from '../../quotations/write/quoted-customer'
import { readLiftSummaries, readQuotedLifts, type LiftSummary } from '../../quotations/write/quoted-lifts'
import type { LiftEntry } from '../../schedules/lift-entry'
import type { PaymentRules } from '../../schedules/payments'
import { noFirstHike } from '../../schedules/periods'
import { readAgreementLists } from '../../schedules/stored'
import { useSchedule } from '../../schedules/workbench/use-schedule'
import { NoContractError } from './contract-page'
import { contractSets, type Agreement } from './contract-sets'
import { unlessCovered } from './covered-lifts'
import { readOwnDraft } from './drafts'
import { newContract } from './new-contract'

const TAKEN = ['Quotation Created', 'Live']

/**
 * Throws if a lift already has a quotation or contract, because it would be billed twice. The user may have
 * gone back to the page, or left it open elsewhere.
 */
async function refuseTaken(customer_id: Id, lifts: readonly LiftSummary[]) {
  // One taken lift is enough to refuse them all. A lift without a status counts as free, because
  // the empty string is not in TAKEN.
  if (!lifts.some(({ status }) => TAKEN.includes(status ?? ''))) return
  // Takes all lifts, not just the taken ones: for lifts 4 and 7, the user's own draft for 7 and 9
  // is found as well.
  const ids = lifts.map(({ id }) => id)
  const draft = await answerOr(undefined, async () => (await readOwnDraft(customer_id, ids))?.id)
  throw new NoContractError('Some Lifts have already Quotation or Contract.', draft)
}

/** Loads everything that a new contract depends on. */
export async function readCreateStart(customer_id: number, lift_ids: readonly number[]) {
  // Not awaited here, so that the same promise can serve both the list below and readQuotedLifts.
  const summaries = readLiftSummaries(lift_ids)
  const [levels, customer, kinds, lifts, lists] = await Promise.all([
    readApprovalLevels('Contract'),
    readCustomer(customer_id),
    summaries,
    readQuotedLifts(lift_ids, summaries),
    readAgreementLists(),
  ])
  await refuseTaken(customer_id, kinds)
  const contract = newContract({ customer_id, lift_ids })
  const stillFree = runOnce({
    failure: 'Nothing was saved.',
    // Repeats the check within the save, since a lift that was free at loading may have been taken
    // while the page was open.
    run: async () => refuseTaken(customer_id, await refreshed(kinds, () => readLiftSummaries(lift_ids))),
  })
  const covered = unlessCovered({ customer_id, lift_ids }, () => [contract.id()])
  const kindOf = ({ lift_id }: LiftEntry) => kinds.find(({ id }) => sameId(id, lift_id))
  // The order matters: both checks come before the creation, so that a refusal leaves no contract
  // behind.
  const begin = [stillFree, covered, contract.create]
  return { levels, customer, kindOf, lifts, lists, contract, begin }
}
type Start = Awaited<ReturnType<typeof readCreateStart>>

/** Returns the schedule of a new contract, and the sets of rows in which it is saved. */
export function newSchedule({ kindOf, lifts, contract }: Start, rules: PaymentRules) {
  const schedule = useSchedule({ firstHike: noFirstHike, ...rules }, { lifts })
  // The row sets and the page share this object. Change its fields rather than replacing it, or
  // the two would drift apart.
  const agreement: Agreement = reactive({ cust_agreement_name: null, work_order_no: null })
  const sets = contractSets(schedule, {
    id: contract.id,
    agreement,
    rarest: 16,
    isLoaded: false,
    ofPeriod: () => ({}),
    ofVisit: (lift) => ({
      lift_no: lift.lift_code,
      policy_id: kindOf(lift)?.policy_id ?? null,
      highway_landing_type_id: kindOf(lift)?.highway_landing_type_id ?? null,
    }),
    ofSplit(lift) {
      // The defaults cover a lift without a summary and a summary without the field. With only
      // policy_id 3 known, the row gets policy_type_id 3 and null for the other two.
      const { policy_id = null, drive_type_id = null, tkt_catg_id = null } = kindOf(lift) ?? {}
      return { policy_type_id: policy_id, drive_type_id, tkt_catg_id }
    },
  })
  return { schedule, agreement, sets }
}
