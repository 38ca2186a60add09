import type { MenuItem } from './menu-filter'

/**
 * Returns the path of the menu item for a page: its own, the one that its path continues, or one with the
 * same screen code. If several have that code, the most similar path wins, then the item open `before`.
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

/** Rates how similar a path is to that of the page. A path that the page continues is rated highest. */
const likeness = (path: string, page: string) =>
  page.startsWith(path) ? page.length + path.length : commonLength(path, page)

function commonLength(one: string, other: string): number {
  let length = 0
  while (length < one.length && one[length] === other[length]) length++
  return length
}

/**
 * Returns the share of a path's words that the page contains, too. For "/incentive_policy" and the page
 * "/set_incentive", that is 0.5.
 */
function sharedWords(path: string, page: string): number {
  const words = path.split(/[/_]/).filter(Boolean)
  return words.filter((word) => page.includes(word)).length / words.length
}

/**
 * Returns the groups around an item, from the outside in. Each is identified by the names that lead to it.
 */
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
