import { approvalOpener } from '@/approvals/ask-approvers'
import type { ApprovalLevel } from '@/approvals/rows'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { reportingChain, type Step } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { FinalError } from '@/kit/requests/save-failure'
import { changeShared } from '@/kit/requests/shared-record'
import { isSameDay } from '@/kit/values/dates'
import { sameId } from '@/kit/values/ids'
import { hundredths } from '@/kit/values/money'
import type { BilledDays, BillLine } from '../bill'
import { readDues, whileUndecided, type ListedBill } from '../bill-lists'
import { readCovering, readValid } from '../covering-bills'

/** A new bill as it is sent. */
export interface NewBill {
  contract_id: number
  period_from: string | null
  period_to: string | null
  total: number
}

/** Loads the bills with the same contract, period and total, except rejected ones. */
const billsLike = async ({ contract_id, period_from, period_to, total }: NewBill) =>
  (await readValid(contract_id)).filter(
    (bill) =>
      isSameDay(bill.period_from, period_from) &&
      isSameDay(bill.period_to, period_to) &&
      hundredths(bill.total) === hundredths(total),
  )

/** Throws if a bill already covers one of these dates, or if one can no longer be billed. */
async function checkOpen({ contract_idP, schedule_bill_dateP, consolidate_idP }: BilledDays, bill: NewBill) {
  const others = await readCovering(contract_idP, bill)
  const other = others.find(({ covers }) => schedule_bill_dateP.some(covers))
  if (other)
    throw new FinalError(
      `${other.billing_no} already covers this. If it is not finished, complete it under "Raised Bill".`,
    )
  const open = await readDues({ contract_no: [contract_idP] })
  if (!consolidate_idP.every((id) => open.some(({ ccp_id }) => sameId(ccp_id, id))))
    throw new FinalError(
      'The payments of this contract have changed in the meantime. Choose its dates again.',
    )
}

/**
 * Returns the steps that follow once a bill is saved: they close its dates for billing and ask the approvers.
 */
function following(
  id: () => number,
  levels: ApprovalLevel[],
  dues: () => Promise<number[]> | number[],
  { mayBeSaved = false } = {},
): Step[] {
  const open = approvalOpener('Billing', levels, { once: true, mayBeSaved })
  return [
    {
      failure: 'The bill is raised, but its dates can still be billed again.',
      async run() {
        const updated_by = session.number('USER_ID')
        const con_consolidate_pmt = (await dues()).map((due) => ({ id: due, bill_flag: true, updated_by }))
        if (con_consolidate_pmt.length)
          await $tenant.put('/contract_consolidate_payment_bill_flag', { con_consolidate_pmt })
      },
    },
    { failure: 'The bill is raised, but was not sent for approval.', run: () => open(id()) },
  ]
}

/** Returns functions that raise a bill for some dates of a contract, and check whether it was sent. */
export function billRaiser(days: BilledDays, bill: () => NewBill, levels: ApprovalLevel[]) {
  const create = createOnce({
    find: billsLike,
    // There was no bill for these dates before.
    known: () => [],
    create: async (billing_details: NewBill) =>
      (await $tenant.post('/billing_details', { billing_details })).data.data as { id: number },
  })
  let id = 0
  const steps: Step[] = [
    {
      failure: 'The bill was not raised.',
      async run() {
        const raised = await changeShared({
          held: days,
          look: async () => {
            if (!(await create.stored())) await checkOpen(days, bill())
          },
          write: () => create(bill()),
        })
        id = raised.id
      },
    },
    ...following(
      () => id,
      levels,
      () => days.consolidate_idP,
    ),
  ]
  return {
    raise: reportingChain(steps, `bill of payments ${days.consolidate_idP}`),
    /** Whether the bill is, or may be, saved. A retry must then send the same entries. */
    isSent: () => create.tried() !== undefined,
  }
}

/** Returns a function that completes a bill that was interrupted while it was being raised. */
export const billCompleter = (bill: ListedBill, lines: readonly BillLine[], levels: ApprovalLevel[]) =>
  reportingChain(
    following(
      () => bill.id,
      levels,
      () =>
        // If the bill has been rejected in the meantime, its dates must stay available for billing.
        whileUndecided(bill, async ({ contract_no }) =>
          (await readDues({ text_search_query: contract_no }))
            .filter((due) => due.contract_no === contract_no)
            .filter((due) => lines.some((line) => isSameDay(line.payment_date, due.schedule_bill_date)))
            .map(({ ccp_id }) => ccp_id),
        ),
      { mayBeSaved: true },
    ),
  )
