import { reactive } from 'vue'
import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import type { StoragePlace } from '../storage'
import { rowsFor, sharedRows, type ReadRows } from './shared-rows'

export type ItemPlacesModel = ReturnType<typeof useItemPlaces>

/** The places are saved as a whole, so changes to them by two people are not merged. */
const together = (places: readonly StoragePlace[]) => ({ places: Object.fromEntries(places.entries()) })

/** The storage section of an item in each stock point. */
export function useItemPlaces(item: () => Id | null) {
  const shared: ReadRows = sharedRows({
    name: 'the storage places',
    async read() {
      const item_mstr_id = Number(item()) || '~~nodata~~'
      const read = $api.post('yms_based_item_mstr_id', { item_mstr_id }).then(listOf<StoragePlace>)
      return together(await rowsFor(item(), read))
    },
    held: () => together(model.yms_dataSet),
    take: ({ places }) => void (model.yms_dataSet = Object.values(places)),
  })
  const model = reactive({ yms_dataSet: [] as StoragePlace[], ...shared })
  return model
}
