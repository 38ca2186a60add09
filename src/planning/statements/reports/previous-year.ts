/** Returns the year before the chosen one, or 0 if there is none. The years can be in any order. */
export function previousYear(labels: readonly string[], chosen: string): string | 0 {
  const rising = [...labels].sort()
  return rising[rising.indexOf(chosen) - 1] ?? 0
}
