import { isBlank } from '@/kit/values/ids'
import { twoDecimals } from './figures'
import type { Typed } from './lift-entry'

/** How the tables of quotations and contracts write what is missing, and their figures. */

export const orDash = (value: unknown): unknown => value || '-'

/** "12,34,567.5"; what is held as text stands as it is. */
export function shownAmount(value: Typed): string {
  if (!value) return '-'
  return typeof value === 'number' ? value.toLocaleString('en-IN') : value
}

/** A percentage; one that has not been rounded would show all that a division leaves. */
export const shownPercent = (value: Typed): Typed =>
  typeof value === 'number' ? Number(twoDecimals(value)) : value

export const withDecimals = (value: Typed | undefined): string =>
  isBlank(value) ? '-' : twoDecimals(Number(value))
