/** Returns the ids listed in an address, such as "3,5", or none if one of them is not valid. */
export function askedIds(listed: unknown): number[] {
  const ids = String(listed ?? '')
    .split(',')
    .map((id) => Number.parseInt(id))
  return ids.every((id) => id > 0) ? ids : []
}

/** Returns the customer and the lifts for which a page is opened, and whether the address names both. */
export function chosenLifts(customer: unknown, lifts: unknown) {
  const [customerId = 0] = askedIds(customer)
  const liftIds = askedIds(lifts)
  return { customerId, liftIds, isComplete: customerId > 0 && liftIds.length > 0 }
}
