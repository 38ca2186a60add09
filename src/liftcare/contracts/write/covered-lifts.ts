import type { Step } from '@/kit/requests/chain'
import { ExplainedError, FinalError } from '@/kit/requests/save-failure'
import { refreshed } from '@/kit/requests/shared-record'
import { today } from '@/kit/values/dates'
import { groupByFirst } from '@/kit/values/groups'
import { sameId, type Id } from '@/kit/values/ids'
import { readRunningLifts, type ContractLift } from '../../quotations/merge/contract-lifts'
import { readContractRecord, type ContractRecord } from '../stored-contract'

const IN_APPROVAL = ['Contract Generated', 'Contract Resubmitted']

/** Loads a contract. If that fails, returns an empty record, so that the save can continue. */
export const lookAt = (id: Id) => refreshed<Partial<ContractRecord>>({}, () => readContractRecord(id))

/** The customer and the lifts of a new contract. */
interface Planned {
  customer_id: Id
  lift_ids: readonly number[]
}

/**
 * Returns the lifts that other contracts cover, with their numbers. Expired contracts do not count. `isTransferred`
 * is set if the contract is with another customer.
 */
export async function readCovered({ lift_ids, customer_id: customer }: Planned, own: readonly Id[]) {
  const lifts = await refreshed<ContractLift[]>([], () => readRunningLifts(lift_ids, null))
  const others = lifts.filter(({ contract_id: id }) => id && !own.some((one) => sameId(one, id)))
  const found = await Promise.all(
    groupByFirst(others, ({ contract_id }) => contract_id).map(async (held) => {
      const { contract_id, contract_no, amc_end_date: end } = held[0]!
      const { status = '', demerged_ids, customer_id = customer } = await lookAt(contract_id!)
      // The server may still name the contract of a lift that has left it.
      const left = held.filter(({ id }) => !demerged_ids?.some((gone) => sameId(gone, id)))
      const isExpired = Boolean(end) && end!.slice(0, 10) < today()
      const covers = IN_APPROVAL.includes(status) || (status === 'Contract Approved' && !isExpired)
      if (!covers || !left.length) return []
      const text = `${left.map(({ lift_code }) => lift_code).join(', ')} (${contract_no})`
      return { text, isTransferred: !sameId(customer_id, customer) }
    }),
  )
  return found.flat()
}

/**
 * Returns a step that stops a save if other contracts now cover some of the lifts, because these would be billed
 * twice. `own` returns the contract itself, and those that it replaces. A contract with another customer only causes
 * a warning: the lifts were transferred, and may still have to leave it.
 */
export function unlessCovered(planned: Planned, own: () => readonly Id[]): Step {
  let isWarned = false
  return {
    failure: 'Nothing was saved.',
    async run() {
      const covered = await readCovered(planned, own())
      const named = (transferred: boolean) =>
        covered.flatMap(({ text, isTransferred }) => (isTransferred === transferred ? text : [])).join('; ')
      if (named(false)) throw new FinalError(`Already under another contract: ${named(false)}.`)
      if (isWarned || !named(true)) return
      isWarned = true
      throw new ExplainedError(
        `Still under a contract of their previous customer: ${named(true)}. Press again to continue.`,
      )
    },
  }
}
