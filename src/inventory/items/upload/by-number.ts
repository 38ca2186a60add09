import type { BatchItem } from './batch-item'

/** More are not named one by one. */
const MOST_NAMES = 20

/** What is said of some items of a workbook, with their numbers there; nothing where there are none. */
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
