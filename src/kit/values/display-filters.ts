import { dayjs, PICKER_DATE, readTimeStamp } from './dates'

// Formatters for display. Dates that cannot be read become an empty string.

const WITH_ZONE = /T.*(?:Z|[+-]\d\d:?\d\d)$/i

/** Formats a date from the server. A time with a time zone becomes the local date. */
export function formatDate(value: unknown): string {
  const text = String(value ?? '')
  const date = WITH_ZONE.test(text) ? dayjs(text) : readTimeStamp(text)
  return date?.isValid() ? date.format(PICKER_DATE) : ''
}

export const timestamp_to_date = (value: unknown) => stamp(value, PICKER_DATE)

export const formatTimeStamp = (value: unknown) => stamp(value, 'DD-MM-YYYY hh:mm A')

export const formatCardView = (value: unknown) => stamp(value, 'DD MMM YYYY')

const stamp = (value: unknown, pattern: string) => readTimeStamp(value)?.format(pattern) ?? ''

/** Adds a comma before every group of three digits, even after the decimal point. */
export const numberWithCommas = (value: unknown) => String(value ?? '').replace(/\B(?=(\d{3})+(?!\d))/g, ',')

export function capitalize(value: unknown): string {
  const text = String(value || '')
  return text.charAt(0).toUpperCase() + text.slice(1)
}

export const dashIfNull = <Value>(value: Value) => value ?? '-'
