import { isBlank } from './ids'

/** How screens write numbers. Halves are rounded up as written, so 1.005 gives 1.01. */

const writers = new Map<string, Intl.NumberFormat>()

/** Making one takes longer than all that it writes. Without a language the digits stand in one row. */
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

/** "1234567.50" */
export const fixtwo_Values = (value: unknown) => writer(2).format(read(value))

export const fixtwo = fixtwo_Values

/** The same for reading, "12,34,567.50", and without decimals while the screen's "ROUND OFF" switch is on. */
export const round_fixtwo_Values = (value: unknown, roundOff: boolean) =>
  writer(roundOff ? 0 : 2, 'en-IN').format(read(value))

/** An amount for reading: "12,34,567.50". All of them read so, but for those that follow below. */
export const fixtwo_Values_amt = (amount: unknown) => writer(2, 'en-IN').format(read(amount))

/** The same, but a text that is no number stands as it is. */
export const numbers_in_localString = (amount: unknown) =>
  Number.isNaN(Number(amount ?? 0)) ? String(amount) : fixtwo_Values_amt(amount)

/** The same where an amount can be missing: nothing stands for it then. */
export const amountIfAny = (amount: unknown) => (isBlank(amount) ? '' : numbers_in_localString(amount))

const upToThreeDecimals = new Intl.NumberFormat('en-IN', { maximumFractionDigits: 3 })

/** "12,34,567.5": instalments, and what receipts are laid on, have only the decimals that they need, three at most. */
export const shortAmount = (amount: unknown) => upToThreeDecimals.format(read(amount))

/** The same for figures that need not be money, such as numbers of orders: nothing for none, and texts as they stand. */
export const figureIfAny = (figure: unknown) =>
  isBlank(figure) || Number.isNaN(Number(figure)) ? String(figure ?? '') : shortAmount(figure)

/** "12,34,567": sums below instalments, and amounts of stock. */
export const wholeAmount = (amount: unknown) => writer(0, 'en-IN').format(read(amount) || 0)

export const UNITS = [
  { title: 'Whole Number', value: 'whole_number', divisor: 1, suffix: '' },
  { title: 'Thousands', value: 'thousands', divisor: 1000, suffix: ' K' },
  { title: 'Lakhs', value: 'lakhs', divisor: 100_000, suffix: ' L' },
  { title: 'Millions', value: 'millions', divisor: 1_000_000, suffix: ' M' },
  { title: 'Crore', value: 'crore', divisor: 10_000_000, suffix: ' Cr' },
] as const
export type Unit = (typeof UNITS)[number]['value']

/** Digits stand in twos behind the thousands, or always in threes. */
export const GROUPINGS = [
  { title: 'Lakhs', value: 'lakhs', locale: 'en-IN' },
  { title: 'Millions', value: 'millions', locale: 'en-US' },
] as const
export type Grouping = (typeof GROUPINGS)[number]['value']

/** How the reader of a report wants its amounts. */
export type Display = [decimals: number, unit: Unit, grouping: Grouping]

/** An amount of a report, as its reader wants it: "12.35 L". What is nothing or no number is "0", whatever is chosen. */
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

/** A ratio has no unit, and says little without its decimals: "0.18". */
export const formatRatio = (value: unknown, decimals = 0) => formatAmount(value, Math.max(2, decimals))

/** What cannot be reckoned counts as nothing: null, and what a division by zero gives. */
export const to_checkBy_null_conditions = (value: number | null): number =>
  value !== null && Number.isFinite(value) ? value : 0
