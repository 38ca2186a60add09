/*
 * Collects the price periods of an item: the list of all prices tells which branches have one, and
 * each of these is then asked for its periods.
 */
import { $api } from '@/frame/requests/http'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import { periodsOf, type Price } from './price-periods'

type ListedPrice = Price & { item_mstr_id: Id }

/** Loads the prices of an item at all branches, one for each period. */
export async function readPrices(item: Id | null): Promise<Price[]> {
  const listed = await rowsOrNone<ListedPrice>($api.get('price_mstr_data'))
  const ofBranch = async (price: ListedPrice) => {
    const address = path`get_price_mstr_view_data/${item}/${price.branch_id}`
    return periodsOf(listOf<Price>(await $api.get(address)), price)
  }
  const own = listed.filter(({ item_mstr_id }) => sameId(item_mstr_id, item))
  // The requests run side by side, yet the result keeps the order of `own`. If one fails, the
  // whole call fails.
  return (await Promise.all(own.map(ofBranch))).flat()
}
