/**
 * Converts an amount to hundredths, because sums of binary fractions drift. Returns 0 for anything that is
 * not a number.
 */
export function hundredths(value: unknown): number {
  const amount = Number(value)
  if (!Number.isFinite(amount)) return 0
  // Most amounts have no more than two decimals, and thousands of them are added up at each key press.
  const nearest = Math.round(amount * 100)
  if (Math.abs(amount * 100 - nearest) < 1e-6) return nearest
  // Moving the decimal point in the text keeps 1.005 from being rounded down.
  const moved = Number(`${Math.abs(amount)}e2`)
  return Math.sign(amount) * Math.round(Number.isNaN(moved) ? Math.abs(amount) * 100 : moved)
}

/** The number of decimals that are counted. */
const PLACES = 20

/** Returns the amount times 10 to the power of `PLACES`, as a whole number. */
function exactly(amount: number): bigint {
  const [digits, exponent] = amount.toExponential().split('e') as [string, string]
  const [whole, fraction = ''] = digits.split('.') as [string, string?]
  const shift = PLACES + Number(exponent) - fraction.length
  const units = BigInt(whole + fraction)
  return shift < 0 ? units / 10n ** BigInt(-shift) : units * 10n ** BigInt(shift)
}

/** Returns the exact sum, rounded once. Halves are rounded up as written. */
export function sumOf(amounts: Iterable<unknown>, decimals = 2): number {
  let inHundredths = 0
  let finer = 0n
  for (const value of amounts) {
    const amount = Number(value)
    if (!Number.isFinite(amount)) continue
    const nearest = Math.round(amount * 100)
    if (nearest / 100 === amount) inHundredths += nearest
    else finer += exactly(amount)
  }
  if (!finer && decimals >= 2) return inHundredths / 100
  const sum = BigInt(inHundredths) * 10n ** BigInt(PLACES - 2) + finer
  const step = 10n ** BigInt(PLACES - decimals)
  const rounded = ((sum < 0n ? -sum : sum) + step / 2n) / step
  return (sum < 0n ? -1 : 1) * Number(`${rounded}e-${decimals}`)
}

/** Returns a percentage of an amount, with two decimals. Only the result is rounded, not the percentage. */
export const percentOf = (amount: unknown, percent: unknown): number =>
  hundredths(((Number(amount) * Number(percent)) / 100).toPrecision(14)) / 100
