import { reactive } from 'vue'
import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import type { StoragePlace } from '../storage'
import { sharedRows, type ReadRows } from './shared-rows'

export type ItemPlacesModel = ReturnType<typeof useItemPlaces>

/** They are stored as a whole, so they are one entry when two people change them. */
const together = (places: readonly StoragePlace[]) => ({ places: Object.fromEntries(places.entries()) })

/** Where an item lies, by the stock points of the tenant. */
export function useItemPlaces(item: () => Id | null) {
  const shared: ReadRows = sharedRows({
    name: 'the storage places',
    async read() {
      const item_mstr_id = Number(item()) || '~~nodata~~'
      const read = listOf<StoragePlace>(await $api.post('yms_based_item_mstr_id', { item_mstr_id }))
      return together(read)
    },
    held: () => together(model.yms_dataSet),
    take: ({ places }) => void (model.yms_dataSet = Object.values(places)),
  })
  const model = reactive({ yms_dataSet: [] as StoragePlace[], ...shared })
  return model
}
