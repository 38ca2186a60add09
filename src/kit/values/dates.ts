import dayjs, { type Dayjs } from 'dayjs'
import customParseFormat from 'dayjs/plugin/customParseFormat'

dayjs.extend(customParseFormat)

/** The date library with patterns for reading; everybody else takes it from here. */
export { dayjs, type Dayjs }

/** How date fields show a date, how the back end stores it, and how it stores a moment. */
export const PICKER_DATE = 'DD-MM-YYYY'
export const STORED_DATE = 'YYYY-MM-DD'
export const STORED_MOMENT = 'YYYY-MM-DD HH:mm:ss'

const TIME_STAMP = /^(\d{4})-(\d\d?)-(\d\d?)(?:[T ](\d\d?):(\d\d?)(?::(\d\d?))?.*)?$/

/**
 * Reads a stored date or time stamp as the clock time that it shows: a zone behind it moves nothing.
 * Null when it is no date of the calendar.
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

/** What a date field shows for a stored date or time stamp; null when there is none. */
export const parsePickerDate = (value: unknown): string | null =>
  readTimeStamp(value)?.format(PICKER_DATE) ?? null

/** How dates, times of day and moments read on every screen; empty when there is none. */
export const shownDate = (stored: unknown): string => parsePickerDate(stored) ?? ''
export const shownTime = (stored: unknown): string =>
  (readTimeStamp(stored)?.format('HH:mm') ?? timeOfText(String(stored ?? ''))) || ''
export const shownMoment = (stored: unknown): string =>
  readTimeStamp(stored)?.format(`${PICKER_DATE} HH:mm`) ?? ''

const STORED_DAY = /^\d{4}-\d\d-\d\d(?:[T ]\d\d:\d\d.*)?$/

/** A stored text for reading: dates and moments as everywhere, all else as it is. */
export const shownText = (stored: string): string =>
  (STORED_DAY.test(stored) && (stored.length > 10 ? shownMoment(stored) : shownDate(stored))) || stored

/** Why a stored day is refused that lies outside of others, which may be moments; empty when it does not. */
export function dayFault(day: string, min?: unknown, max?: unknown): string {
  const [first, last] = [min, max].map((bound) => readTimeStamp(bound)?.format(STORED_DATE))
  if (first && day < first) return `Not before ${shownDate(first)}`
  return last && day > last ? `Not after ${shownDate(last)}` : ''
}

export const isSameDay = (one: unknown, other: unknown) => shownDate(one) === shownDate(other)

/** The last of several stored days, such as today and the start of what shall end; those that are missing don't count. */
export const latestOf = (...days: (string | null | undefined)[]): string | undefined =>
  days
    .map((day) => readTimeStamp(day)?.format(STORED_DATE))
    .filter((day) => day !== undefined)
    .sort()
    .at(-1)

/** What is stored for the text of a date field; null when the field holds no whole date. */
export function storedDate(pickerText: string | null | undefined): string | null {
  const date = dayjs(pickerText?.trim(), PICKER_DATE, true)
  return date.isValid() ? date.format(STORED_DATE) : null
}

const TIME_OF_DAY = /^([01]?\d|2[0-3])(?:[:.]?([0-5]\d)(?::\d\d)?)?$/

/** The time of day, as "HH:mm", that a typed or stored text names: "8", "830", "8.30" and "08:30:00" will do. */
export function timeOfText(text: string | null | undefined): string | null {
  const parts = TIME_OF_DAY.exec(text?.trim() ?? '')
  return parts && `${parts[1]!.padStart(2, '0')}:${parts[2] ?? '00'}`
}

/** Today and now on this device, as the back end stores them. */
export const today = () => dayjs().format(STORED_DATE)
export const now = () => dayjs().format(STORED_MOMENT)

/** The day with which some records are stamped, wherever their writer is. */
export const utcToday = () => new Date().toISOString().slice(0, 10)
