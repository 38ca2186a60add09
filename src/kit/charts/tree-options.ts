import type { EChartsCoreOption } from 'echarts/core'
import { TEXT_ONLY } from './series-options'
import { widthOfWidest } from './text-width'
import type { TreeNode } from './tree-levels'

interface Area {
  node: TreeNode
  value?: number
  color?: string
}

const SIZE = 14
/** The distance of a label from the edges of its area. */
const PADDING = 5

/** Returns a font size at which no word or number is broken, or 0 if it would be too small to read. */
function sizeOfLabel(text: string, width: number): number {
  const widest = widthOfWidest(text.split(/\s/), `bold ${SIZE}px`)
  const fitting = Math.floor((SIZE * (width - 2 * PADDING)) / widest)
  return fitting < 8 ? 0 : Math.min(SIZE, fitting)
}

/** Returns the options of a tree map that shows one level of nodes. */
export function treeOptions(areas: readonly Area[], suffix: string): EChartsCoreOption {
  // If no node has a value, all areas get the same size and still show their names.
  const isSized = areas.some(({ value }) => value)
  return {
    tooltip: {
      ...TEXT_ONLY,
      formatter: ({ data }: { data?: { name: string; known?: number } }) =>
        data?.known === undefined ? (data?.name ?? '') : `${data.name}\n${data.known}${suffix}`,
    },
    series: [
      {
        type: 'treemap',
        left: 0,
        right: 0,
        top: 0,
        bottom: 0,
        roam: false,
        nodeClick: false,
        breadcrumb: { show: false },
        label: {
          color: '#1A2433',
          fontSize: SIZE,
          fontWeight: 'bold',
          lineHeight: 20,
          padding: PADDING,
          overflow: 'break',
        },
        labelLayout: ({ text, rect }: { text?: string; rect: { width: number } }) => ({
          fontSize: sizeOfLabel(text ?? '', rect.width),
        }),
        itemStyle: { borderColor: '#FFFFFF', borderWidth: 1, gapWidth: 1 },
        data: areas.map(({ node, value, color }) => ({
          id: node.id,
          name: node.name || 'Without a name',
          value: isSized ? value : 1,
          known: value,
          itemStyle: { color: color ?? '#B8D0F5' },
        })),
      },
    ],
  }
}
