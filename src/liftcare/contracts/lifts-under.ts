import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { foundOrNone } from '@/kit/requests/rejections'
import { sameId, type Id } from '@/kit/values/ids'
import type { ContractAnswer, ContractRecord } from './stored-contract'

interface Placed {
  id: Id
  contract_id?: Id | null
}

export type Ended = Pick<ContractRecord, 'id' | 'lift_ids' | 'demerged_ids'>

/** Loads the current contracts of lifts. Returns none if the server rejects the request. */
const readPlaces = (lift_ids: readonly Id[]) =>
  foundOrNone(
    $api
      .get('/getLiftData/for_merge', { params: { lift_ids, today_date: 'today_date' } })
      .then(listOf<Placed>),
  )

/** Returns those of a contract's lifts that have left it, and those that another contract covers now. */
export async function liftsElsewhere({ id, lift_ids, demerged_ids }: Ended): Promise<readonly Id[]> {
  const moved = (await readPlaces(lift_ids)).filter(
    ({ contract_id }) => contract_id && !sameId(contract_id, id),
  )
  return [...(demerged_ids ?? []), ...moved.map((lift) => lift.id)]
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
