import { dayjs, readTimeStamp } from '@/kit/values/dates'
import type { Ticket } from '../tickets/ticket'
import { ENDED } from '../work/ticket-actions'

/** Whether a ticket is past its expected closure, and someone still has to work on it. */
export const isOverdue = (
  { excepted_close_date, ticket_status }: Pick<Ticket, 'excepted_close_date' | 'ticket_status'>,
  now = dayjs(),
): boolean =>
  Boolean(readTimeStamp(excepted_close_date)?.isBefore(now)) &&
  !ENDED.some((status) => status === ticket_status)
