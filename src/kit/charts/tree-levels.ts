export interface TreeNode {
  id: string
  /** May contain line breaks. */
  name: string
  /** The id of the parent node. */
  parent?: string
  /** Left out if it is unknown, or is the sum of the nodes below. */
  value?: number
  color?: string
}

export interface TreeLevels {
  /** Returns the children of a node, or the top level if no id is given. */
  below(id?: string): readonly TreeNode[]
  get(id: string): TreeNode | undefined
  /** Returns the node's own value, or else the sum of the nodes below it. */
  valueOf(node: TreeNode): number | undefined
}

/**
 * Groups nodes by their parent. Nodes whose parent is missing move to the top level, so that none is lost.
 */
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
