/**
 * Returns the pages with a button: the first, the last and those around the current one, or all if they fit.
 */
export function pageButtons(open: number, last: number, most: number): number[] {
  const count = Math.min(last, most)
  const inner = count - 2
  const start = Math.max(2, Math.min(open - Math.floor(inner / 2), last - inner))
  return Array.from({ length: count }, (_, place) => {
    if (place === 0) return 1
    return place === count - 1 ? last : start + place - 1
  })
}
