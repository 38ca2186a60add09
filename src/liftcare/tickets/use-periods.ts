import { useVisitState } from '@/kit/lists/visit-state'
import { dayjs, readTimeStamp, STORED_DATE, today } from '@/kit/values/dates'
import type { TicketPeriod } from './ticket-lists'

const lastDays = (): TicketPeriod => ({
  from_date: dayjs().subtract(30, 'day').format(STORED_DATE),
  to_date: today(),
})

/** Extends a period to the date of a ticket, which can be in the future. */
function include({ ...period }: TicketPeriod, date: unknown): TicketPeriod {
  const day = readTimeStamp(date)?.format(STORED_DATE)
  if (day && period.from_date && day < period.from_date) period.from_date = day
  if (day && period.to_date && day > period.to_date) period.to_date = day
  return period
}

/** The dates of the tickets that the user has taken back since the client was loaded. */
const reopened = new Set<unknown>()
export const noteReopened = (date: unknown) => void reopened.add(date)

/**
 * Returns the periods of the ticket lists. A period that ends today or later is extended once its last day is
 * over. `raised` is the date of a new ticket, which the list has to show.
 */
export function useTicketPeriods(raised: unknown) {
  const periods = useVisitState('periods', () => ({
    amc_related_tickets: lastDays(),
    other_tickets: include(lastDays(), raised),
  }))
  const day = useVisitState('day', today)
  showReopened()

  /** Extends the periods if a new day has begun, and returns whether it has. */
  function follow(): boolean {
    if (day.value === today()) return false
    for (const period of Object.values(periods.value))
      if (period.to_date && period.to_date >= day.value && period.to_date < today()) period.to_date = today()
    day.value = today()
    return true
  }

  /** Extends "Other Tickets" to the tickets taken back. Planned visits move there, maybe before their day. */
  function showReopened() {
    for (const date of reopened) periods.value.other_tickets = include(periods.value.other_tickets, date)
  }
  return { periods, follow, showReopened }
}
