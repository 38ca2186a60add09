import { reactive, ref } from 'vue'
import { approvalOpener } from '@/approvals/ask-approvers'
import { ownEntity } from '@/approvals/own-entity'
import { updateRecordStatus } from '@/approvals/record-status'
import { isApprovedAtOnce } from '@/approvals/rows'
import { readWritten, writeRefusal } from '@/approvals/write-refusal'
import { $api } from '@/frame/requests/http'
import { screen_auth } from '@/frame/session/rights'
import { session } from '@/frame/session/session'
import { fingerprint } from '@/kit/forms/unsaved'
import { global_push_toast } from '@/kit/messages/toast'
import { onlyWhen, repeatable, type Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { sameId } from '@/kit/values/ids'
import type { LiftEntry } from '../../schedules/lift-entry'
import { eachPeriodKeepsFirstDay } from '../../schedules/payments'
import { againstPreviousContract } from '../../schedules/periods'
import {
  decisionNotice,
  decisionPresses,
  pendingNotice,
  type Action,
} from '../../schedules/records/decisions'
import { unlessChanged } from '../../schedules/records/overtaken'
import { previousPrice } from '../../schedules/records/record-rows'
import { withRenewedVisits } from '../../schedules/stored'
import { groupsWith, termChanges, termsIn } from '../../schedules/terms'
import { withDaysAsPlanned } from '../../schedules/visits'
import { allPlanned, endFault } from '../../schedules/workbench/checks'
import type { Opening } from '../../schedules/workbench/opening'
import type { AmcProfile, Outcome } from '../../schedules/workbench/profile'
import { scopeIn, STEPS } from '../../schedules/workbench/steps'
import { useSchedule } from '../../schedules/workbench/use-schedule'
import { written } from '../../schedules/workbench/written'
import { mayWrite } from '../purpose'
import { readContractRecord, readStoredContract, type ContractRecord } from '../stored-contract'
import { claimLifts } from './claim-lifts'
import { unlessCovered } from './covered-lifts'
import { lockOf, readEditStart } from './edit-start'
import type { ContractPage } from './contract-page'
import { contractSets, type Agreement } from './contract-sets'
import { depositEntry } from './deposit-entry'
import { paymentFault } from './faults'
import { submission } from './into-force'
import { monthsPaid } from './months-paid'
import { dropOutstanding, orWarn, writeOutstanding } from './outstanding'

type Stored = Awaited<ReturnType<typeof readStoredContract>>

/**
 * Returns everything that someone else may have changed and that a save would overwrite, as a single string
 * for comparison. The order of the rows does not matter.
 */
function writtenIn({ data, terms, visit_schedule, payment_schedule, ...rows }: Stored) {
  const visits = visit_schedule.flatMap((lift) => lift.visit_schedule.map((visit) => [lift.id, visit]))
  const lists = [termsIn(terms ?? []), rows.amc_period, visits, rows.payment_details]
  return fingerprint([data.status, payment_schedule, ...lists.map((list) => list.map(fingerprint).sort())])
}

export interface ContractEditPage extends ContractPage {
  record: ContractRecord
  decides: boolean
  mayUpdate: boolean
  /** Why the contract cannot be changed, or an empty string. */
  lock: string
  update(): Promise<Outcome>
  /** Discards a draft, so that its quotation can be cancelled. Left out if that is not possible. */
  discard?(): Promise<Outcome>
  decide(action: Action, why?: string): Promise<Outcome>
}

/** Loads the page on which authors change a saved contract, and approvers decide on it. */
export async function loadEditPage(
  id: number,
  { decides: wants, onlyDecides, isSent: wasSent, isBack }: Opening,
): Promise<ContractEditPage> {
  const { approval, levels, isTurn, offered, quotation, quoted, dropped, lists, contract } =
    await readEditStart(id)
  const { record, answer } = contract
  const lock = lockOf(record)
  const decides = !lock && isTurn && wants
  const mayChange = !lock && (decides || !onlyDecides) && mayWrite(record)
  const isSent = ref(wasSent)

  const renewed = isBack && mayChange ? await withRenewedVisits(contract.lifts) : contract.lifts
  const hasNewVisits = renewed !== contract.lifts
  const schedule = useSchedule(
    { firstHike: againstPreviousContract, keepsFirstDay: eachPeriodKeepsFirstDay, monthsOf: monthsPaid },
    // The dates of all visits are saved together.
    { ...contract, lifts: hasNewVisits ? renewed.map(withDaysAsPlanned) : contract.lifts },
  )
  const isDraft = record.status === 'Contract Incomplete'
  const hasOldPayments = (mayChange || decides) && schedule.renewPayments()
  const lacksPayments = !answer.payment_details.length && schedule.consolidated.length > 0
  const saved = termsIn(contract.terms)
  const first = saved.length ? saved : quoted
  const terms = reactive({
    groups: groupsWith(offered, contract.terms),
    chosen: first,
    note: saved.length ? '' : dropped,
    withoutAny: saved.length ? 'If you choose no terms, the contract keeps the ones that it has.' : '',
  })
  const agreement: Agreement = reactive({
    cust_agreement_name: answer.payment_schedule?.cust_agreement_no ?? null,
    work_order_no: answer.payment_schedule?.work_order_no ?? null,
  })
  const policyOf = (lift: number) =>
    answer.lift_dataset.find((one) => sameId(one.id, lift))?.policy_type_id ?? null
  const sets = contractSets(schedule, {
    id: () => id,
    agreement,
    rarest: 15,
    isLoaded: contract.isLoaded,
    lacksVisits: contract.lacksVisits || hasNewVisits,
    lacksPlan: contract.lacksPlan || hasNewVisits,
    lacksPayments: hasOldPayments,
    ofPeriod: previousPrice,
    ofVisit: ({ lift_id, lift_code }) => ({
      lift_code,
      policy_id: policyOf(lift_id),
      updated_by: session.number('USER_ID'),
    }),
  })
  const deposit = depositEntry(() => id, answer.deposits.at(-1))

  let known = writtenIn(answer)
  const read = async () => writtenIn(await readStoredContract(id))
  const overtaken = unlessChanged(async () => (await read()) !== known)
  /**
   * Runs after a save that leaves the page open. The page's own changes must not look like someone else's.
   */
  const noted: Step = {
    failure: '',
    async run() {
      const now = await read().catch(() => undefined)
      if (now === undefined) return
      known = now
      overtaken.lookAgain()
    },
  }
  async function owe() {
    await dropOutstanding(schedule.lifts)
    await writeOutstanding(id, schedule.lifts)
  }

  const open = approvalOpener('Contract', levels)
  async function ask() {
    if (isSent.value) return updateRecordStatus('Contract', id)
    await open(id)
    isSent.value = true
  }
  const submitted = submission({ levels, owe, ask, id: () => id, lifts: () => schedule.lifts })
  const fault = () => paymentFault(record, agreement, schedule)
  const complete: Step = {
    failure: 'Nothing was saved.',
    sends: fault,
    run(missing) {
      if (missing) throw new FinalError(`${missing}.`)
    },
  }
  /**
   * A change in a dialog is sent for approval immediately, unless the contract has never been submitted. The
   * payments are saved first: the last approver may decide in the inbox, where nothing recalculates them. If
   * payments are missing or incomplete, both wait for "Update". So does the approval if the author may not
   * edit submitted contracts, or if it would put the contract into force: no other correction could be saved
   * afterwards.
   */
  let paysNow = false
  let asksNow = false
  const submittedByDialog: Step[] = [
    {
      failure: '',
      run() {
        paysNow = !isDraft && !lacksPayments && !fault()
        asksNow =
          paysNow &&
          !decides &&
          !isSent.value &&
          screen_auth('SCN_FMS_CONTRACT', 'edit_screen') &&
          !isApprovedAtOnce(levels)
      },
    },
    ...onlyWhen(() => paysNow, sets.payment.writeIfDue),
    ...onlyWhen(() => asksNow, submitted),
  ]

  const ofNew = levels.length ? 'Contract Generated' : 'Contract Approved'
  const head: Step = {
    failure: 'The contract itself was not saved.',
    sends: () => ({
      ...ownEntity(record),
      updated_by: session.number('USER_ID'),
      status: levels.length && !isDraft ? record.status : ofNew,
      ...(terms.chosen.length && { terms_and_condition_ids: terms.chosen.map((term) => term.id) }),
      ...termChanges(terms.chosen, saved),
    }),
    run: (contract_details) => $api.put(path`contract_details/${id}`, { contract_details }),
  }
  const covered = onlyWhen(() => !decides, [unlessCovered(record, () => [id])])
  const rows = [...covered, sets.periods.writeIfDue, ...sets.visits.writeIfDue]
  /** A dialog that has sent the contract for approval has saved the payments, too. */
  const payments = [...onlyWhen(() => !isSent.value, sets.payment.write), ...sets.payment.writeIfDue]
  const claimed =
    isDraft && !record.quotation_detail_id ? claimLifts(() => id, record.lift_ids, sets.periods.write) : []
  /** Everything is saved before a decision, and before the approvers are asked. */
  const whole = [overtaken, ...rows, ...payments, ...claimed, head]

  let discarded: Awaited<ReturnType<typeof readWritten>>
  const presses = {
    periods: repeatable([overtaken, ...rows, ...submittedByDialog, noted]),
    visits: repeatable([overtaken, ...sets.visits.writeIfDue, ...submittedByDialog, noted]),
    update: repeatable([allPlanned(schedule), complete, ...whole, ...submitted]),
    discard: repeatable([
      overtaken,
      {
        failure: 'The contract was not discarded.',
        async run() {
          // A retry needs the first result, because the contract may have changed with it.
          discarded ??= await readWritten('Contract', id, { readRecord: () => readContractRecord(id) })
          const refusal = { type: 'Contract', recordId: id, action: 'reject', reason: 'Discarded' } as const
          await writeRefusal(refusal, discarded!)
        },
      },
    ]),
  }
  /** Not for mergers and renewals: the contracts that they replace have already ended. */
  const mayDiscard =
    mayChange &&
    quotation &&
    !quotation.merger_contract_ids?.length &&
    !quotation.renewal_contract_ids?.length &&
    screen_auth('SCN_FMS_QUOTATION', 'edit_screen')
  const tellUnchanged = () => global_push_toast('warning', 'No changes were made')

  let approves = false
  const decision = decisionPresses(
    approval,
    [
      { ...complete, run: (missing) => approves && complete.run(missing) },
      ...whole,
      {
        failure: 'The contract is saved, but the outstanding amounts of its lifts are not.',
        async run() {
          if (approves) return (await approval.completesLevel()) && orWarn(owe)
          // If a contract does not come into force, remove the amounts that an earlier approval has saved.
          return (
            (await approval.followsOthers(record.created_by ?? 0)) &&
            orWarn(() => dropOutstanding(schedule.lifts))
          )
        },
      },
    ],
    'The contract is saved, but your decision is not.',
  )

  const profile: AmcProfile = {
    title: `Edit Contract - ${record.contract_no}`,
    steps: STEPS.toSpliced(-1, 0, { value: 'deposit', title: 'Deposit' }),
    opensFreely: decides,
    firstStep: isBack ? 'scope' : undefined,
    schedule,
    customer: record,
    lists,
    terms,
    scope: scopeIn('Contract')(schedule.lifts, () => ({ id, decides, isSent: isSent.value })),
    readonly: !mayChange,
    previousPrice: true,
    periodFault,
    async savePeriods() {
      if (presses.periods.isStopped || sets.periods.isDue())
        return written(presses.periods, 'AMC saved successfully')
      tellUnchanged()
      return 'stays'
    },
    async saveVisits() {
      if (presses.visits.isStopped || sets.visits.isDue())
        return written(presses.visits, 'Visit Schedule saved successfully')
      tellUnchanged()
      return 'done'
    },
    check: () => endFault(schedule.lifts),
    isUnsaved: () =>
      sets.isUnsaved() || deposit.isUnsaved() || fingerprint(terms.chosen) !== fingerprint(first),
  }

  return {
    profile,
    record,
    agreement,
    deposit,
    decides,
    lock,
    mayUpdate: mayChange && !decides,
    update: deposit.before(() => written(presses.update, pendingNotice('contract', levels))),
    discard: mayDiscard ? () => written(presses.discard, 'The contract is discarded') : undefined,
    decide(action, why) {
      approves = action === 'approve'
      const press = () => written(decision(action, why), decisionNotice(record.contract_no, action))
      return action === 'reject' ? press() : deposit.before(press)()
    },
  }
}

function periodFault(lifts: readonly LiftEntry[]): string {
  const fault = endFault(lifts)
  if (lifts.some(({ total_end_date: day }) => !day))
    return 'Please select Amc date / Renewal Type  for all lifts'
  const isTyped = lifts.every(({ amc_dataset }) => amc_dataset.every(({ renewal_type_id: type }) => type))
  if (!lifts.length || (!fault && isTyped)) return fault
  return 'Amc end dates are different or Please select renewal type for all lifts'
}
