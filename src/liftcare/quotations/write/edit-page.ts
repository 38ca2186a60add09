/*
 * Builds the page for a saved quotation, for its authors as well as its approvers. After loading,
 * it works out who may do what, fills in missing or renewed visits and sets up the schedule with
 * the saving steps. Changes made in a dialog are written as the next version and, for a submitted
 * quotation, sent for approval straight away; Update and the decisions first run the common list
 * `whole`. The flag `isSent` is shared by these paths, so that the approvers are not asked twice.
 */
import { reactive, ref } from 'vue'
import { approvalOpener } from '@/approvals/ask-approvers'
import { approvalOf } from '@/approvals/decide'
import { readApprovalLevels } from '@/approvals/levels'
import { ownEntity } from '@/approvals/own-entity'
import { updateRecordStatus } from '@/approvals/record-status'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { fingerprint } from '@/kit/forms/unsaved'
import { global_push_toast } from '@/kit/messages/toast'
import { onlyWhen, repeatable, type Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { reserveLifts } from '../../lifts/reserve-lifts'
import { allPlanned, costFault, endFault, paymentAgreed, periodFault } from '../../schedules/workbench/checks'
import {
  decisionNotice,
  decisionPresses,
  pendingNotice,
  type Action,
} from '../../schedules/records/decisions'
import { unlessOvertaken } from '../../schedules/records/overtaken'
import { eachPeriodKeepsFirstDay } from '../../schedules/payments'
import { againstPreviousContract } from '../../schedules/periods'
import type { Opening } from '../../schedules/workbench/opening'
import type { AmcProfile, Outcome } from '../../schedules/workbench/profile'
import { quotationFamily } from '../../schedules/records/record-family'
import { previousPrice } from '../../schedules/records/record-rows'
import { recordSets } from '../../schedules/records/record-sets'
import { readAgreementLists, withMissingVisits, withRenewedVisits } from '../../schedules/stored'
import { groupsWith, readTermGroups, termChanges, termsIn } from '../../schedules/terms'
import { scopeIn, STEPS } from '../../schedules/workbench/steps'
import { useSchedule } from '../../schedules/workbench/use-schedule'
import { written } from '../../schedules/workbench/written'
import { isClosed, readQuotation, readQuotationRecord } from '../stored-quotation'
import { isDraft, leftOf, mayEdit, mayFinish } from '../unfinished'

export type QuotationEditPage = Awaited<ReturnType<typeof loadEditPage>>

/** The possible statuses after a quotation was sent for approval. Its author may be the last approver. */
const SUBMITTED = ['Quotation Generated', 'Quotation Approved']

async function readStart(id: number) {
  const approval = approvalOf('Quotation', id)
  // The quotation is read with the help of the lists and has to wait for them. The pair forms one
  // entry, so the other requests still run alongside.
  const [levels, isTurn, offered, [lists, quotation]] = await Promise.all([
    readApprovalLevels('Quotation'),
    approval.isOpen(),
    readTermGroups('Quotation'),
    readAgreementLists().then(async (lists) => [lists, await readQuotation(id, lists)] as const),
  ])
  return { approval, levels, isTurn, offered, lists, quotation }
}

/** Loads the page on which authors change a saved quotation, and approvers decide on it. */
export async function loadEditPage(
  id: number,
  { decides: wants, onlyDecides, isSent: wasSent, isBack }: Opening,
) {
  const { approval, levels, isTurn, offered, lists, quotation } = await readStart(id)
  const { record } = quotation
  // Wanting to decide is not enough: the quotation must be open and it must be this user's turn. A
  // visitor who came only to decide but may not do so gets a read-only page.
  const decides = !isClosed(record) && isTurn && wants
  const isOpen = !isClosed(record) && (decides || !onlyDecides)
  // A function, so that `leftOf` is only consulted for users without the general right to edit.
  // They may still finish their own quotation if rows or corrections are outstanding.
  const isOwn = async () =>
    mayFinish(record) && ['rows', 'corrections'].includes((await leftOf(quotation)) ?? '')
  const mayChange = isOpen && (mayEdit() || (await isOwn()))
  const isSent = ref(wasSent)

  // Mergers and renewals are never drafts, but their page may have been closed before the visits were saved.
  const isUnfinished = isDraft(record) || (isOpen && !quotation.consolidated.length)
  // If nothing has to be added here or below, `lifts` remains the very array of the quotation. The
  // comparison for `lacksVisits` relies on that identity, so copying the array would mark the
  // visits as missing.
  const complete = isUnfinished ? await withMissingVisits(quotation.lifts) : quotation.lifts
  const lifts = isBack && mayChange ? await withRenewedVisits(complete) : complete
  const schedule = useSchedule(
    { firstHike: againstPreviousContract, keepsFirstDay: { ...eachPeriodKeepsFirstDay, Quarterly: 'lift' } },
    { ...quotation, lifts },
  )
  // A closed quotation keeps its instalments, if it has any.
  const hasOldPayments = (isOpen || !schedule.consolidated.length) && schedule.renewPayments()
  // Kept as the starting point: both the changes sent with the quotation and the question about
  // unsaved terms are measured against it.
  const first = termsIn(quotation.terms)
  const terms = reactive({ groups: groupsWith(offered, quotation.terms), chosen: first })

  // Worked out once from the version loaded, for example 1 + 1 = 2. All sets saved from this page
  // therefore carry the same number, however often the user presses.
  const nextVersion = Number(record.version) + 1
  const sets = recordSets(quotationFamily, schedule, {
    id: () => id,
    marks: (set) => ({ ...(set === 'periods' && { creation_flag: 'false' }), nextVersion }),
    ofPeriod: previousPrice,
    isLoaded: true,
    lacksVisits: lifts !== quotation.lifts,
    lacksPayments: hasOldPayments,
  })
  const overtaken = unlessOvertaken(record, () => readQuotationRecord(id), SUBMITTED)

  const openApproval = approvalOpener('Quotation', levels)
  const approvalRows: Step = {
    failure: 'The quotation is saved, but was not sent for approval.',
    // The flag is set only after the request has succeeded. If it fails, the next press asks the
    // approvers again.
    async run() {
      await openApproval(id)
      isSent.value = true
    },
  }
  // Taken from the record as loaded. A quotation that is still incomplete is saved by its dialogs
  // without asking anybody; this happens on Update.
  const isSubmitted = record.status !== 'Quotation Incomplete'
  /**
   * A change in a dialog is sent for approval immediately, unless the quotation has never been submitted. The
   * payments are saved first: the last approver may decide in the inbox, where nothing recalculates them.
   */
  const submittedByDialog = [
    ...onlyWhen(() => isSubmitted && !costFault(schedule), sets.payment.writeIfDue),
    ...onlyWhen(() => isSubmitted && !decides && !isSent.value, [approvalRows]),
  ]

  const head: Step = {
    failure: 'The quotation itself was not saved.',
    // The changed terms are spread last, so they win over a field of the same name above.
    sends: () => ({
      ...ownEntity(record),
      terms_and_condition_ids: terms.chosen.map((term) => term.id),
      status: levels.length ? 'Quotation Generated' : 'Quotation Approved',
      updated_by: session.number('USER_ID'),
      ...termChanges(terms.chosen, first),
    }),
    run: (quotation_details) => $api.put(path`quotation_details/${id}`, { quotation_details }),
  }
  // Only a draft still has to reserve its lifts; for other quotations the list is empty and adds
  // no step.
  const reserved = isDraft(record) ? [reserveLifts('quotation_details', () => id, record.lift_ids)] : []
  /** Everything is saved before a decision, and before the approvers are asked. */
  const whole = [
    overtaken,
    sets.periods.writeIfDue,
    sets.visits.writeIfDue,
    ...sets.payment.write,
    ...reserved,
    head,
  ]

  // Every chain that writes begins its writing with the check for a newer version, so a stale page
  // stops before it overwrites anything. Update first tests the plan and the payment, which needs
  // no stored data.
  const presses = {
    periods: repeatable([overtaken, sets.periods.writeIfDue, sets.visits.writeIfDue, ...submittedByDialog]),
    visits: repeatable([overtaken, sets.visits.writeIfDue, ...submittedByDialog]),
    update: repeatable([
      allPlanned(schedule),
      paymentAgreed(schedule),
      ...whole,
      {
        ...approvalRows,
        // If a dialog has already asked the approvers, only the status is refreshed. Otherwise the
        // original step runs; it takes no input, hence `undefined`.
        run: () => (isSent.value ? updateRecordStatus('Quotation', id) : approvalRows.run(undefined)),
      },
    ]),
  }

  const tellUnchanged = () => global_push_toast('warning', 'No changes were made')

  async function savePeriods(): Promise<Outcome> {
    // A chain that stopped halfway must be allowed to go on even if the periods themselves are
    // stored by now, since visits, payments or the approval may still be outstanding.
    if (!presses.periods.isStopped && !sets.periods.isDue()) {
      tellUnchanged()
      return 'stays'
    }
    // Has to be read before saving, because saving the visits means that they are no longer due.
    const areVisitsSame = !sets.visits.isDue()
    const outcome = await written(presses.periods, 'AMC saved successfully')
    if (outcome === 'done' && areVisitsSame) tellUnchanged()
    return outcome
  }
  // Unlike the periods, unchanged visits give "done" instead of "stays". A stopped chain is
  // resumed here too, even if no visit is due.
  async function saveVisits(): Promise<Outcome> {
    if (presses.visits.isStopped || sets.visits.isDue())
      return written(presses.visits, 'Visit Schedule saved successfully')
    tellUnchanged()
    return 'done'
  }

  // Approvers may have changed something before deciding, so the same saving steps run ahead of
  // each decision.
  const decision = decisionPresses(approval, whole, 'The quotation is saved, but your decision is not.')

  const profile: AmcProfile = {
    title: `Edit Quotation - ${record.quotation_no}`,
    steps: STEPS,
    opensFreely: decides,
    firstStep: isBack ? 'scope' : undefined,
    schedule,
    customer: record,
    lists,
    terms,
    scope: scopeIn('Quotation')(schedule.lifts, () => ({ id, decides, isSent: isSent.value })),
    readonly: !mayChange,
    isMerger: Boolean(record.merger_contract_ids?.length),
    previousPrice: true,
    periodFault: periodFault('Please select Amc date / Renewal Type for all lifts'),
    savePeriods,
    saveVisits,
    // Only the end dates are checked between steps. The payment is tested on Update, by
    // `paymentAgreed`.
    check: () => endFault(schedule.lifts),
    // The terms are compared by content, so choosing a term and removing it again does not count
    // as a change.
    isUnsaved: () => sets.isUnsaved() || fingerprint(terms.chosen) !== fingerprint(first),
  }

  return {
    profile,
    record,
    /** The saved total with tax. */
    total: quotation.payment.total_value_with_tax,
    decides,
    mayUpdate: mayChange && !decides,
    // Every update saves the payments again.
    update: () =>
      written(
        presses.update,
        `Payment Details saved successfully. ${pendingNotice('quotation', levels)}`.trim(),
      ),
    // The reason is optional here, since an approval needs none, whereas a rejection passes it on.
    decide: (action: Action, why?: string) =>
      written(decision(action, why), decisionNotice(record.quotation_no, action)),
  }
}
