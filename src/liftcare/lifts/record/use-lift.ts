import { reactive, ref, watch } from 'vue'
import { insertApprovalDataset } from '@/approvals/ask-approvers'
import { useApprovalLevels } from '@/approvals/use-approval-levels'
import { sendDocuments } from '@/frame/documents/stored-document'
import { resumable, runChain } from '@/kit/requests/chain'
import { ExplainedError } from '@/kit/requests/save-failure'
import { copyOf } from '@/kit/values/copy-of'
import { sameId } from '@/kit/values/ids'
import { readCustomerNumber, useApprovedCustomers } from '../../customers/approved-customers'
import type { LiftFiles } from './lift'
import type { FirstStep, LiftMode } from './modes'
import type { LiftStart } from './start'
import { useScope } from './use-scope'
import { liftWriter } from './write-lift'
import { workWriter } from './write-work'

/** Holds the entries in the form of a lift, and saves each part of it. */
export function useLift(mode: LiftMode, { stored, ...start }: LiftStart) {
  const form = ref(start.form)
  const files = ref<LiftFiles>({})
  const groups = ref(start.attributes)
  const work = useScope(form, start.scope)
  const customers = useApprovedCustomers()
  // Once the list of customers is loaded, fills in what the previous page has not passed on.
  if (!stored)
    watch(
      () => customers.rows.find(({ id }) => sameId(id, form.value.customer_id)),
      (customer) => {
        form.value.branch_id ??= customer?.branch_id ?? null
        form.value.no_of_lift ??= customer?.no_of_lifts ?? null
      },
    )
  const levels = stored ? undefined : useApprovalLevels('Lift')
  const writer = liftWriter(stored, () => levels?.firstStatus() ?? {})
  const { writeHistory, writeScope } = workWriter(stored)
  let lift_id = stored?.id ?? 0

  let customer_id = stored?.customer_id ?? null
  /** Stops the first save with another customer if a contract with the previous one still covers the lift. */
  async function checkCustomer() {
    const chosen = form.value.customer_id
    if (!stored || mode.isCopy || !chosen || sameId(chosen, customer_id)) return
    // Loaded only now, because few lifts change their customer.
    const { readCovered } = await import('../../contracts/write/covered-lifts')
    const covered = await readCovered({ customer_id: chosen, lift_ids: [stored.id] }, [])
    customer_id = chosen
    const names = covered.flatMap(({ text, isTransferred }) => (isTransferred ? text : [])).join('; ')
    if (names)
      throw new ExplainedError(
        `Still under a contract of its previous customer: ${names}. If the lift has been sold, take it out of that contract first, under "Contracts". Press again to continue.`,
      )
  }

  async function storeLift({ before, record, after }: FirstStep) {
    await checkCustomer()
    await before?.(customers)
    sendDocuments(form.value, files.value)
    lift_id = Number(await writer.write(form.value, { record, obstacle: mode.obstacle }))
    after?.()
  }

  async function storeScope(isWhole: boolean) {
    work.checkRead()
    // All spares are saved at once, so those that the server did not send would be lost.
    if (work.scope.isUnknown) return
    const cust_code = await readCustomerNumber(customers, mode.customerOf(form.value))
    await writeScope(work.scope, lift_id, cust_code, isWhole)
  }

  return reactive({
    form,
    files,
    groups,
    work,
    customers,
    levels,
    isOwn: writer.isOwn,

    /** Saves the lift, and returns the message to show. */
    async submitLift() {
      const isNew = !lift_id
      await storeLift(mode.first)
      if (!isNew) return mode.texts.lift.saved
      void insertApprovalDataset('Lift', lift_id, levels!.list)
      return `Lift Created successfully${levels!.pendingNote()}`
    },
    async submitScopeOfWork() {
      await storeScope(false)
      return work.scope.isUnknown ? '' : mode.texts.scope.saved
    },
    async submitJobHistory() {
      await writeHistory(groups.value, lift_id)
      return mode.texts.history.saved
    },

    /** Saves all parts, one after the other. A retry sends only what is missing or has changed. */
    whole: resumable([
      { failure: 'The lift was not saved.', sends: () => form.value, run: () => storeLift(mode.whole!) },
      {
        failure: 'The lift is saved, but its job history is not.',
        sends: () => groups.value,
        run: () => writeHistory(groups.value, lift_id),
      },
      {
        failure: 'The lift is saved, but its scope of work is not.',
        sends: () => work.scope,
        run: () => storeScope(true),
      },
    ]),

    /** Saves the job history alongside a decision, which does not wait for it. */
    sendAnswers() {
      const answers = copyOf(groups.value)
      const run = () => writeHistory(answers, lift_id)
      void runChain([{ failure: mode.texts.history.failed, run }], `job history of lift ${lift_id}`)
    },
  })
}
