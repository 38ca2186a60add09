/** The letters that stand for a person: first and last name, or what there is. */
export function initials(name: string): string {
  const names = name.trim().split(/\s+/)
  const letters = [names[0], names.length > 1 ? names.at(-1) : ''].map(
    (part) => Array.from(part ?? '')[0] ?? '',
  )
  return letters.join('').toUpperCase()
}
