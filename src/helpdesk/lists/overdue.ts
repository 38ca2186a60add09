import { dayjs, readTimeStamp } from '@/kit/values/dates'
import type { Ticket } from '../tickets/ticket'
import { ENDED } from '../work/ticket-actions'

/** Whether someone still has to work on a ticket that should have been closed by now. */
export const isOverdue = (
  { excepted_close_date, ticket_status }: Pick<Ticket, 'excepted_close_date' | 'ticket_status'>,
  now = dayjs(),
): boolean =>
  Boolean(readTimeStamp(excepted_close_date)?.isBefore(now)) &&
  !ENDED.some((status) => status === ticket_status)
