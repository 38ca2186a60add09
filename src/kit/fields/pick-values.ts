/** A field of a pick list's item (what it shows or keeps); plain items stand for themselves. */
export const fieldOf = (item: unknown, field: string): unknown =>
  item instanceof Object ? Reflect.get(item, field) : item

/**
 * Ids come as numbers from one answer and as texts from another. Gives the chosen values as the items spell them, so
 * that each finds its item; a value without an item stays as it is.
 */
export function asSpelledByItems<Value>(chosen: Value[], items: readonly unknown[], field: string): Value[] {
  const spelled = new Map(items.map((item) => [String(fieldOf(item, field)), fieldOf(item, field)]))
  const asSpelled = chosen.map((value) => (spelled.get(String(value)) ?? value) as Value)
  // A field takes a new list for a change by the user, and judges it.
  return asSpelled.every((value, index) => value === chosen[index]) ? chosen : asSpelled
}
