/** Amounts are reckoned as they are written: sums of binary fractions drift. What reads as no number counts as nothing. */
export function hundredths(value: unknown): number {
  const amount = Number(value)
  if (!Number.isFinite(amount)) return 0
  // Most amounts have two decimals at the most; thousands of them are added up on a key press.
  const nearest = Math.round(amount * 100)
  if (Math.abs(amount * 100 - nearest) < 1e-6) return nearest
  // Moving the point in the text keeps 1.005 from falling below its half.
  const moved = Number(`${Math.abs(amount)}e2`)
  return Math.sign(amount) * Math.round(Number.isNaN(moved) ? Math.abs(amount) * 100 : moved)
}

/** Finer parts than these do not count. */
const PLACES = 20

/** All decimals of an amount, as a whole number. */
function exactly(amount: number): bigint {
  const [digits, exponent] = amount.toExponential().split('e') as [string, string]
  const [whole, fraction = ''] = digits.split('.') as [string, string?]
  const shift = PLACES + Number(exponent) - fraction.length
  const units = BigInt(whole + fraction)
  return shift < 0 ? units / 10n ** BigInt(-shift) : units * 10n ** BigInt(shift)
}

/** Adds exactly and rounds once, halves up as written. */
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

/** A share of an amount, with two decimals. Only the result is rounded: a third is 33.333 %, not 33.33 %. */
export const percentOf = (amount: unknown, percent: unknown): number =>
  hundredths(((Number(amount) * Number(percent)) / 100).toPrecision(14)) / 100
