import type { MenuItem } from './menu-filter'

/** Names of the groups that lead to the item of a page, so that the open page shows in the menu. */
export function groupsAround(items: MenuItem[], path: string, trail = ''): string[] {
  for (const item of items) {
    const name = trail ? `${trail}/${item.name}` : item.name
    if (!item.children) {
      if (item.to === path) return [trail].filter(Boolean)
      continue
    }
    const inside = groupsAround(item.children, path, name)
    if (inside.length) return trail ? [trail, ...inside] : inside
  }
  return []
}
