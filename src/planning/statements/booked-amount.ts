import { plainNumber, readNumber } from '@/kit/values/numbers'

const isAmount = (text: string) => Number.isFinite(readNumber(text) ?? NaN)

/** Converts an amount as accountants write it: "(2,500.00)" is negative, "-" is 0. Keeps any other text. */
export function bookedAmount(text: string): string {
  if (isAmount(text)) return text
  const bare = text.replace(/\s*\p{Sc}\s*/u, '').trim()
  if (bare === '-') return '0'
  const amount = plainNumber(bare.replace(/^\((.+)\)$/, '-$1'))
  return isAmount(amount) ? amount : text
}
