import { readTimeStamp } from '@/kit/values/dates'

/** "24 Dec, 2026 : 02:05 PM", as lists of items that wait for somebody tell when they have come. */
export const spokenMoment = (stored: unknown) => readTimeStamp(stored)?.format('DD MMM, YYYY : hh:mm A') ?? ''
