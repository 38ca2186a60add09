import { onTestFinished, vi } from 'vitest'
import { dayjs } from '@/kit/values/dates'

/** Stops the clock at this moment until the test ends. Call it before creating the back end. */
export function stopClock(moment: dayjs.Dayjs): void {
  vi.setSystemTime(moment.toDate())
  onTestFinished(() => void vi.useRealTimers())
}

/** Stops the clock on a Wednesday, as no daily task is due on Sundays. */
export const onWednesday = () => stopClock(dayjs().day(3))
