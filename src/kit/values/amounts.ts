/** How screens write numbers. Halves are rounded up as written, so 1.005 gives 1.01. */

const writer = (decimals: number, useGrouping = false) =>
  new Intl.NumberFormat('en-IN', {
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
    useGrouping,
    signDisplay: 'negative',
  })

const twoDecimals = writer(2)
const wholeNumber = writer(0)
const groupedAmount = writer(2, true)

const upToThreeDecimals = new Intl.NumberFormat('en-IN', { maximumFractionDigits: 3 })

const read = (value: unknown) => (value ? Number.parseFloat(String(value)) : 0)

export const fixtwo_Values = (value: unknown) => twoDecimals.format(read(value))

export const fixtwo = fixtwo_Values

/** An amount for reading, its digits grouped as in 12,34,567.00. */
export const fixtwo_Values_amt = (amount: unknown) => groupedAmount.format(read(amount))

/** The same with only the decimals that it has, three at most. */
export const shortAmount = (amount: unknown) => upToThreeDecimals.format(read(amount))

/** Two decimals, or none while the screen's "ROUND OFF" switch is on. */
export const round_fixtwo_Values = (value: unknown, roundOff: boolean) =>
  (roundOff ? wholeNumber : twoDecimals).format(read(value))

/** What cannot be reckoned counts as nothing: null, and what a division by zero gives. */
export const to_checkBy_null_conditions = (value: number | null): number =>
  value !== null && Number.isFinite(value) ? value : 0
