import { $api } from '@/frame/requests/http'
import { column } from '@/frame/masters/definition'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { alike, type Id } from '@/kit/values/ids'
import { inventoryMaster } from './inventory-master'
import { shelfLifeScreens } from './screens'

/** For how many days the items of a category keep; its newest row counts. */
export const shelfLife = inventoryMaster({
  title: 'Shelf life',
  one: 'shelf life',
  table: 'shelf_life',
  ...shelfLifeScreens,
  columns: [
    column('Item Category', 'item_category_name'),
    { ...column('Shelf Life Days', 'no_of_life_days'), align: 'end' },
  ],
})

export interface ShelfLife {
  item_category_id: Id
  no_of_life_days: number
  created_by?: string
}

/** Gives each category one new row, however often its user has to try. */
export function shelfLifeWriter() {
  const ofCategory = () =>
    createOnce({
      find: async (sent: ShelfLife) =>
        listOf<ShelfLife & { id: number }>(await $api.get('shelf_life?active=true')).filter((row) =>
          alike(row, sent, 'item_category_id', 'no_of_life_days'),
        ),
      create: async (shelf_life) =>
        (await $api.post<{ data: { id: number } }>('shelf_life', { shelf_life })).data.data,
      change: ({ id }, shelf_life) => $api.put(path`shelf_life/${id}`, { shelf_life }),
    })
  const writers = new Map<string, ReturnType<typeof ofCategory>>()

  return (row: ShelfLife) => {
    const category = String(row.item_category_id)
    const write = writers.get(category) ?? ofCategory()
    writers.set(category, write)
    return write(row)
  }
}
