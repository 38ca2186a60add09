import { readTimeStamp } from '@/kit/values/dates'

/** Returns a saved date as "3rd December 2026", "" if it is empty, or "-" if it is invalid. */
export function longDate(date: string | null): string {
  if (!date) return ''
  const day = readTimeStamp(date)
  if (!day) return '-'
  const ending = ['th', 'st', 'nd', 'rd'][day.date() % 10] ?? 'th'
  const isTeen = day.date() >= 11 && day.date() <= 13
  return `${day.date()}${isTeen ? 'th' : ending} ${day.format('MMMM YYYY')}`
}
