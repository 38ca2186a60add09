import { shownDate } from '@/kit/values/dates'

/** "05-03-2024 18:00"; a dash stands for the part that is missing. */
export function shownMoment(stored: unknown): string {
  const [date, time] = String(stored ?? '').split(' ')
  return date || time ? `${shownDate(date) || '-'} ${time || '-'}` : '-'
}
