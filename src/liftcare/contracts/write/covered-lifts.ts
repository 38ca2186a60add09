import type { Step } from '@/kit/requests/chain'
import { FinalError } from '@/kit/requests/save-failure'
import { refreshed } from '@/kit/requests/shared-record'
import { today } from '@/kit/values/dates'
import { groupByFirst } from '@/kit/values/groups'
import { sameId, type Id } from '@/kit/values/ids'
import { readRunningLifts, type ContractLift } from '../../quotations/merge/contract-lifts'
import { readContractRecord, type ContractRecord } from '../stored-contract'

const IN_APPROVAL = ['Contract Generated', 'Contract Resubmitted']

/** Loads a contract. If that fails, returns an empty record, so that the save can continue. */
export const lookAt = (id: Id) => refreshed<Partial<ContractRecord>>({}, () => readContractRecord(id))

/** Returns the lifts that other contracts cover, with their numbers. Expired contracts do not count. */
async function readCovered(lift_ids: readonly number[], own: readonly Id[]): Promise<string[]> {
  const lifts = await refreshed<ContractLift[]>([], () => readRunningLifts(lift_ids, null))
  const others = lifts.filter(({ contract_id: id }) => id && !own.some((one) => sameId(one, id)))
  const found = await Promise.all(
    groupByFirst(others, ({ contract_id }) => contract_id).map(async (held) => {
      const { contract_id, contract_no, amc_end_date: end } = held[0]!
      const { status = '', demerged_ids } = await lookAt(contract_id!)
      // The server may still name the contract of a lift that has left it.
      const left = held.filter(({ id }) => !demerged_ids?.some((gone) => sameId(gone, id)))
      const isExpired = Boolean(end) && end!.slice(0, 10) < today()
      const covers = IN_APPROVAL.includes(status) || (status === 'Contract Approved' && !isExpired)
      return covers && left.length
        ? `${left.map(({ lift_code }) => lift_code).join(', ')} (${contract_no})`
        : []
    }),
  )
  return found.flat()
}

/**
 * Returns a step that stops a save if other contracts now cover some of the lifts, because these would be billed
 * twice. `own` returns the contract itself, and those that it replaces.
 */
export const unlessCovered = (lift_ids: readonly number[], own: () => readonly Id[]): Step => ({
  failure: 'Nothing was saved.',
  async run() {
    const covered = await readCovered(lift_ids, own())
    if (covered.length) throw new FinalError(`Already under another contract: ${covered.join('; ')}.`)
  },
})
