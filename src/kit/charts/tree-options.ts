import type { EChartsCoreOption } from 'echarts/core'
import { TEXT_ONLY } from './series-options'
import type { TreeNode } from './tree-levels'

interface Area {
  node: TreeNode
  value?: number
  color?: string
}

/** The nodes of one level side by side. */
export function treeOptions(areas: readonly Area[], suffix: string): EChartsCoreOption {
  // Without any value there are still names to show, all of one size.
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
        ...{ left: 0, right: 0, top: 0, bottom: 0 },
        roam: false,
        nodeClick: false,
        breadcrumb: { show: false },
        label: { color: '#1A2433', fontSize: 14, fontWeight: 'bold', lineHeight: 20, overflow: 'truncate' },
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
