import type { Id } from '../values/ids'

/** A record with its children. */
export interface TreeNode<Row> {
  key: Id
  data: Row
  children: readonly TreeNode<Row>[]
}

/** A node as a line of a table, with its depth and whether its children are shown. */
export interface TreeLine<Row> {
  node: TreeNode<Row>
  depth: number
  isOpen: boolean
  /** Required by `useLinesInView`: no line spans others. */
  span: 1
}

/** Returns the visible lines from top to bottom. */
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
 * Returns what a search leaves of a tree: the matching nodes with everything below them, and their parents.
 * Adds the keys of the parents to `above`, because they have to be open to show the matches.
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
