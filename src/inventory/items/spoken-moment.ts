import { readTimeStamp } from '@/kit/values/dates'

/** Formats a date and time like this: "24 Dec, 2026 : 02:05 PM". */
export const spokenMoment = (stored: unknown) => readTimeStamp(stored)?.format('DD MMM, YYYY : hh:mm A') ?? ''
