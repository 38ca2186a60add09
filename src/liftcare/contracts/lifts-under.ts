import { endedContracts } from '@/approvals/kinds'
import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { foundOrNone } from '@/kit/requests/rejections'
import { filterAsync } from '@/kit/requests/send-all'
import { answerOr } from '@/kit/requests/shared-record'
import { today } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { changesCustomer, readStoredQuotation } from '../quotations/stored-quotation'
import { readContractRecord, type ContractAnswer, type ContractRecord } from './stored-contract'

interface Placed {
  id: Id
  customer_id?: Id | null
  lift_status?: string | null
  contract_id?: Id | null
  amc_end_date?: string | null
}

export type Ended = Pick<
  ContractRecord,
  'id' | 'customer_id' | 'quotation_detail_id' | 'lift_ids' | 'demerged_ids'
>

/** Loads the current contracts of lifts. Returns none if the server rejects the request. */
const readPlaces = (lift_ids: readonly Id[]) =>
  foundOrNone(
    $api
      .get('/getLiftData/for_merge', { params: { lift_ids, today_date: 'today_date' } })
      .then(listOf<Placed>),
  )

/** Whether a contract can still cover lifts. If it cannot be loaded, it counts as one that can. */
async function mayCover(id: Id): Promise<boolean> {
  const status = await answerOr(undefined, async () => (await readContractRecord(id)).status)
  return status !== 'Contract Rejected' && !endedContracts.has(status)
}

/** Whether a contract took over lifts from other customers. The server may still list these as the owners. */
const tookOver = ({ quotation_detail_id: id }: Ended) =>
  answerOr(false, async () => Boolean(id) && changesCustomer((await readStoredQuotation(id!)).data))

/**
 * Returns those of a contract's lifts that have left it, that another contract covers now, or that belong to another
 * customer, unless they are still live under this contract: they could never get a new one. The server may also name
 * the contract before this one, which has ended.
 */
export async function liftsElsewhere(contract: Ended): Promise<readonly Id[]> {
  const { id, lift_ids, demerged_ids } = contract
  const placed = await readPlaces(lift_ids)
  const ofOthers = placed.filter(
    ({ customer_id: owner, lift_status, contract_id }) =>
      owner &&
      contract.customer_id &&
      !sameId(owner, contract.customer_id) &&
      !(lift_status === 'Live' && sameId(contract_id, id)),
  )
  const transferred = ofOthers.length && (await tookOver(contract)) ? [] : ofOthers
  const moved = placed.filter(
    ({ contract_id, amc_end_date: end }) =>
      contract_id && !sameId(contract_id, id) && !(end && end.slice(0, 10) < today()),
  )
  const others = await filterAsync([...new Set(moved.map(({ contract_id }) => contract_id!))], mayCover)
  const covered = moved.filter(({ contract_id }) => others.includes(contract_id!))
  return [...(demerged_ids ?? []), ...[...covered, ...transferred].map((lift) => lift.id)]
}

/**
 * Returns the lifts still under a contract, without those that have left or moved to another one. If the
 * server does not say where a lift belongs, it is included, unless `onlyKnown` is set.
 */
export async function liftsUnder(
  { data: contract, lift_dataset }: Pick<ContractAnswer, 'data' | 'lift_dataset'>,
  { onlyKnown = false } = {},
) {
  const lifts = lift_dataset.filter(({ id }) => !contract.demerged_ids?.some((gone) => sameId(gone, id)))
  const lift_ids = lifts.flatMap(({ id, contract_no }) => (contract_no === undefined ? id : []))
  const placed = lift_ids.length ? await readPlaces(lift_ids) : []
  return lifts.filter(({ id, contract_no }) => {
    if (contract_no !== undefined) return contract_no === contract.contract_no
    const contract_id = placed.find((lift) => sameId(lift.id, id))?.contract_id
    return contract_id === undefined ? !onlyKnown : sameId(contract_id, contract.id)
  })
}
