const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ'

/**
 * Returns the number for the copy of a rejected ticket: ABC-15 becomes ABC-15-A, then ABC-15-B. After Z,
 * another part is added: ABC-15-Z-A.
 */
export function copyNumber(number: string): string {
  const parts = number.split('-')
  const suffix = parts[2] ?? ''
  if (parts.length !== 3 || suffix === 'Z') return `${number}-A`
  const place = suffix.length === 1 ? LETTERS.indexOf(suffix) : -1
  return [parts[0], parts[1], LETTERS[place + 1]].join('-')
}
