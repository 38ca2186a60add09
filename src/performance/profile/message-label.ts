import calendar from 'dayjs/plugin/calendar'
import { dayjs } from '@/kit/values/dates'

dayjs.extend(calendar)

const CLOCK = 'hh:mm a'

/** Returns when a message was sent: a time today, a weekday and a time in the past week, otherwise a date. */
export const messageLabel = (sent: string, now: Date): string =>
  dayjs(sent).calendar(dayjs(now), {
    sameDay: CLOCK,
    lastDay: `[Yesterday at] ${CLOCK}`,
    lastWeek: `[Last] dddd [at] ${CLOCK}`,
    nextDay: 'DD/MM/YYYY',
    nextWeek: 'DD/MM/YYYY',
    sameElse: 'DD/MM/YYYY',
  })
