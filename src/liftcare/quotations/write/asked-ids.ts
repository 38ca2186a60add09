/** The ids that an address lists, "3,5"; none when one of them is no id. */
export function askedIds(listed: unknown): number[] {
  const ids = String(listed ?? '')
    .split(',')
    .map((id) => Number.parseInt(id))
  return ids.every((id) => id > 0) ? ids : []
}
