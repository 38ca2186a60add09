const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ'

/**
 * The number under which a rejected ticket goes on: ABC-15 becomes ABC-15-A, and that ABC-15-B. A number of three parts
 * is a copy already. Behind Z the letters begin again with a part of their own.
 */
export function copyNumber(number: string): string {
  const parts = number.split('-')
  const suffix = parts[2] ?? ''
  if (parts.length !== 3 || suffix === 'Z') return `${number}-A`
  const place = suffix.length === 1 ? LETTERS.indexOf(suffix) : -1
  return [parts[0], parts[1], LETTERS[place + 1]].join('-')
}
