import type { Typed } from './lift-entry'

/** What was typed, as a number; nothing is 0. */
export const numberOf = (typed: Typed | undefined): number => Number(typed) || 0

/** Prices count without what stands behind their point. */
export const wholePart = (typed: Typed | undefined): number => Math.trunc(numberOf(typed))

/**
 * Two decimals of the exact value: 1.005 gives 1.00. Stored quotations were reckoned so, and a bill must not differ from
 * its quotation by a hundredth.
 */
export const twoDecimals = (value: number): string => value.toFixed(2)
