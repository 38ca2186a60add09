/*
 * Turns trees of employees into box positions and SVG paths for the lines between them. All trees
 * hang under one invisible root, so that a single d3 layout keeps them apart; the root is dropped
 * afterwards. The layout is computed top-down, and the axes are swapped at the end for the angle
 * 'left'.
 */
import { hierarchy, tree } from 'd3-hierarchy'
import type { Branch, OrgNode } from './org-nodes'

export type Angle = 'left' | 'top'

interface Spot {
  node: OrgNode
  x: number
  y: number
  /** The number of direct reportees, even if they are collapsed. */
  reportees: number
}

export const NODE = { width: 260, height: 76 }
const GAP = { side: 16, level: 56 }

/** Positions the employees and their connecting lines. Collapsed branches take no space. */
export function layOut(trees: readonly Branch[], isOpen: (node: OrgNode) => boolean, angle: Angle) {
  const across = angle === 'top' ? NODE.width : NODE.height
  const along = angle === 'top' ? NODE.height : NODE.width
  const whole = hierarchy<Branch | { node: null; children: Branch[] }>(
    { node: null, children: [...trees] },
    ({ node, children }) => (node === null || isOpen(node) ? children : []),
  )
  tree<typeof whole.data>()
    .nodeSize([across + GAP.side, along + GAP.level])
    .separation(() => 1)(whole)

  const placed = whole.descendants().filter(({ data }) => data.node !== null)
  // d3 puts the root at x 0, so boxes left of it are negative. Two single boxes at 'top' get -138
  // and 138, which become 0 and 276.
  const first = Math.min(0, ...placed.map(({ x }) => x!))
  const spotOf = ({ x, y }: { x?: number; y?: number }) => {
    // Removes the level of the invisible root: at 'top', the first visible level moves from 132 to
    // 0.
    const [side, level] = [x! - first, y! - along - GAP.level]
    return angle === 'top' ? { x: side, y: level } : { x: level, y: side }
  }

  const spots: Spot[] = placed.map((item) => ({
    node: item.data.node!,
    reportees: item.data.children.length,
    ...spotOf(item),
  }))
  // The top of each tree has only the invisible root as parent, so it gets no line.
  const lines = placed
    .filter(({ parent }) => parent?.data.node)
    .map((item) => lineBetween(spotOf(item.parent!), spotOf(item), angle))
  return {
    spots,
    lines,
    width: Math.max(0, ...spots.map(({ x }) => x)) + NODE.width,
    height: Math.max(0, ...spots.map(({ y }) => y)) + NODE.height,
  }
}

type Point = { x: number; y: number }
function lineBetween(head: Point, reportee: Point, angle: Angle): string {
  if (angle === 'top') {
    // The line turns halfway through the gap: between 76 and 132, that is 104.
    const bend = reportee.y - GAP.level / 2
    return `M${head.x + NODE.width / 2} ${head.y + NODE.height}V${bend}H${reportee.x + NODE.width / 2}V${reportee.y}`
  }
  const bend = reportee.x - GAP.level / 2
  return `M${head.x + NODE.width} ${head.y + NODE.height / 2}H${bend}V${reportee.y + NODE.height / 2}H${reportee.x}`
}
