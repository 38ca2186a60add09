import type { Id } from '../values/ids'

/** A record above others. */
export interface TreeNode<Row> {
  key: Id
  data: Row
  children: readonly TreeNode<Row>[]
}

/** A node as it stands in a table: how deep, and whether its children are shown below it. */
export interface TreeLine<Row> {
  node: TreeNode<Row>
  depth: number
  isOpen: boolean
  /** For `useLinesInView`: no line spans others. */
  span: 1
}

/** The lines that can be seen, from top to bottom. */
export function treeLines<Row>(
  nodes: readonly TreeNode<Row>[],
  isOpen: (node: TreeNode<Row>, depth: number) => boolean,
  depth = 0,
): TreeLine<Row>[] {
  return nodes.flatMap((node) => {
    const opened = node.children.length > 0 && isOpen(node, depth)
    const line: TreeLine<Row> = { node, depth, isOpen: opened, span: 1 }
    return opened ? [line, ...treeLines(node.children, isOpen, depth + 1)] : [line]
  })
}

/**
 * What is left of a tree by a search: the nodes found, with all that is below them, and those above. Of these, `above`
 * gets the keys: they have to be open for the others to be seen.
 */
export function foundNodes<Row>(
  nodes: readonly TreeNode<Row>[],
  holds: (row: Row) => boolean,
  above: Set<Id>,
): TreeNode<Row>[] {
  return nodes.flatMap((node) => {
    const children = foundNodes(node.children, holds, above)
    if (children.length) above.add(node.key)
    if (holds(node.data)) return [node]
    return children.length ? [{ ...node, children }] : []
  })
}
