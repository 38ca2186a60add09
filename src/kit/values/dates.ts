import dayjs, { type Dayjs } from 'dayjs'
import customParseFormat from 'dayjs/plugin/customParseFormat'

dayjs.extend(customParseFormat)

/** The date library with its plugin for parsing. Always import it from here. */
export { dayjs, type Dayjs }

/** The format of dates in date fields. `STORED_DATE` and `STORED_MOMENT` are those of stored values. */
export const PICKER_DATE = 'DD-MM-YYYY'
export const STORED_DATE = 'YYYY-MM-DD'
export const STORED_MOMENT = 'YYYY-MM-DD HH:mm:ss'

const TIME_STAMP = /^(\d{4})-(\d\d?)-(\d\d?)(?:[T ](\d\d?):(\d\d?)(?::(\d\d?))?.*)?$/

/**
 * Reads a stored date or time stamp as the clock time that it shows, whatever its time zone. Returns null if
 * it is not a valid date.
 */
export function readTimeStamp(value: unknown): Dayjs | null {
  const parts = TIME_STAMP.exec(String(value ?? '').trim())
  if (!parts) return null
  const [year, month, day, ...time] = parts.slice(1).map((part) => Number(part ?? 0)) as [
    number,
    number,
    number,
  ]
  const date = new Date(year, month - 1, day, ...time)
  const isOnCalendar = date.getMonth() === month - 1 && date.getDate() === day
  return isOnCalendar ? dayjs(date) : null
}

/** Returns a stored date as a date field shows it, or null if there is none. */
export const parsePickerDate = (value: unknown): string | null =>
  readTimeStamp(value)?.format(PICKER_DATE) ?? null

/**
 * Returns a stored date as all screens show it, or an empty string. See also `shownTime` and `shownMoment`.
 */
export const shownDate = (stored: unknown): string => parsePickerDate(stored) ?? ''
export const shownTime = (stored: unknown): string =>
  (readTimeStamp(stored)?.format('HH:mm') ?? timeOfText(String(stored ?? ''))) || ''
export const shownMoment = (stored: unknown): string =>
  readTimeStamp(stored)?.format(`${PICKER_DATE} HH:mm`) ?? ''

const STORED_DAY = /^\d{4}-\d\d-\d\d(?:[T ]\d\d:\d\d.*)?$/

/**
 * Returns a stored string for display. Dates are formatted as on all screens; anything else stays as it is.
 */
export const shownText = (stored: string): string =>
  (STORED_DAY.test(stored) && (stored.length > 10 ? shownMoment(stored) : shownDate(stored))) || stored

/**
 * Returns why a stored day is outside the allowed range, or an empty string. The limits may include a time.
 */
export function dayFault(day: string, min?: unknown, max?: unknown): string {
  const [first, last] = [min, max].map((bound) => readTimeStamp(bound)?.format(STORED_DATE))
  if (first && day < first) return `Not before ${shownDate(first)}`
  return last && day > last ? `Not after ${shownDate(last)}` : ''
}

export const isSameDay = (one: unknown, other: unknown) => shownDate(one) === shownDate(other)

/** Compares two stored moments. The server may put a "T" between day and time. */
export const isSameMoment = (one: unknown, other: unknown) =>
  readTimeStamp(one)?.valueOf() === readTimeStamp(other)?.valueOf()

/** Returns the latest of several stored days, such as today and a start date. Missing ones are ignored. */
export const latestOf = (...days: (string | null | undefined)[]): string | undefined =>
  days
    .map((day) => readTimeStamp(day)?.format(STORED_DATE))
    .filter((day) => day !== undefined)
    .sort()
    .at(-1)

/** Returns the day before a stored day. */
export const dayBefore = (day: string) => dayjs(day).subtract(1, 'day').format(STORED_DATE)

/** Converts the text of a date field to a stored date. Returns null if it is not a complete date. */
export function storedDate(pickerText: string | null | undefined): string | null {
  const date = dayjs(pickerText?.trim(), PICKER_DATE, true)
  return date.isValid() ? date.format(STORED_DATE) : null
}

