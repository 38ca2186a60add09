import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { foundOrNone } from '@/kit/requests/rejections'
import { sameId, type Id } from '@/kit/values/ids'
import type { ContractAnswer } from './stored-contract'

interface Placed {
  id: Id
  contract_id?: Id | null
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
  const params = { lift_ids, today_date: 'today_date' }
  const placed = lift_ids.length
    ? await foundOrNone($api.get('/getLiftData/for_merge', { params }).then(listOf<Placed>))
    : []
  return lifts.filter(({ id, contract_no }) => {
    if (contract_no !== undefined) return contract_no === contract.contract_no
    const contract_id = placed.find((lift) => sameId(lift.id, id))?.contract_id
    return contract_id === undefined ? !onlyKnown : sameId(contract_id, contract.id)
  })
}
