/*
 * Prepares all state and requests behind the form for merging or renewing contracts. It loads the
 * approval levels, known quotations, lists, lifts and customer, then joins a schedule, a start day
 * and the chosen terms into one profile for the form. Until the user submits, the steps only
 * change this shared state. Submitting runs one repeatable chain: the quotation is created first,
 * its id is kept in a variable, and the periods, visits, payment and approval request follow with
 * that id.
 */
import { reactive } from 'vue'
import { approvalOpener } from '@/approvals/ask-approvers'
import { readApprovalLevels } from '@/approvals/levels'
import { global_push_toast } from '@/kit/messages/toast'
import { repeatable, type Step } from '@/kit/requests/chain'
import { quotationFamily } from '../../schedules/records/record-family'
import { previousPrice } from '../../schedules/records/record-rows'
import { recordSets } from '../../schedules/records/record-sets'
import { readAgreementLists } from '../../schedules/stored'
import { endFault, paymentFault, periodFault } from '../../schedules/workbench/checks'
import type { AmcProfile } from '../../schedules/workbench/profile'
import { useSchedule } from '../../schedules/workbench/use-schedule'
import { written } from '../../schedules/workbench/written'
import { pendingNotice } from '../../schedules/records/decisions'
import { areQuoted, ofAuthor, quotationCreator, readQuotations, yearNow } from '../write/new-quotation'
import { readCustomer } from '../write/quoted-customer'
import { readContractLifts, readLeftBehind } from './contract-lifts'
import { useStart, type Begun } from './use-start'
import type { Variant } from './variants'

/**
 * The order counts, because `check` goes through these steps from the first to the one asked for.
 * The values are also the keys of `faults`.
 */
const STEPS = [
  { value: 'start', title: 'Lift Details' },
  { value: 'periods', title: 'AMC Details' },
  { value: 'payment', title: 'Payment Details' },
  { value: 'visits', title: 'Visit Schedule' },
  { value: 'terms', title: 'Terms and Conditions' },
  { value: 'overview', title: 'Overview' },
]

/**
 * Loads everything that the quotation depends on. `asked` is its customer, by default that of the first lift.
 */
async function readOpening(lift_ids: readonly number[], asked?: number, day: string | null = null) {
  const [levels, known, lists, opened] = await Promise.all([
    readApprovalLevels('Quotation'),
    readQuotations(),
    readAgreementLists(),
    readContractLifts(lift_ids, day),
  ])
  // The customer can default to that of the first lift only once the lifts are read, so its data
  // needs a second round of requests.
  const customer_id = asked ?? opened.lifts[0]?.customer_id
  if (!customer_id) throw new Error('The user sees none of these lifts')
  const [customer, left] = await Promise.all([readCustomer(customer_id), readLeftBehind(opened.lifts)])
  return { levels, known, lists, opened, customer_id, customer, left }
}

export type ContractsQuotation = Awaited<ReturnType<typeof contractsQuotation>>

/**
 * Prepares a quotation that merges or renews contracts. Nothing is saved before its last step. `begun` is
 * what the user had entered before more lifts were added.
 */
export async function contractsQuotation(
  variant: Variant,
  lift_ids: readonly number[],
  customerId?: number,
  begun?: Begun,
) {
  const opening = await readOpening(lift_ids, customerId, begun?.day)
  const { levels, known, lists, opened, customer_id, customer, left } = opening
  if (areQuoted(known, lift_ids))
    global_push_toast('warning', 'Some of these lifts already have a quotation.')
  // Starts without lifts; `useStart` fills them in at once, with the amounts from `begun` if there
  // are any.
  const schedule = useSchedule(variant.rules, { lifts: [] })
  const start = useStart(variant, lift_ids, opened, schedule, begun)
  const terms = reactive({ ids: [] as number[], areRead: false })

  const create = quotationCreator(known)
  let id = 0
  const head: Step = {
    failure: 'The quotation was not saved.',
    // Reads the schedule and terms when called, so corrections made before another attempt are
    // included. With 41 known quotations and the code C-1101, the number starts with
    // "KRV-C-1101-42-". Lifts without a contract add no contract id, and lifts that share one add
    // it once.
    sends: () => ({
      customer_id,
      lift_ids: schedule.lifts.map((lift) => lift.lift_id),
      quotation_no: `KRV-${customer.cust_code}-${known.length + 1}-${yearNow().slice(-2)}`,
      status: levels.length ? 'Quotation Generated' : 'Quotation Approved',
      terms_and_condition_ids: terms.ids,
      ...variant.follows(
        [...new Set(schedule.lifts.flatMap(({ contract_id }) => contract_id ?? []))],
        schedule.lifts,
      ),
      ...ofAuthor(),
    }),
    run: async (sent: Parameters<typeof create>[0]) => (id = (await create(sent)).id),
  } as Step
  const sets = recordSets(quotationFamily, schedule, {
    // Must be a function: the id is still 0 here and is set only when `head` has run.
    id: () => id,
    marks: (set) => (set === 'instalments' ? {} : { creation_flag: 'true' }),
    ofPeriod: previousPrice,
    isLoaded: false,
  })
  const openApproval = approvalOpener('Quotation', levels)
  const submission = repeatable([
    head,
    sets.periods.write,
    sets.visits.write,
    ...sets.payment.write,
    { failure: 'The quotation is saved, but was not sent for approval.', run: () => openApproval(id) },
  ])

  /** The checks by step. Each returns why its step and all later ones cannot be opened, or "". */
  const faults: Record<string, () => string> = {
    // Lifts missing from the selection are reported before a missing start date or amount.
    periods: () => left.missing || start.fault(),
    payment: () => endFault(schedule.lifts),
    visits: () => paymentFault(schedule.payment),
    overview: () => (terms.areRead ? '' : 'The terms have not been loaded yet.'),
  }
  // Gives -1 for an unknown step, for which `check` then looks at no steps and returns "".
  const placeOf = (step: string) => STEPS.findIndex(({ value }) => value === step)

  const profile: AmcProfile = {
    title: variant.title,
    steps: STEPS,
    schedule,
    customer,
    lists,
    isMerger: variant.adjusts,
    previousPrice: true,
    startsOn: () => start.day,
    periodFault: periodFault('Please select Amc date / Renewal Type  for all lifts'),
    // Reports success without a request, since the chain writes the periods and visits on
    // submission.
    savePeriods: async () => 'done',
    saveVisits: async () => 'done',
    // For "visits" this runs the checks of periods, payment and visits and returns the first
    // message, so a missing start date blocks the visits too.
    check: (step) =>
      STEPS.slice(0, placeOf(step) + 1)
        .map(({ value }) => faults[value]?.())
        .find(Boolean) ?? '',
    warning: left.warning,
    submit: () => written(submission, pendingNotice('quotation', levels)),
    isUnsaved: start.hasEntries,
  }
  return { profile, start, terms, customer_id, missingIds: left.missingIds }
}
