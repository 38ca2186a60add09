import { readTimeStamp } from '@/kit/values/dates'
import type { ReadTicket } from '../tickets/ticket'
import { slaText } from '../tickets/sla-due'

export type ReportedTicket = ReadTicket & { reopened_date: string | null }

/** Returns the time between two timestamps, or "-" if one of them is missing. */
export function durationText(from: unknown, to: unknown): string {
  const [start, end] = [readTimeStamp(from), readTimeStamp(to)]
  return start && end ? slaText(end.diff(start, 'second')) : '-'
}

export const shownMoment = (moment: unknown) => readTimeStamp(moment)?.format('DD-MM-YYYY HH:mm:ss') ?? '-'

/** Returns the value as text, or " - " if it is empty. */
export const orDash = (value: unknown) =>
  (Array.isArray(value) ? value.join(', ') : String(value ?? '')) || ' - '
