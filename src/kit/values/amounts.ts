import { isBlank } from './ids'

// Number formats of the whole client. Halves are rounded up as written, so 1.005 becomes 1.01.

const writers = new Map<string, Intl.NumberFormat>()

/**
 * Returns a formatter from the cache, because creating one takes longer than using it. Without `grouping` the
 * digits are not grouped.
 */
function writer(decimals: number, grouping?: string) {
  const key = `${decimals} ${grouping}`
  const known = writers.get(key)
  if (known) return known
  const made = new Intl.NumberFormat(grouping ?? 'en-IN', {
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
    useGrouping: grouping !== undefined,
    signDisplay: 'negative',
  })
  writers.set(key, made)
  return made
}

const read = (value: unknown) => (value ? Number.parseFloat(String(value)) : 0)

/** Formats a number without commas: "1234567.50". */
export const fixtwo_Values = (value: unknown) => writer(2).format(read(value))

export const fixtwo = fixtwo_Values

/** Formats a number: "12,34,567.50". Leaves out the decimals if the user has turned on "ROUND OFF". */
export const round_fixtwo_Values = (value: unknown, roundOff: boolean) =>
  writer(roundOff ? 0 : 2, 'en-IN').format(read(value))

/** Formats an amount: "12,34,567.50". This is the usual format; the functions below are for exceptions. */
export const fixtwo_Values_amt = (amount: unknown) => writer(2, 'en-IN').format(read(amount))

/** Formats an amount, but returns text that is not a number as it is. */
export const numbers_in_localString = (amount: unknown) =>
  Number.isNaN(Number(amount ?? 0)) ? String(amount) : fixtwo_Values_amt(amount)

/** Formats an amount, or returns an empty string if it is missing. */
export const amountIfAny = (amount: unknown) => (isBlank(amount) ? '' : numbers_in_localString(amount))

const upToThreeDecimals = new Intl.NumberFormat('en-IN', { maximumFractionDigits: 3 })

/** Formats an amount with up to three decimals, as needed: "12,34,567.5". For instalments and receipts. */
export const shortAmount = (amount: unknown) => upToThreeDecimals.format(read(amount))

/**
 * Formats a number that need not be an amount, such as a number of orders. Missing values are empty, and text
 * stays as it is.
 */
export const figureIfAny = (figure: unknown) =>
  isBlank(figure) || Number.isNaN(Number(figure)) ? String(figure ?? '') : shortAmount(figure)

/** Formats an amount without decimals: "12,34,567". */
export const wholeAmount = (amount: unknown) => writer(0, 'en-IN').format(read(amount) || 0)

export const UNITS = [
  { title: 'Whole Number', value: 'whole_number', divisor: 1, suffix: '' },
  { title: 'Thousands', value: 'thousands', divisor: 1000, suffix: ' K' },
  { title: 'Lakhs', value: 'lakhs', divisor: 100_000, suffix: ' L' },
  { title: 'Millions', value: 'millions', divisor: 1_000_000, suffix: ' M' },
  { title: 'Crore', value: 'crore', divisor: 10_000_000, suffix: ' Cr' },
] as const
export type Unit = (typeof UNITS)[number]['value']

/** How digits are grouped: "12,34,567" or "1,234,567". */
export const GROUPINGS = [
  { title: 'Lakhs', value: 'lakhs', locale: 'en-IN' },
  { title: 'Millions', value: 'millions', locale: 'en-US' },
] as const
export type Grouping = (typeof GROUPINGS)[number]['value']

/** How the user wants to see the amounts of a report. */
export type Display = [decimals: number, unit: Unit, grouping: Grouping]

/**
 * Formats an amount in a report as the user has chosen: "12.35 L". Zero, and anything that is not a number,
 * is "0".
 */
export function formatAmount(
  value: unknown,
  decimals = 0,
  unit: Unit = 'whole_number',
  grouping: Grouping = 'lakhs',
): string {
  const number = Number(value)
  if (!number) return '0'
  const { divisor, suffix } = UNITS.find((one) => one.value === unit)!
  const { locale } = GROUPINGS.find((one) => one.value === grouping)!
  return writer(decimals, locale).format(number / divisor) + suffix
}

/** Formats a ratio: "0.18". It has no unit, and at least two decimals. */
export const formatRatio = (value: unknown, decimals = 0) => formatAmount(value, Math.max(2, decimals))

/** Returns the value, or 0 for null and for the result of a division by zero. */
export const to_checkBy_null_conditions = (value: number | null): number =>
  value !== null && Number.isFinite(value) ? value : 0
