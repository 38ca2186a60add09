import { readTimeStamp } from '@/kit/values/dates'
import type { ReadTicket } from '../tickets/ticket'
import { slaText } from '../tickets/sla-due'

export type ReportedTicket = ReadTicket & { reopened_date: string | null }

/** How long it took from one moment to another; nothing as long as one of them is missing. */
export function durationText(from: unknown, to: unknown): string {
  const [start, end] = [readTimeStamp(from), readTimeStamp(to)]
  return start && end ? slaText(end.diff(start, 'second')) : '-'
}

export const shownMoment = (moment: unknown) => readTimeStamp(moment)?.format('DD-MM-YYYY HH:mm:ss') ?? '-'

/** A text or number, or the sign for nothing. */
export const orDash = (value: unknown) =>
  (Array.isArray(value) ? value.join(', ') : String(value ?? '')) || ' - '