const TYPED_DATE = /^(\d\d?)[-/.](\d\d?)[-/.](\d{4})$/

/**
 * Like `storedDate`, for text that the user is typing: also accepts "5/1/2027" and "05.01.2027". Workbooks
 * stay strict, because no one would notice if such a date meant the month first.
 */
export function typedDate(text: string | null | undefined): string | null {
  const [, day = '', month = '', year] = TYPED_DATE.exec(text?.trim() ?? '') ?? []
  return storedDate([day.padStart(2, '0'), month.padStart(2, '0'), year].join('-'))
}

const MONTHS = 'january february march april may june july august september october november december'.split(
  ' ',
)
const WORDED_DATES = [
  /^(?<day>\d\d?)(?:st|nd|rd|th)?[-/., ]*(?<month>[a-z]{3,})[-/., ]*(?<year>\d{4}|\d\d)$/i,
  /^(?<month>[a-z]{3,})[. ]*(?<day>\d\d?)(?:st|nd|rd|th)?,? *(?<year>\d{4})$/i,
]

/** Replaces the name of a month with its number: "3rd January 2027" and "Jan 3, 2027" become "3-1-2027". */
function withMonthNumber(text: string): string {
  const parts = WORDED_DATES.map((form) => form.exec(text)?.groups).find(Boolean)
  const month = MONTHS.findIndex((name) => parts && name.startsWith(parts.month!.toLowerCase())) + 1
  return month ? `${parts!.day}-${month}-${parts!.year}` : text
}

const SHORT_DATE = /^(\d\d?)[-/.](\d\d?)[-/.](\d\d)$/
const DIGITS_ONLY = /^(\d\d)(\d\d)(\d{4}|\d\d)$/

/**
 * Like `typedDate`, for text that the user has finished: also accepts "31/12/26", "31122026" and "31-Dec-2026".
 * Years of two digits are at most 20 years ahead, because dates of birth are typed in this way, too.
 */
export function finishedDate(text: string): string | null {
  const typed = withMonthNumber(text.trim())
  const [, day, month, year = ''] = SHORT_DATE.exec(typed) ?? DIGITS_ONLY.exec(typed) ?? []
  const thisCentury = Number(`20${year}`)
  const full = year.length !== 2 ? year : thisCentury > dayjs().year() + 20 ? `19${year}` : thisCentury
  return typedDate(`${day}-${month}-${full}`) ?? typedDate(typed)
}

/** Returns a typed day and month as "DD-MM", or null if invalid. Accepts "5-3", "05/03" and "0503". */
export function dayOfYear(text: string): string | null {
  const typed = text.trim()
  const [, day, month] = /^(\d\d?)[-/.](\d\d?)$/.exec(typed) ?? /^(\d\d)(\d\d)$/.exec(typed) ?? []
  // A leap year, so that 29-02 is valid.
  const date = typedDate(`${day}-${month}-2024`)
  return date && dayjs(date).format('DD-MM')
}

const TIME_OF_DAY = /^([01]?\d|2[0-3])(?::([0-5]\d)(?::\d\d)?|[.]?([0-5]\d))?$/

/**
 * Returns the time in a typed or stored text as "HH:mm", or null. Accepts "8", "830", "8.30" and "08:30:00".
 */
export function timeOfText(text: string | null | undefined): string | null {
  const parts = TIME_OF_DAY.exec(text?.trim() ?? '')
  return parts && `${parts[1]!.padStart(2, '0')}:${parts[2] ?? parts[3] ?? '00'}`
}

/** Returns the current date of this device, as it is stored. `now` adds the time. */
export const today = () => dayjs().format(STORED_DATE)
export const now = () => dayjs().format(STORED_MOMENT)

/** Returns the current date in UTC, with which some records are stamped wherever the user is. */
export const utcToday = () => new Date().toISOString().slice(0, 10)
