const toNumber = (text: string) => Number.parseInt(text)

/** The customer and the lifts for which a page is opened; the page has to refuse what is no number. */
export function chosenLifts(customer: unknown, lifts: unknown) {
  const customerId = toNumber(String(customer))
  const liftIds = String(lifts ?? '')
    .split(',')
    .map(toNumber)
  return { customerId, liftIds, isComplete: [customerId, ...liftIds].every((id) => id > 0) }
}
