/*
 * Builds the page state that turns an approved quotation into a contract. The quotation fills a
 * schedule, and the save steps read that schedule, the customer agreement and the contract id when
 * they run, because the id exists only after the first save. That save checks the quotation and
 * the previous contracts, creates the contract, ends the previous ones and closes the quotation,
 * in this order.
 */
import { reactive } from 'vue'
import { readApprovalLevels } from '@/approvals/levels'
import { ownEntity } from '@/approvals/own-entity'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { runOnce, type Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { refreshed } from '@/kit/requests/shared-record'
import { today } from '@/kit/values/dates'
import { sameId } from '@/kit/values/ids'
import { readQuotation, readQuotationRecord, type QuotationRecord } from '../../quotations/stored-quotation'
import { readLiftSummaries } from '../../quotations/write/quoted-lifts'
import { eachPeriodKeepsFirstDay } from '../../schedules/payments'
import { againstPreviousContract } from '../../schedules/periods'
import { previousPrice } from '../../schedules/records/record-rows'
import { readAgreementLists } from '../../schedules/stored'
import { droppedTerms, readTermGroups, wordedLike } from '../../schedules/terms'
import { withDaysAsPlanned } from '../../schedules/visits'
import { periodFault } from '../../schedules/workbench/checks'
import type { AmcProfile } from '../../schedules/workbench/profile'
import { scopeIn, STEPS } from '../../schedules/workbench/steps'
import { useSchedule } from '../../schedules/workbench/use-schedule'
import { pendingNotice } from '../../schedules/records/decisions'
import { contractSets, type Agreement } from './contract-sets'
import { NoContractError, type ContractPage } from './contract-page'
import { draftSaves } from './draft-saves'
import { paymentFault } from './faults'
import { newContract } from './new-contract'
import { dropOutstanding, openingOutstanding } from './outstanding'
import { previousContracts } from './previous-contracts'

/**
 * The first test just gives a clearer message: 'Contract Created' would fail the second one too.
 */
function refuse({ status }: Pick<QuotationRecord, 'status'>) {
  if (status === 'Contract Created') throw new NoContractError('This quotation already has a contract.')
  if (status !== 'Quotation Approved')
    throw new NoContractError('Only an approved quotation can become a contract.')
}

/**
 * The lists come first because reading the quotation needs them. An unsuitable quotation is
 * refused before the remaining reads start.
 */
async function readStart(quotation_id: number) {
  const lists = await readAgreementLists()
  const quotation = await readQuotation(quotation_id, lists)
  const { record } = quotation
  refuse(record)
  const { customer_id, lift_ids } = record
  const [levels, groups, kinds] = await Promise.all([
    readApprovalLevels('Contract'),
    readTermGroups('Contract'),
    readLiftSummaries(lift_ids),
  ])
  const contract = newContract({ customer_id, lift_ids, quotation_detail_id: quotation_id }, record)
  return { lists, quotation, levels, groups, kinds, contract }
}

/** Loads the page that creates a contract from an approved quotation. The user can still make changes. */
export async function loadFromQuotationPage(quotationId: number): Promise<ContractPage> {
  const { lists, quotation, levels, groups, kinds, contract } = await readStart(quotationId)
  const { record } = quotation
  const schedule = useSchedule(
    { firstHike: againstPreviousContract, keepsFirstDay: eachPeriodKeepsFirstDay },
    { ...quotation, lifts: quotation.lifts.map(withDaysAsPlanned) },
  )
  // The quotation may come without instalments, and the payment step must still have some to save.
  schedule.renewPayments()
  // Reactive, so that `paymentFault` sees at submission what the user has typed. Government
  // customers need both values.
  const agreement: Agreement = reactive({ cust_agreement_name: null, work_order_no: null })
  const sets = contractSets(schedule, {
    id: contract.id,
    agreement,
    rarest: 16,
    isLoaded: false,
    ofPeriod: previousPrice,
    // A lift without a summary gets a null policy.
    ofVisit: ({ lift_id, lift_code }) => ({
      lift_no: lift_code,
      policy_id: kinds.find(({ id }) => sameId(id, lift_id))?.policy_id ?? null,
    }),
  })

  /** Stops if the quotation is no longer approved or already has a contract. */
  const stillApproved: Step = {
    failure: 'Nothing was saved.',
    // Reads the status again, since the page may have been open for long. Once the contract has an
    // id the check is skipped: `quotationDone` may already have set 'Contract Created', and a
    // retry would then be refused.
    async run() {
      if (!contract.id()) refuse(await refreshed(record, () => readQuotationRecord(quotationId)))
    },
  }
  // Runs last in `begin`. If an earlier step fails, the quotation stays approved, so this page can
  // be opened again to continue.
  const quotationDone = runOnce({
    failure: 'The contract is saved, but its quotation is still open.',
    run: () =>
      $api.put(path`quotation_details/${quotationId}`, {
        quotation_details: {
          ...ownEntity(record),
          updated_by: session.number('USER_ID'),
          status: 'Contract Created',
        },
      }),
  })
  // A function, because the user can still move the payment start before the steps run.
  const start = () => schedule.span.payment_start_date ?? today()
  const previous = previousContracts(record, quotation.lifts, contract.id, start, levels.length > 0)
  // Terms of the quotation are matched by wording to those offered for contracts. Those without a
  // match are passed on as the note.
  const chosen = wordedLike(quotation.terms, groups)
  const saves = draftSaves({
    schedule,
    sets,
    levels,
    groups,
    chosen,
    note: droppedTerms(quotation.terms, chosen),
    id: contract.id,
    source: record,
    begin: [stillApproved, ...previous.check, contract.create, ...previous.end, quotationDone],
    fault: () => paymentFault(record, agreement, schedule),
    // The order matters: dropping after the insert could remove the rows just added.
    async owe() {
      await dropOutstanding(schedule.lifts)
      const lift_outstanding_bulk = openingOutstanding(schedule.lifts, contract.id())
      await $api.post('multipleInsert/liftOutstanding', { lift_outstanding_bulk })
    },
    submitted: pendingNotice('contract', levels),
  })

  // `forward` stands after `...saves` so that its own `periods` wins. Leaving that step saves only
  // when something is due, and otherwise reports 'done'.
  const profile: AmcProfile = {
    title: `Add Contract - ${record.quotation_no}`,
    steps: STEPS,
    customer: record,
    lists,
    ...saves,
    isMerger: Boolean(record.merger_contract_ids?.length),
    previousPrice: true,
    scope: scopeIn('Contract')(schedule.lifts, () => ({ id: contract.id(), decides: false, isSent: false })),
    periodFault: periodFault('Please select Amc date / Renewal Type  for all lifts'),
    forward: { ...saves.forward, periods: async () => (sets.periods.isDue() ? saves.savePeriods() : 'done') },
  }
  return { profile, agreement }
}
