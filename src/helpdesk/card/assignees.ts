const LONGEST = 45

/** The assignees on a card; a text that is too long for it ends with three dots. */
export function assigneesText(names: readonly string[] | null | undefined): string {
  if (!names?.length) return 'Yet to Assign'
  const text = names.join(',')
  return text.length > LONGEST ? `${text.slice(0, 40)}...` : text
}
