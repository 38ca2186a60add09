export interface TreeNode {
  id: string
  /** May have several lines. */
  name: string
  /** The id of the node above. */
  parent?: string
  /** Left out where it follows from the nodes below, or is not known. */
  value?: number
  color?: string
}

export interface TreeLevels {
  /** The nodes below one of them; those on top when none is given. */
  below(id?: string): readonly TreeNode[]
  get(id: string): TreeNode | undefined
  /** The value of a node, or the sum of those below it. */
  valueOf(node: TreeNode): number | undefined
}

/** Sorts nodes by the one above. Where that is missing they stand on top, so that nothing disappears. */
export function treeLevels(nodes: readonly TreeNode[]): TreeLevels {
  const known = new Map<string, TreeNode>()
  const under = new Map<string | undefined, TreeNode[]>()
  for (const node of nodes) known.set(node.id, node)
  for (const node of nodes) {
    const above = node.parent !== undefined && node.parent !== node.id && known.has(node.parent)
    const place = above ? node.parent : undefined
    const siblings = under.get(place)
    if (siblings) siblings.push(node)
    else under.set(place, [node])
  }

  const below = (id?: string) => under.get(id) ?? []
  function valueOf(node: TreeNode): number | undefined {
    if (node.value !== undefined) return node.value
    const values = below(node.id).flatMap((part) => (part === node ? [] : (valueOf(part) ?? [])))
    return values.length ? values.reduce((sum, value) => sum + value, 0) : undefined
  }
  return { below, get: (id) => known.get(id), valueOf }
}
