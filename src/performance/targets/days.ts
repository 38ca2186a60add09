import { dayFault, dayjs, STORED_DATE } from '@/kit/values/dates'

/** Returns all days of a range, including the first and the last. */
export function daysBetween(from: string, to: string): { date: string; month: string }[] {
  const first = dayjs(from)
  const count = dayjs(to).diff(first, 'day') + 1
  return Array.from({ length: Math.max(0, count) }, (_, index) => {
    const day = first.add(index, 'day')
    return { date: day.format(STORED_DATE), month: day.format('MMM') }
  })
}

/** Returns why a range of dates is invalid, or an empty string. It has to be within the given days. */
export function checkRange(
  from: string | null,
  to: string | null,
  { first, last }: { first?: string; last?: string } = {},
): string {
  if (!from && !to) return 'Please Choose The From Date and To Date'
  if (!from) return 'Please Choose The From Date'
  if (!to) return 'Please Choose The To Date'
  if (from > to) return 'To Date should not less than From Date'
  return dayFault(from, first) || dayFault(to, null, last)
}
