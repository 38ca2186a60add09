import { dayjs, readTimeStamp, STORED_DATE, today } from '@/kit/values/dates'
import { sameText } from '@/kit/values/same-text'

/** How many days before its end a contract is due for renewal, by default. */
const RENEWAL_DAYS = 90

/** The statuses that `amcStatus` calculates. The server does not know them. */
const CALCULATED = ['ANR', 'DFR', 'Expiry']
export const isCalculated = (status: string) => CALCULATED.some((one) => sameText(one, status))

/** Returns the first day on which a contract is due for renewal, or null if its end is unknown. */
export const renewableFrom = (amc_end_date: unknown) =>
  readTimeStamp(amc_end_date)
    ?.subtract(RENEWAL_DAYS - 1, 'day')
    .format(STORED_DATE) ?? null

/**
 * Returns the status of a lift. For a live one, it shows whether its maintenance contract has expired, ends
 * today ("ANR") or is due for renewal ("DFR").
 */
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
