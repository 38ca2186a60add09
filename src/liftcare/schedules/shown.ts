import { fixtwo_Values_amt, shortAmount } from '@/kit/values/amounts'
import { isBlank } from '@/kit/values/ids'
import { twoDecimals } from './figures'
import type { Typed } from './lift-entry'

// How the tables of quotations and contracts show numbers and missing values.

export const orDash = (value: unknown): unknown => value || '-'

/** Formats an amount. Amounts saved as text are shown unchanged. */
export const asHeld = (value: Typed) => (typeof value === 'number' ? shortAmount(value) : value)

export const shownAmount = (value: Typed) => (value ? asHeld(value) : '-')

/** Rounds a percentage to two decimals. Percentages saved as text stay unchanged. */
export const shownPercent = (value: Typed): Typed =>
  typeof value === 'number' ? Number(twoDecimals(value)) : value

export const withDecimals = (value: Typed | undefined): string =>
  isBlank(value) ? '-' : fixtwo_Values_amt(twoDecimals(Number(value)))
