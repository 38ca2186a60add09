/*
 * Builds the page on which a new quotation is entered and saved step by step. Everything it
 * depends on is loaded at once; then the schedule, the terms and the saving steps are set up
 * around one shared `id`, which is 0 until the quotation itself has been created. Each button runs
 * a repeatable chain of steps, so a press after a failure can carry on. The periods have to be
 * saved first, because this creates the record to which visits, payments and terms refer.
 */
import { reactive } from 'vue'
import { approvalOpener } from '@/approvals/ask-approvers'
import { readApprovalLevels } from '@/approvals/levels'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { repeatable, type Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { reserveLifts } from '../../lifts/reserve-lifts'
import { costFault, endFault, paymentAgreed, periodFault } from '../../schedules/workbench/checks'
import { eachPeriodKeepsFirstDay } from '../../schedules/payments'
import { noFirstHike } from '../../schedules/periods'
import type { AmcProfile } from '../../schedules/workbench/profile'
import { whileDraft } from '../../schedules/records/overtaken'
import { quotationFamily } from '../../schedules/records/record-family'
import { recordSets } from '../../schedules/records/record-sets'
import { readAgreementLists } from '../../schedules/stored'
import { readTermGroups, type Term } from '../../schedules/terms'
import { scopeIn, STEPS } from '../../schedules/workbench/steps'
import { useSchedule } from '../../schedules/workbench/use-schedule'
import { written } from '../../schedules/workbench/written'
import { pendingNotice } from '../../schedules/records/decisions'
import { readQuotationRecord } from '../stored-quotation'
import { areQuoted, ofAuthor, ownDraft, quotationCreator, readQuotations, yearNow } from './new-quotation'
import { readCustomer } from './quoted-customer'
import { readQuotedLifts } from './quoted-lifts'

/** These steps can be opened before the payment is chosen. */
const BEFORE_PAYMENT = new Set(['periods', 'payment'])

/** Loads everything that a new quotation depends on. */
async function readStart(customer_id: number, lift_ids: readonly number[]) {
  // The requests run side by side, and one rejection rejects the whole load. The results are
  // unpacked by position, so a new entry has to take the same place in both lists.
  const [levels, known, customer, lifts, lists, groups] = await Promise.all([
    readApprovalLevels('Quotation'),
    readQuotations(),
    readCustomer(customer_id),
    readQuotedLifts(lift_ids),
    readAgreementLists(),
    readTermGroups('Quotation'),
  ])
  return { levels, known, customer, lifts, lists, groups }
}

/** Loads the page for a new quotation for lifts of one customer. It is saved step by step. */
export async function loadCreatePage(
  customer_id: number,
  lift_ids: readonly number[],
  goOnWith: (id: number) => void,
): Promise<AmcProfile> {
  const { levels, known, customer, lifts, lists, groups } = await readStart(customer_id, lift_ids)
  // The warning offers to continue only if the user has a draft of their own for these lifts.
  // Otherwise it appears without a button, and the page can still be used.
  const begun = ownDraft(known, lift_ids)
  if (areQuoted(known, lift_ids))
    global_push_toast(
      'warning',
      'Some Lifts have already Quotation or Contract',
      begun && { name: 'Open your draft', run: () => goOnWith(begun.id) },
    )
  const schedule = useSchedule({ firstHike: noFirstHike, keepsFirstDay: eachPeriodKeepsFirstDay }, { lifts })
  const terms = reactive({ groups, chosen: [] as Term[] })

  const create = quotationCreator(known)
  // Later steps receive the id through functions such as `() => id`. Passing the value itself
  // would fix it at 0.
  let id = 0
  const head: Step = {
    failure: 'The quotation was not saved.',
    async run() {
      // The chain for the periods runs on each later save too. Without this line every one of them
      // would create another quotation.
      if (id) return
      // The last part counts on from the quotations known when the page was loaded: with 41 of
      // them it is 42.
      const quotation_no = `KRV/${customer.cust_code}/${yearNow()}/${known.length + 1}`
      const status = 'Quotation Incomplete'
      id = (await create({ customer_id, lift_ids, quotation_no, status, ...ofAuthor() })).id
    },
  }
  const sets = recordSets(quotationFamily, schedule, {
    id: () => id,
    marks: (set) => (set === 'instalments' ? {} : { creation_flag: 'true' }),
    ofPeriod: () => ({ created_by: session.number('USER_ID') }),
    isLoaded: false,
  })

  // Remembers that terms were sent once. If the user then removes them all, the empty list has to
  // be sent as well, or the earlier terms would stay stored. With no terms from the start, nothing
  // is sent.
  let hasTerms = false
  const chosenTerms: Step = {
    failure: 'The terms were not saved.',
    sends: () => terms.chosen,
    async run(chosen: Term[]) {
      if (!chosen.length && !hasTerms) return
      // Set before the request, because a request whose answer is lost may still have stored the
      // terms.
      hasTerms = true
      await $api.post('quotaion_terms_insert', { terms: chosen, qid: id })
    },
  } as Step
  const { entity_id, updated_by } = ofAuthor()
  // Without approval levels there is nobody to ask, so the quotation is approved as soon as it is
  // submitted.
  const status = levels.length ? 'Quotation Generated' : 'Quotation Approved'
  const openApproval = approvalOpener('Quotation', levels)

  const draft = whileDraft(() => id, readQuotationRecord)
  // The order matters: the draft is checked before anything is written, and the quotation exists
  // before its periods and visits. On submission the status changes only after all contents are
  // saved, and the approvers are asked last.
  const presses = {
    periods: repeatable([draft, head, sets.periods.write, sets.visits.write]),
    visits: repeatable([draft, sets.visits.write]),
    payment: repeatable([draft, ...sets.payment.write]),
    submit: repeatable([
      paymentAgreed(schedule),
      draft,
      // These save what an earlier attempt could not, and what has changed since.
      sets.periods.writeIfDue,
      sets.visits.writeIfDue,
      ...sets.payment.writeIfDue,
      chosenTerms,
      reserveLifts('quotation_details', () => id, lift_ids),
      {
        failure: 'The quotation was not submitted.',
        run() {
          // Noted before the request goes out, so it also holds if the quotation is stored but the
          // answer never arrives.
          draft.submitted()
          return $api.put(path`quotation_details/${id}`, {
            quotation_details: { entity_id, terms_and_condition_ids: [], status, updated_by },
          })
        },
      },
      { failure: 'The quotation is submitted, but was not sent for approval.', run: () => openApproval(id) },
    ]),
  }

  return {
    title: 'Add Quotation',
    steps: STEPS,
    schedule,
    customer,
    lists,
    terms,
    scope: scopeIn('Quotation')(lifts, () => ({ id, decides: false, isSent: false })),
    periodFault: periodFault('Please select Amc date / Renewal Type for all lifts'),
    savePeriods: () => written(presses.periods, 'AMC saved successfully'),
    saveVisits: () => written(presses.visits, 'Visit Schedule saved successfully'),
    // An empty text means no fault. A fault in the end dates comes first; the costs are demanded
    // only from the steps after the payment, since they cannot be complete earlier.
    check: (step) => endFault(schedule.lifts) || (BEFORE_PAYMENT.has(step) ? '' : costFault(schedule)),
    forward: { payment: () => written(presses.payment, 'Payment Details saved successfully') },
    submit: () => written(presses.submit, pendingNotice('quotation', levels)),
    // Chosen terms are sent no earlier than on submission, so until then they would be lost with
    // the page.
    isUnsaved: () => sets.isUnsaved() || terms.chosen.length > 0,
  }
}
