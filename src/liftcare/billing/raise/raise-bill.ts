import { approvalOpener } from '@/approvals/ask-approvers'
import type { ApprovalLevel } from '@/approvals/rows'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { reportingChain, type Step } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { changeShared } from '@/kit/requests/shared-record'
import { isSameDay, readTimeStamp } from '@/kit/values/dates'
import { hundredths } from '@/kit/values/money'
import type { BilledDays, BillLine } from '../bill'
import { readBills, readDues, whileUndecided, type ListedBill } from '../bill-lists'

interface Period {
  period_from: string | null
  period_to: string | null
}

/** A new bill as it is sent. */
export interface NewBill extends Period {
  contract_id: number
  total: number
}

/** Loads the bills of a contract that were not rejected. */
const readValid = async (contract_id: number) =>
  (await readBills({ contract_no: [contract_id] })).filter(({ status }) => status !== 'rejected')

/** Loads the bills with the same contract, period and total, except rejected ones. */
const billsLike = async ({ contract_id, period_from, period_to, total }: NewBill) =>
  (await readValid(contract_id)).filter(
    (bill) =>
      isSameDay(bill.period_from, period_from) &&
      isSameDay(bill.period_to, period_to) &&
      hundredths(bill.total) === hundredths(total),
  )

const isLater = (day: string | null, than: string | null) => readTimeStamp(day)?.isAfter(readTimeStamp(than))
const overlap = (one: Period, other: Period) =>
  !isLater(one.period_from, other.period_to) && !isLater(other.period_from, one.period_to)

/** Throws if a bill already covers one of these dates, even if they are still offered for billing. */
async function checkOpen({ contract_idP, schedule_bill_dateP }: BilledDays, bill: NewBill) {
  const others = await readValid(contract_idP)
  for (const { id, billing_no } of others.filter((other) => overlap(other, bill))) {
    const lines = listOf<BillLine>(await $tenant.get(path`billing_raised/${id}`))
    if (lines.some(({ payment_date }) => schedule_bill_dateP.some((day) => isSameDay(day, payment_date))))
      throw new FinalError(
        `${billing_no} already covers this. If it is not finished, complete it under "Raised Bill".`,
      )
  }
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
