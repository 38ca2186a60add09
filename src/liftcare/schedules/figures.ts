import type { Typed } from './lift-entry'

/** Returns an entry as a number; 0 if it is empty or not a number. */
export const numberOf = (typed: Typed | undefined): number => Number(typed) || 0

/** Returns the number without its decimals. */
export const wholePart = (typed: Typed | undefined): number => Math.trunc(numberOf(typed))

/**
 * Rounds the exact binary value to two decimals, so 1.005 gives 1.00. Saved quotations were calculated this
 * way, and a bill must match its quotation to the last decimal.
 */
export const twoDecimals = (value: number): string => value.toFixed(2)

/** Calculates the agreed tax rate from the totals, for a tax that has been changed or inactivated since. */
export const agreedTaxRate = (basicValue: number, total: number): number =>
  basicValue ? numberOf(((total / basicValue - 1) * 100).toFixed(2)) : 0
