import type { EChartsCoreOption } from 'echarts/core'
import { TEXT_ONLY } from './series-options'
import type { TreeNode } from './tree-levels'

interface Area {
  node: TreeNode
  value?: number
  color?: string
}

const SIZE = 14

/** Returns a font size at which no number in the label is broken: part of a number would be misleading. */
function sizeOfLabel(text: string, width: number): number {
  const longest = Math.max(1, ...(text.match(/[\d.,]+/g) ?? []).map(({ length }) => length))
  const fitting = Math.floor(width / longest / 0.62)
  // Hides a label that would be too small to read.
  return fitting < 8 ? 1 : Math.min(SIZE, fitting)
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
        label: { color: '#1A2433', fontSize: SIZE, fontWeight: 'bold', lineHeight: 20, overflow: 'break' },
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
