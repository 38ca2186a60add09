/** How statements and their reports write amounts. */

const plain = new Intl.NumberFormat('en-IN', { maximumFractionDigits: 2, signDisplay: 'negative' })

/** "12,34,567.5": whole amounts without decimals, what is empty as 0, and a text that is no number as it stands. */
export function numbers_in_localString(amount: unknown): string {
  const number = Number(amount ?? 0)
  return Number.isNaN(number) ? String(amount) : plain.format(number)
}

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

/** An amount of a report: "12.35 L". What is nothing or no number is "0", whatever is chosen. */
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
  return writer(locale, decimals).format(number / divisor) + suffix
}

/** A ratio has no unit, and says little without its decimals: "0.18". */
export const formatRatio = (value: unknown, decimals = 0) => formatAmount(value, Math.max(2, decimals))

const writers = new Map<string, Intl.NumberFormat>()

/** Making one takes longer than all that it writes. */
function writer(locale: string, decimals: number) {
  const key = `${locale} ${decimals}`
  const known = writers.get(key)
  if (known) return known
  const made = new Intl.NumberFormat(locale, {
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
    signDisplay: 'negative',
  })
  writers.set(key, made)
  return made
}
