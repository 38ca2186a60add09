import type { Id } from '@/kit/values/ids'
import { comparable } from '@/kit/values/same-text'
import { longerNames } from '../item-name'
import type { BatchItem } from './batch-item'
import type { UploadLists } from './resolve-row'
import { combinationOf, type ExistingItem } from './split-rows'

const keyOf = (...parts: unknown[]) => JSON.stringify(parts.map(comparable))

/** Returns a function that finds the name of a record by its id. */
function finder(records: ReadonlyMap<string, { id: Id; name: string }>) {
  const names = new Map([...records.values()].map(({ id, name }) => [String(id), name]))
  return (id: Id | null) => names.get(String(id))
}

/**
 * Adds the type to the names of items that others would have as well, and the classification if that is not
 * enough. Prices and material requests offer items by name only. `all` also contains the rejected items.
 */
export function nameApart(
  savable: readonly BatchItem[],
  all: readonly BatchItem[],
  existing: readonly ExistingItem[],
  { levels }: Pick<UploadLists, 'levels'>,
): void {
  const [typeOf, classificationOf] = [finder(levels.item_type_id), finder(levels.item_classification_id)]
  const namesOf = ({ itemname, item_type_id, item_classification_id }: BatchItem) =>
    longerNames(itemname ?? '', typeOf(item_type_id), classificationOf(item_classification_id))

  /** What the existing items have in common with new ones of the same name, without and with the type. */
  const taken = new Set(
    existing.flatMap(({ brand, colors, item_category_id, item_type_id }) => [
      keyOf(brand, colors, item_category_id),
      keyOf(brand, colors, item_category_id, item_type_id),
    ]),
  )
  /** The different items in the workbook that would have a name. */
  const sharing = new Map<string, Set<string>>()
  for (const item of all)
    for (const name of new Set(namesOf(item).slice(0, 2).map(comparable)))
      sharing.set(name, (sharing.get(name) ?? new Set()).add(combinationOf(item)))
  const isShared = (name: string) => sharing.get(comparable(name))!.size > 1

  for (const item of savable) {
    const { brand, color, item_category_id, item_type_id } = item
    const [plain, typed, classified] = namesOf(item) as [string, string, string]
    if (!isShared(plain) && !taken.has(keyOf(brand, color, item_category_id))) continue
    const isEnough = !isShared(typed) && !taken.has(keyOf(brand, color, item_category_id, item_type_id))
    item.itemname = isEnough ? typed : classified
  }
}
