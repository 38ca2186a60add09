import { derivedList, type ListedRows } from '@/kit/lists/listed-rows'
import { readTimeStamp, STORED_DATE, today } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'

export interface Area {
  id: number
  name: string
  /** The last day on which the area is valid. Some lists leave it out. */
  effective_to?: string | null
}

/** Returns the areas that have not ended, and the one already `chosen`. */
export const currentAreas = (areas: ListedRows<Area>, chosen: () => Id | null) =>
  derivedList(
    () =>
      areas.rows.filter(({ id, effective_to }) => {
        const end = readTimeStamp(effective_to)?.format(STORED_DATE)
        return !end || end >= today() || sameId(id, chosen())
      }),
    areas,
  )
