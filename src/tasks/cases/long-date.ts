import { readTimeStamp } from '@/kit/values/dates'

/** A stored date as "3rd December 2026"; "-" when it cannot be read. */
export function longDate(date: string | null): string {
  if (!date) return ''
  const day = readTimeStamp(date)
  if (!day) return '-'
  const ending = ['th', 'st', 'nd', 'rd'][day.date() % 10] ?? 'th'
  const isTeen = day.date() >= 11 && day.date() <= 13
  return `${day.date()}${isTeen ? 'th' : ending} ${day.format('MMMM YYYY')}`
}
