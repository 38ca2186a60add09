/*
 * Loads the data for a new contract, builds its schedule and row sets, and joins them with the
 * save functions into a page profile. contractCreation drives this: it awaits readNewContract and
 * the term groups together, passes the start to newSchedule, and gives the resulting sets to
 * contractMaking. The contract object from the start is shared throughout, and its id is read
 * through a function because the contract is created by a step in begin.
 */
import { reactive } from 'vue'
import { readApprovalLevels } from '@/frame/approvals/requests'
import { secondLook } from '@/kit/requests/shared-record'
import { sameId } from '@/kit/values/ids'
import { readLiftSummaries, readQuotedLifts, type LiftSummary } from '../../quotations/write/quoted-lifts'
import { readCustomer } from '../../quotations/write/quoted-customer'
import type { LiftEntry } from '../../schedules/lift-entry'
import { eachPeriodKeepsFirstDay, type PaymentRules } from '../../schedules/payments'
import { noFirstHike } from '../../schedules/periods'
import { readAgreementLists } from '../../schedules/stored'
import { readTermGroups } from '../../schedules/terms'
import { periodFault } from '../../schedules/workbench/checks'
import type { AmcProfile } from '../../schedules/workbench/profile'
import { scopeIn, STEPS } from '../../schedules/workbench/steps'
import { useSchedule } from '../../schedules/workbench/use-schedule'
import { NoContractError } from './contract-page'
import { contractSets, type Agreement } from './contract-sets'
import { depositEntry } from './deposit-entry'
import { paymentFault } from './faults'
import { contractMaking } from './making'
import { monthsPaid } from './months-paid'
import { newContract, once } from './new-contract'
import { writeOutstanding } from './outstanding'

const TAKEN = ['Quotation Created', 'Live']

/** Whoever goes back to the page, or has left it open elsewhere, would bill the same lifts twice. */
function refuseTaken(lifts: readonly LiftSummary[]) {
  // The statuses must match exactly, and a missing one counts as free. Of three lifts, a single
  // one that is 'Live' stops the whole contract.
  if (lifts.some(({ status }) => TAKEN.includes(status ?? '')))
    throw new NoContractError('Some Lifts have already Quotation or Contract.')
}

/** Everything that a new contract builds on: an approval level that was not read would not be asked. */
export async function readNewContract(customer_id: number, lift_ids: readonly number[]) {
  // The promise is shared: it is awaited in the list below and also handed to readQuotedLifts,
  // which needs the same summaries.
  const summaries = readLiftSummaries(lift_ids)
  // If one of these reads fails, the whole load fails, so the page never opens with part of its
  // data.
  const [levels, customer, kinds, lifts, lists] = await Promise.all([
    readApprovalLevels('Contract'),
    readCustomer(customer_id),
    summaries,
    readQuotedLifts(lift_ids, summaries),
    readAgreementLists(),
  ])
  // Stops the load before a contract object exists. The same check is returned as a step, because
  // this one only holds for the moment of loading.
  refuseTaken(kinds)
  const contract = newContract({ customer_id, lift_ids })
  const stillFree = once({
    failure: 'Nothing is saved.',
    run: async () => refuseTaken(await secondLook(kinds, () => readLiftSummaries(lift_ids))),
  })
  // Gives undefined if no summary has the id of the lift. The callers below then fall back to
  // null.
  const kindOf = ({ lift_id }: LiftEntry) => kinds.find(({ id }) => sameId(id, lift_id))
  // stillFree stands before the creation, so that a lift taken in the meantime is noticed before a
  // contract is created for it.
  return { levels, customer, kindOf, lifts, lists, contract, begin: [stillFree, contract.create] }
}
type Start = Awaited<ReturnType<typeof readNewContract>>

/** The schedule of a new contract and the sets of rows in which it is stored. */
export function newSchedule({ kindOf, lifts, contract }: Start, rules: PaymentRules) {
  const schedule = useSchedule({ firstHike: noFirstHike, ...rules }, { lifts })
  // Both fields start as null. The sets and the fault check hold this same object, so what the
  // user enters reaches both without being copied.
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
    // The policy of the lift goes out as policy_type_id here, but as policy_id in the visit rows
    // above.
    ofSplit(lift) {
      // Destructuring defaults replace undefined only, but a stored null stays null, so an unknown
      // value is null either way.
      const { policy_id = null, drive_type_id = null, tkt_catg_id = null } = kindOf(lift) ?? {}
      return { policy_type_id: policy_id, drive_type_id, tkt_catg_id }
    },
  })
  return { schedule, agreement, sets }
}

/** A new contract for lifts of one customer. It is stored as its author goes from step to step. */
export async function contractCreation(customerId: number, liftIds: readonly number[]) {
  const [start, groups] = await Promise.all([
    readNewContract(customerId, liftIds),
    readTermGroups('Contract'),
  ])
  const { customer, lists, levels, contract, begin } = start
  const { schedule, agreement, sets } = newSchedule(start, {
    keepsFirstDay: eachPeriodKeepsFirstDay,
    monthsOf: monthsPaid,
  })
  // savePayment is taken out of the rest because the profile expects it under forward, not beside
  // the other functions.
  const { savePayment, ...making } = contractMaking({
    schedule,
    sets,
    levels,
    groups,
    id: contract.id,
    begin,
    // Evaluated when called, so that it judges the current entries and not the empty ones from
    // loading.
    fault: () => paymentFault(customer, agreement, schedule),
    owe: () => writeOutstanding(contract.id(), schedule.lifts),
  })

  const deposit = depositEntry(contract.id)

  const profile: AmcProfile = {
    title: 'Add Contract',
    steps: STEPS,
    customer,
    lists,
    ...making,
    submit: deposit.before(making.submit),
    // Follows the spread of making in order to override its isUnsaved. A change in either the
    // contract or the deposit counts as unsaved.
    isUnsaved: () => making.isUnsaved() || deposit.isUnsaved(),
    scope: scopeIn('Contract')(schedule.lifts, () => ({ id: contract.id(), decides: false, isSent: false })),
    periodFault: periodFault('Please select Amc date/ Renewal Type for all lifts'),
    forward: { payment: savePayment },
  }
  return { profile, agreement, deposit, id: contract.id }
}
