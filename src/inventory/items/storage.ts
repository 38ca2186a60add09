import { sameId, type Id } from '@/kit/values/ids'

/** A stock point, and its section where the item is stored. All other fields are sent back unchanged. */
export interface StoragePlace {
  stock_point_name: string
  storage_section_id: Id | null
  storage_section_name: string | null
  storage_section_dataset: { last_id: Id; name: string }[]
  [field: string]: unknown
}

/** Returns the place with a different section. */
export const withSection = (place: StoragePlace, storage_section_id: Id | null): StoragePlace => ({
  ...place,
  storage_section_id,
  storage_section_name:
    place.storage_section_dataset.find(({ last_id }) => sameId(last_id, storage_section_id))?.name ?? '',
})

export const placeBodies = (places: readonly StoragePlace[], item_mstr_id: Id | null) =>
  places.map((place) => ({ ...place, item_mstr_id }))
