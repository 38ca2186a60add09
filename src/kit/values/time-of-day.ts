/** Times of day as "HH:mm" or "HH:mm:ss", reckoned in seconds. */

const DAY = 24 * 3600

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** Seconds since midnight; what a time leaves out counts as 0. */
export function timeToSecs(time: string): number {
  const [hours = 0, minutes = 0, seconds = 0] = time.split(':').map((part) => Math.trunc(Number(part) || 0))
  return hours * 3600 + minutes * 60 + seconds
}

/** A duration as "H:mm:ss"; its hours go on after 24. */
export const secsToTime = (seconds: number): string =>
  [
    Math.floor(seconds / 3600),
    twoDigits(Math.floor(seconds / 60) % 60),
    twoDigits(Math.floor(seconds) % 60),
  ].join(':')

const counted = (count: number, unit: string) => (count ? [`${count} ${unit}${count === 1 ? '' : 's'}`] : [])

/** A stored duration for reading: "48 hours", "1 hour 30 minutes"; empty when there is none. */
export function durationText(duration: string | null | undefined): string {
  const minutes = Math.floor(timeToSecs(duration ?? '') / 60)
  return [...counted(Math.floor(minutes / 60), 'hour'), ...counted(minutes % 60, 'minute')].join(' ')
}

/** The time of day that comes so much later, and how many days on it falls. */
export function addTimes(time: string, duration: string): { time: string; days: number } {
  const seconds = timeToSecs(time) + timeToSecs(duration)
  const ofDay = seconds % DAY
  return { time: `${ofDay < 36_000 ? '0' : ''}${secsToTime(ofDay)}`, days: Math.floor(seconds / DAY) }
}

/** A time of day with all its parts, as times are compared and sent; null stays null. */
export const fullTime = (time: string | null | undefined) => (time ? addTimes(time, '0').time : null)

/** Minutes and seconds of a duration in milliseconds, "05:09"; whole hours are the caller's. */
export function withPadding(duration: number): string {
  const seconds = Math.floor(Math.abs(duration) / 1000)
  return [Math.floor(seconds / 60) % 60, seconds % 60].map((part) => String(part).padStart(2, '0')).join(':')
}
