/*
 * Checks `treeLines` and `foundNodes` against one small tree, comparing the visible lines as keys
 * with one dash per level.
 */
import { expect, test } from 'vitest'
import type { Id } from '../values/ids'
import { foundNodes, treeLines, type TreeNode } from './tree'

const node = (key: string, ...children: TreeNode<string>[]): TreeNode<string> => ({
  key,
  data: key,
  children,
})
const tree = [node('Okhla', node('Hall A', node('Rack', node('Rack 1')), node('Drums'))), node('Guindy')]

const shown = (nodes: TreeNode<string>[], isOpen: (node: TreeNode<string>, depth: number) => boolean) =>
  treeLines(nodes, isOpen).map(({ node, depth }) => `${'-'.repeat(depth)}${node.key}`)

test('shows the children of open nodes', () => {
  expect(shown(tree, (_, depth) => depth === 0)).toEqual(['Okhla', '-Hall A', 'Guindy'])
})

test('keeps the nodes that a search finds, everything below them and their parents', () => {
  // `foundNodes` has to fill `above` before the first list reads it. The second list opens every
  // node to reveal all that was kept.
  const search = (text: string) => {
    const above = new Set<Id>()
    const found = foundNodes(tree, (name) => name.includes(text), above)
    return [shown(found, ({ key }) => above.has(key)), shown(found, () => true)]
  }
  expect(search('Rack 1')[0]).toEqual(['Okhla', '-Hall A', '--Rack', '---Rack 1'])
  // "Hall A" matches but nothing below it does, so its key is not in `above` and the first list
  // leaves it closed.
  expect(search('Hall')).toEqual([
    ['Okhla', '-Hall A'],
    ['Okhla', '-Hall A', '--Rack', '---Rack 1', '--Drums'],
  ])
  expect(search('Attic')).toEqual([[], []])
})
