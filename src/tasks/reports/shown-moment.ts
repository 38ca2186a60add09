import { shownDate } from '@/kit/values/dates'

/** Returns a time such as "05-03-2024 18:00", with a dash for a missing part. */
export function shownMoment(stored: unknown): string {
  const [date, time] = String(stored ?? '').split(' ')
  return date || time ? `${shownDate(date) || '-'} ${time || '-'}` : '-'
}
