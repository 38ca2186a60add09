import { useVisitState } from '@/kit/lists/visit-state'
import { dayjs, STORED_DATE, today } from '@/kit/values/dates'
import type { TicketPeriod } from './ticket-lists'

const lastDays = (): TicketPeriod => ({
  from_date: dayjs().subtract(30, 'day').format(STORED_DATE),
  to_date: today(),
})

/** Returns the periods of the ticket lists. A period that ends today is extended when a new day begins. */
export function useTicketPeriods() {
  const periods = useVisitState('periods', () => ({
    amc_related_tickets: lastDays(),
    other_tickets: lastDays(),
  }))
  const day = useVisitState('day', today)

  /** Extends the periods if a new day has begun, and returns whether it has. */
  function follow(): boolean {
    if (day.value === today()) return false
    for (const period of Object.values(periods.value))
      if (period.to_date === day.value) period.to_date = today()
    day.value = today()
    return true
  }
  return { periods, follow }
}
