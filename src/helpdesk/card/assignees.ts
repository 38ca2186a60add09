const LONGEST = 45

/** Returns the names of the assignees for a card. A long list of names is cut off. */
export function assigneesText(names: readonly string[] | null | undefined): string {
  if (!names?.length) return 'Yet to Assign'
  const text = names.join(',')
  return text.length > LONGEST ? `${text.slice(0, 40)}...` : text
}
