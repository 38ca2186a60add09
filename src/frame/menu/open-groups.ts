import type { MenuItem } from './menu-filter'

/**
 * The item to which a page belongs: its own, the one whose path it goes on from, or the one under the same screen right;
 * where several share the right, the one whose path is most like the page's, or from which the page was opened.
 */
export function itemOfPage(
  items: MenuItem[],
  page: string,
  code?: string,
  before?: string,
): string | undefined {
  const links = linksIn(items)
  if (links.some(({ to }) => to === page)) return page
  const above = links.find(({ to }) => page.startsWith(`${to}/`))
  if (above) return above.to
  const related = links
    .filter((link) => code && link.screen_codeflag?.includes(code))
    .map(({ to }) => to ?? '')
  const byLikeness = (one: string, other: string) =>
    likeness(other, page) - likeness(one, page) ||
    Number(other === before) - Number(one === before) ||
    sharedWords(other, page) - sharedWords(one, page)
  return related.sort(byLikeness)[0]
}

const linksIn = (items: MenuItem[]): MenuItem[] =>
  items.flatMap((item) => (item.children ? linksIn(item.children) : item))

/** A path that the page's goes on from is more like it than one that has gone elsewhere. */
const likeness = (path: string, page: string) =>
  page.startsWith(path) ? page.length + path.length : commonLength(path, page)

function commonLength(one: string, other: string): number {
  let length = 0
  while (length < one.length && one[length] === other[length]) length++
  return length
}

/** How much of a path the page's has too, of 1: a half of "/incentive_policy" for "/set_incentive". */
function sharedWords(path: string, page: string): number {
  const words = path.split(/[/_]/).filter(Boolean)
  return words.filter((word) => page.includes(word)).length / words.length
}

/** The groups that lead to an item, told by the names on the way. */
export function groupsAround(items: MenuItem[], to: string | undefined, trail = ''): string[] {
  for (const item of items) {
    if (!item.children) {
      if (item.to === to && trail) return [trail]
      continue
    }
    const inside = groupsAround(item.children, to, trail ? `${trail}/${item.name}` : item.name)
    if (inside.length) return trail ? [trail, ...inside] : inside
  }
  return []
}
