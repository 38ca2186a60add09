import { $api } from '@/frame/requests/http'
import { column, type StoredRecord } from '@/frame/masters/definition'
import { notListed } from '@/kit/lists/not-listed'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameId, sameValues, type Id } from '@/kit/values/ids'
import { inventoryMaster } from './inventory-master'
import { shelfLifeScreens } from './screens'

const columns = [
  column('Item Category', 'item_category_name'),
  { ...column('Shelf Life Days', 'no_of_life_days'), align: 'end' as const },
]

/** Adds to each row whether it is in force or was replaced by a newer one of its category. */
function withState(rows: StoredRecord[]): StoredRecord[] {
  const newest = new Map<unknown, number>()
  for (const { id, item_category_id: category } of rows)
    newest.set(category, Math.max(id, newest.get(category) ?? 0))
  return rows.map((row) => ({
    ...row,
    state: sameId(newest.get(row.item_category_id), row.id) ? 'In force' : 'Replaced',
  }))
}

/** The shelf life of each item category, in days. The newest row of a category applies. */
export const shelfLife = inventoryMaster({
  title: 'Shelf life',
  one: 'shelf life',
  table: 'shelf_life',
  ...shelfLifeScreens,
  instead: () => notListed,
  columns: [...columns, column('State', 'state')],
  inactiveColumns: columns,
  rows: withState,
})

export interface ShelfLife {
  item_category_id: Id
  no_of_life_days: number
  created_by?: string
}

/** Returns a function that adds one new row for each category, even after retries. */
export function shelfLifeWriter() {
  const ofCategory = () =>
    createOnce({
      find: async (sent: ShelfLife) =>
        listOf<ShelfLife & { id: number }>(await $api.get('shelf_life?active=true')).filter((row) =>
          sameValues(row, sent, 'item_category_id', 'no_of_life_days'),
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
