import { dayjs, readTimeStamp, STORED_DATE, today } from '@/kit/values/dates'

/** How long before its end a contract is due for renewal, unless a page says otherwise. */
const RENEWAL_DAYS = 90

/** What a lift's status says of its maintenance contract: ended, ending today, due for renewal, or as it is stored. */
export function amcStatus(
  status: string | null | undefined,
  amc_end_date: string | null | undefined,
  day = today(),
  renewalDays = RENEWAL_DAYS,
): string {
  const end = readTimeStamp(amc_end_date)
  if (status !== 'Live' || !end) return status || '-'
  const last = end.format(STORED_DATE)
  if (last === day) return 'ANR'
  if (last < day) return 'Expiry'
  return end.subtract(renewalDays, 'day').isBefore(dayjs(day)) ? 'DFR' : 'Live'
}
