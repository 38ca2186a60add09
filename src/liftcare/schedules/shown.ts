import { fixtwo_Values_amt, shortAmount } from '@/kit/values/amounts'
import { isBlank } from '@/kit/values/ids'
import { twoDecimals } from './figures'
import type { Typed } from './lift-entry'

/** How the tables of quotations and contracts write what is missing, and their figures. */

export const orDash = (value: unknown): unknown => value || '-'

/** An amount that is held as text stands as it is. */
export const asHeld = (value: Typed) => (typeof value === 'number' ? shortAmount(value) : value)

export const shownAmount = (value: Typed) => (value ? asHeld(value) : '-')

/** A percentage; one that has not been rounded would show all that a division leaves. */
export const shownPercent = (value: Typed): Typed =>
  typeof value === 'number' ? Number(twoDecimals(value)) : value

export const withDecimals = (value: Typed | undefined): string =>
  isBlank(value) ? '-' : fixtwo_Values_amt(twoDecimals(Number(value)))
