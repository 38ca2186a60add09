import type { BatchItem } from './batch-item'

/** The most items that a message lists one by one. */
const MOST_NAMES = 20

/** Returns a message that lists some items by their numbers in the workbook. Empty if there are none. */
export function byNumber(
  what: string,
  items: readonly Pick<BatchItem, 'sno'>[],
  most = MOST_NAMES,
): string[] {
  if (!items.length) return []
  const named = items.slice(0, most).map(({ sno }) => sno)
  const others = items.length - named.length
  return [`${what}: Sno ${named.join(', ')}${others ? ` and ${others} more` : ''}.`]
}
