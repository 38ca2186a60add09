/** Copies one field of a line into every line below it. Each line gets its own copy of a list. */
export function copyDown<Line extends object>(lines: readonly Line[], from: number, field: keyof Line) {
  const source = lines[from]
  if (!source) return
  for (const line of lines.slice(from + 1)) {
    const value = source[field]
    line[field] = (Array.isArray(value) ? [...value] : value) as Line[keyof Line]
  }
}
