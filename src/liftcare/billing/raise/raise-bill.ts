import { approvalOpener } from '@/frame/approvals/requests'
import type { ApprovalLevel } from '@/frame/approvals/rows'
import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { tellingChain, type Step } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { FinalError } from '@/kit/requests/save-failure'
import { isSameDay } from '@/kit/values/dates'
import { sameId } from '@/kit/values/ids'
import { hundredths } from '@/kit/values/money'
import { askByAddress, NOTHING } from '../../lists/scoped-list'
import { readUserScope } from '../../lists/user-scope'
import type { BilledDays, Due } from '../bill'
import type { ListedBill } from '../bill-lists'

/** A new bill as it is sent. */
export interface NewBill {
  contract_id: number
  period_from: string | null
  period_to: string | null
  total: number
}

/** All rows of a list of the billing page that belong to one contract. */
async function readOfContract<Row>(address: string, contract: number, more: object = {}) {
  const words = { text_search_query: NOTHING, customername: NOTHING, contract_no: [contract], ...more }
  const whole = { page: 1, size: 50, whole: true, filtered: true }
  const answer = await askByAddress(address)<Row>({ ...whole, words, scope: await readUserScope() })
  return answer.data.data ?? []
}

/** The bills that ask a contract for the same: a refused one does so no more. */
const billsLike = async ({ contract_id, period_from, period_to, total }: NewBill) =>
  (await readOfContract<ListedBill>('billing_detailsAll', contract_id, { billing_no: NOTHING })).filter(
    (bill) =>
      bill.status !== 'rejected' &&
      isSameDay(bill.period_from, period_from) &&
      isSameDay(bill.period_to, period_to) &&
      hundredths(bill.total) === hundredths(total),
  )

/** Others may have billed these days since they were shown. */
async function checkOpen({ contract_idP, consolidate_idP }: BilledDays) {
  const open = await readOfContract<Due>('billing_detail', contract_idP)
  if (consolidate_idP.every((id) => open.some(({ ccp_id }) => sameId(ccp_id, id)))) return
  throw new FinalError('Somebody else has billed this meanwhile.')
}

/** Raises a bill over some days of a contract, which are not billed again, and sends it to its approvers. */
export function billRaiser(days: BilledDays, bill: () => NewBill, levels: ApprovalLevel[]) {
  const create = createOnce({
    find: billsLike,
    create: async (billing_details: NewBill) =>
      (await $tenant.post('/billing_details', { billing_details })).data.data as { id: number },
  })
  const open = approvalOpener('Billing', levels)
  let id = 0
  const steps: Step[] = [
    {
      failure: 'The bill is not raised.',
      async run() {
        if (!create.tried()) await checkOpen(days)
        id = (await create(bill())).id
      },
    },
    {
      failure: 'The bill is raised, but its dates can still be billed again.',
      run: () =>
        $tenant.put('/contract_consolidate_payment_bill_flag', {
          con_consolidate_pmt: days.consolidate_idP.map((due) => ({
            ...{ id: due, bill_flag: true },
            updated_by: session.number('USER_ID'),
          })),
        }),
    },
    {
      failure: 'The bill is raised, but nobody is asked to approve it yet.',
      run: () => open(id),
    },
  ]
  return {
    raise: tellingChain(steps),
    /** A bill is stored, or perhaps: another try goes on with the same entries. */
    isSent: () => create.tried() !== undefined,
  }
}
