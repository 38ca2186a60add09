import { readLookup } from '@/frame/requests/lookups'
import { answerOr } from '@/kit/requests/shared-record'
import { groupByFirst } from '@/kit/values/groups'
import type { Id } from '@/kit/values/ids'
import { comparable } from '@/kit/values/same-text'

interface Item {
  id?: Id
  name?: string
}

const APPROVED_ITEMS = { table: 'item', columns: ['id', 'name'], where: { approved_status: 'Approved' } }

/**
 * Returns the items that can be chosen. If an item was rejected and added again, there are two with the same name:
 * of these, only approved ones are offered, if there are any.
 */
export async function offeredItems<Row extends Item>(items: Row[]): Promise<Row[]> {
  const named = items.filter(({ name }) => comparable(name))
  const alike = groupByFirst(named, ({ name }) => comparable(name)).filter(({ length }) => length > 1)
  if (!alike.length) return items
  const approved = await answerOr<Item[]>([], () => readLookup('copy_item_Dataset', APPROVED_ITEMS))
  const ids = new Set(approved.map(({ id }) => String(id)))
  const isApproved = ({ id }: Item) => ids.has(String(id))
  const replaced = new Set(
    alike
      .filter((group) => group.some(isApproved))
      .flatMap((group) => group.filter((item) => !isApproved(item))),
  )
  return items.filter((item) => !replaced.has(item))
}
