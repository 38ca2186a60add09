/** The ids that an address lists, "3,5"; none when one of them is no id. */
export function askedIds(listed: unknown): number[] {
  const ids = String(listed ?? '')
    .split(',')
    .map((id) => Number.parseInt(id))
  return ids.every((id) => id > 0) ? ids : []
}

/** The customer and the lifts for which a page is opened. A page refuses an address that is not complete. */
export function chosenLifts(customer: unknown, lifts: unknown) {
  const [customerId = 0] = askedIds(customer)
  const liftIds = askedIds(lifts)
  return { customerId, liftIds, isComplete: customerId > 0 && liftIds.length > 0 }
}
