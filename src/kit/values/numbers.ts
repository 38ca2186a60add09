/** Numbers as people type and paste them. A text counts as a whole: "9a.5" is no 9, and "1200.5.5" no 1200. */

/** What a number may be; without `negative` it starts at 0. */
export interface NumberLimits {
  least?: number
  most?: number
  /** How many decimals it has at the most. */
  decimals?: number
  negative?: boolean
}

const PLAIN = /^-?(\d+\.?\d*|\.\d+)$/
/** In lakhs or in thousands: "5,00,000.50", "500,000". "1,5" may mean one and a half, and is neither. */
const GROUPED = /^-?(\d{1,2}(,\d\d)*,\d{3}|\d{1,3}(,\d{3})+)(\.\d*)?$/

/**
 * A number as it is stored where texts are: without its commas, and without the 0 behind which it was typed. What is no
 * number stays as it is typed.
 */
export function plainNumber(text: string): string {
  const trimmed = text.trim()
  const plain = (GROUPED.test(trimmed) ? trimmed.replaceAll(',', '') : trimmed).replace(/^(-?\d+)\.$/, '$1')
  return PLAIN.test(plain) ? plain.replace(/^(-?)0+(?=\d)/, '$1') : plain
}

/** The number that a text says: null when it is blank, NaN when it says none. */
export function readNumber(value: unknown): number | null {
  if (typeof value === 'number') return value
  const text = plainNumber(String(value ?? ''))
  if (text === '') return null
  return PLAIN.test(text) ? Number(text) : NaN
}

/**
 * The first of several named entries that is no number within these limits, in words for its user. With `needed` a blank
 * one is at fault too.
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

/** What is wrong with a typed number, in words for its user; empty when nothing is. A blank one has no fault. */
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
