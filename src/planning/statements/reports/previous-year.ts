/** The year before the chosen one, whatever order the years come in; 0 when there is none. */
export function previousYear(labels: readonly string[], chosen: string): string | 0 {
  const rising = [...labels].sort()
  return rising[rising.indexOf(chosen) - 1] ?? 0
}
