import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import { dayjs, readTimeStamp, STORED_DATE, today } from '@/kit/values/dates'

/** Returns the earliest date, at most today. Without dates, returns the start of the month before last. */
function firstDateOf(dates: readonly (string | null)[], now: string): string {
  const days = dates.flatMap((date) => readTimeStamp(date)?.format(STORED_DATE) ?? [])
  if (days.length === 0) return dayjs(now).subtract(2, 'month').startOf('month').format(STORED_DATE)
  return [...days, now].sort()[0]!
}

export async function readFirstDate(user: Id = session.text('USER_ID')): Promise<string> {
  const dates = $tenant.get('/getMinium/Date', { params: { user_id: user } })
  return firstDateOf(await rowsOrNone<string | null>(dates), today())
}
