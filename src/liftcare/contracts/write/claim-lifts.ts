import { onlyWhen, type Step } from '@/kit/requests/chain'
import { ExplainedError } from '@/kit/requests/save-failure'
import { refreshed } from '@/kit/requests/shared-record'
import { sameId } from '@/kit/values/ids'
import { reserveLifts } from '../../lifts/reserve-lifts'
import { readRunningLifts, type ContractLift } from '../../quotations/merge/contract-lifts'

/** The statuses of lifts under a contract. */
const MAINTAINED = ['Live', 'ANR', 'DFR', 'Expiry']

/**
 * Returns the lifts that already have a contract or a submitted quotation. Other reserved lifts belong to the draft
 * itself: its submission was interrupted, or it is so old that its first save has reserved them.
 */
async function readTaken(lifts: readonly ContractLift[]) {
  const maintained = lifts.filter(({ lift_status: status }) => MAINTAINED.includes(status))
  const reserved = lifts.filter(({ lift_status: status }) => status === 'Quotation Created')
  if (!reserved.length) return maintained
  const { areQuoted, readQuotations } = await import('../../quotations/write/new-quotation')
  const { isDraft } = await import('../../quotations/unfinished')
  const quotations = (await readQuotations()).filter((quotation) => !isDraft(quotation))
  return [...maintained, ...reserved.filter(({ id }) => areQuoted(quotations, [id]))]
}

/**
 * Returns the steps that reserve the lifts of a contract without a quotation before it is submitted. Until then, drafts
 * can share lifts, and the server links them with the draft whose periods were saved last. So if that is another one,
 * `periods` saves them again. If others have taken some of them, the user has to press again.
 */
export function claimLifts(id: () => number, lift_ids: readonly number[], periods: Step): Step[] {
  let lifts: ContractLift[] = []
  let isWarned = false
  const areElsewhere = () => lifts.some(({ contract_id: linked }) => linked && !sameId(linked, id()))
  return [
    {
      failure: 'Nothing was submitted.',
      async run() {
        lifts = await refreshed(lifts, () => readRunningLifts(lift_ids, null))
        const taken = isWarned ? [] : await refreshed<ContractLift[]>([], () => readTaken(lifts))
        if (!taken.length) return
        isWarned = true
        const codes = taken.map(({ lift_code }) => lift_code).join(', ')
        throw new ExplainedError(
          `Already in another quotation or contract: ${codes}. Press again to continue.`,
        )
      },
    },
    ...onlyWhen(areElsewhere, [periods]),
    reserveLifts('contract_details', id, lift_ids, async () => lifts.map(({ lift_status }) => lift_status)),
  ]
}
