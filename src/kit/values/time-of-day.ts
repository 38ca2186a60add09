// Times of day as "HH:mm" or "HH:mm:ss", calculated in seconds.

const DAY = 24 * 3600

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** Returns the seconds since midnight. Missing parts count as 0. */
export function timeToSecs(time: string): number {
  const [hours = 0, minutes = 0, seconds = 0] = time.split(':').map((part) => Math.trunc(Number(part) || 0))
  return hours * 3600 + minutes * 60 + seconds
}

/** Returns a duration as "H:mm:ss", even if it is longer than 24 hours. */
export const secsToTime = (seconds: number): string =>
  [
    Math.floor(seconds / 3600),
    twoDigits(Math.floor(seconds / 60) % 60),
    twoDigits(Math.floor(seconds) % 60),
  ].join(':')

const counted = (count: number, unit: string) => (count ? [`${count} ${unit}${count === 1 ? '' : 's'}`] : [])

/** Returns a stored duration for display: "48 hours", "1 hour 30 minutes"; empty if there is none. */
export function durationText(duration: string | null | undefined): string {
  const minutes = Math.floor(timeToSecs(duration ?? '') / 60)
  return [...counted(Math.floor(minutes / 60), 'hour'), ...counted(minutes % 60, 'minute')].join(' ')
}

/** Returns the time of day after a duration, and how many days later that is. */
export function addTimes(time: string, duration: string): { time: string; days: number } {
  const seconds = timeToSecs(time) + timeToSecs(duration)
  const ofDay = seconds % DAY
  return { time: `${ofDay < 36_000 ? '0' : ''}${secsToTime(ofDay)}`, days: Math.floor(seconds / DAY) }
}

/** Returns a time of day with seconds, as needed to compare and send it, or null if there is none. */
export const fullTime = (time: string | null | undefined) => (time ? addTimes(time, '0').time : null)

/** Returns the minutes and seconds of a duration in milliseconds: "05:09". Whole hours are left out. */
export function withPadding(duration: number): string {
  const seconds = Math.floor(Math.abs(duration) / 1000)
  return [Math.floor(seconds / 60) % 60, seconds % 60].map((part) => String(part).padStart(2, '0')).join(':')
}
