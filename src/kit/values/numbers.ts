// Numbers as users type them. Text is read as a whole: "9a.5" is not 9, and "1200.5.5" is not 1200.

/** The limits of a number. The lowest value is 0, unless `least` or `negative` is given. */
export interface NumberLimits {
  least?: number
  most?: number
  /** The largest number of decimals. */
  decimals?: number
  negative?: boolean
}

const PLAIN = /^-?(\d+\.?\d*|\.\d+)$/
/** Grouped in lakhs or thousands: "5,00,000.50", "500,000". "1,5" does not match: it may mean 1.5. */
const GROUPED = /^-?(\d{1,2}(,\d\d)*,\d{3}|\d{1,3}(,\d{3})+)(\.\d*)?$/

/** The currency of an amount, and the "/-" after it: "₹ 1,500", "-₹5", "(5 €)", "Rs. 1,500/-", "INR 1,500". */
const CURRENCY = /^([-(]?)\s*(?:\p{Sc}|Rs\.?|INR)\s*|\s*(?:\p{Sc}|\/-)(?=\)?$)/giu

/**
 * Returns a number as text without currency, commas and leading zeros. In brackets, it is negative, as in
 * spreadsheets: "(1,500.00)". Text that is not a number is only trimmed.
 */
export function plainNumber(text: string): string {
  const trimmed = text.trim()
  const bare = trimmed.replace(CURRENCY, '$1').replace(/^\((.+)\)$/, '-$1')
  const plain = (GROUPED.test(bare) ? bare.replaceAll(',', '') : bare).replace(/^(-?\d+)\.$/, '$1')
  return PLAIN.test(plain) ? plain.replace(/^(-?)0+(?=\d)/, '$1') : trimmed
}

/** Returns a typed value as a number: null if it is blank, NaN if it is not a number. */
export function readNumber(value: unknown): number | null {
  if (typeof value === 'number') return value
  const text = plainNumber(String(value ?? ''))
  if (text === '') return null
  return PLAIN.test(text) ? Number(text) : NaN
}

/** Returns a percentage as a number: "96.40%" becomes "96.4". Keeps any other text. */
export function plainPercent(text: string): string {
  const value = readNumber(/^(.*\d)\s*%\s*$/.exec(text)?.[1])
  return Number.isFinite(value) ? String(value) : text
}

/**
 * Returns a message about the first entry that is not a number within these limits, or an empty string. With
 * `needed`, entries must not be blank either.
 */
export function firstFault(
  entries: Iterable<readonly [name: string, value: unknown]>,
  { needed, ...limits }: NumberLimits & { needed?: boolean } = {},
): string {
  for (const [name, value] of entries) {
    const fault = needed && readNumber(value) === null ? 'Enter a number' : numberFault(value, limits)
    if (fault) return `${name}: ${fault}`
  }
  return ''
}

/** Returns what is wrong with a typed number, or an empty string. A blank entry is valid. */
export function numberFault(value: unknown, { least, most, decimals, negative }: NumberLimits = {}): string {
  const number = readNumber(value)
  const from = least ?? (negative ? -Infinity : 0)
  if (number === null) return ''
  if (Number.isNaN(number)) return `Enter a number, such as ${decimals === 0 ? '12' : '1200.50'}`
  if (number < from) return `Not less than ${from}`
  if (most !== undefined && number > most) return `Not more than ${most}`
  const fraction = plainNumber(String(value)).split('.')[1] ?? ''
  if (decimals === undefined || !Number(fraction.slice(decimals))) return ''
  return decimals ? `At most ${decimals} decimals` : 'Enter a whole number'
}
