/** Amounts are reckoned in hundredths: sums of fractions drift. What reads as no number counts as nothing. */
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

export const sumOf = (amounts: Iterable<unknown>): number => {
  let sum = 0
  for (const amount of amounts) sum += hundredths(amount)
  return sum / 100
}

/** A share of an amount, with two decimals. Only the result is rounded: a third is 33.333 %, not 33.33 %. */
export const percentOf = (amount: unknown, percent: unknown): number =>
  hundredths(((Number(amount) * Number(percent)) / 100).toPrecision(14)) / 100
