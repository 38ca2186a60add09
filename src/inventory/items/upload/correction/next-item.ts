/** Returns the number of the previous or the next item. The first follows the last. */
export function nextItem(numbers: readonly string[], shown: string | null, step: 1 | -1): string | null {
  const place = shown === null ? -1 : numbers.indexOf(shown)
  const next = place < 0 && step < 0 ? -1 : place + step
  return numbers.at(next % numbers.length) ?? null
}
