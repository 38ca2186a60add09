import { reactive } from 'vue'
import { $api } from '@/frame/http'
import { listOf } from '@/kit/requests/list-of'
import { neededRead, type NeededRead } from '@/kit/requests/needed-read'
import type { Id } from '@/kit/values/ids'
import type { StoragePlace } from '../storage'

export type ItemPlacesModel = ReturnType<typeof useItemPlaces>

/** Where an item lies, by the stock points of the tenant. */
export function useItemPlaces(item: Id | null) {
  const model = reactive({
    yms_dataSet: [] as StoragePlace[],
    reading: neededRead(async () => {
      const item_mstr_id = item ? Number(item) : '~~nodata~~'
      const read = listOf<StoragePlace>(await $api.post('yms_based_item_mstr_id', { item_mstr_id }))
      model.yms_dataSet = read
    }) as NeededRead,
  })
  return model
}
