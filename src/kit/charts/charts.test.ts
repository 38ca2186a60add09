/*
 * Checks how raw values become what a chart shows, partly on plain data and partly on drawn
 * charts. The two tree tests share one list of nodes, which is first grouped by `treeLevels` alone
 * and then clicked through in a mounted `TreeMap`. The series tests build real options and then
 * draw them or hand them to `spokenValues`, so a change in the shape of the options shows up here
 * too.
 */
import { expect, test } from 'vitest'
import { mount } from '../../../test/mount'
import { axesOptions } from './axes-options'
import { draw } from './chart-library'
import { seriesOptions } from './series-options'
import { spokenValues } from './spoken-values'
import TreeMap from './TreeMap.vue'
import { treeLevels } from './tree-levels'

/**
 * `a` has a value as well as a child, `b` has only children, the parent of `f` does not exist, and
 * `g` names itself as its parent.
 */
const nodes = [
  { id: 'a', name: 'Rings\nin gold', value: 60 },
  { id: 'b', name: '<b>Chains</b>' },
  { id: 'c', name: 'Aurum', parent: 'a', value: 5 },
  { id: 'd', name: 'Bridal', parent: 'b', value: 3 },
  { id: 'e', name: 'Solite', parent: 'b', value: 4 },
  { id: 'f', name: 'Lost', parent: 'gone', value: 1 },
  { id: 'g', name: 'Own parent', parent: 'g', value: 1 },
]

test('keeps every node of a tree, and adds up the nodes below one without a value', () => {
  const tree = treeLevels(nodes)
  const names = (id?: string) => tree.below(id).map(({ id }) => id)
  expect([names(), names('a'), names('b')]).toEqual([['a', 'b', 'f', 'g'], ['c'], ['d', 'e']])
  // A node's own value wins, so the 5 of its child is not added to the 60 of `a`. `b` has no value
  // and gets 3 + 4 = 7.
  expect([tree.valueOf(nodes[0]!), tree.valueOf(nodes[1]!)]).toEqual([60, 7])
})

test.each(['path', 'button'] as const)(
  'opens a level of the tree map, and goes back up by the %s',
  async (back) => {
    const person = mount(TreeMap, () => ({ label: 'Sales', nodes, suffix: '%', back }))
    await person.see('<b>Chains</b>: 7%')
    await person.click('<b>Chains</b>: 7%')
    await person.see('Solite: 4%')
    expect(person.text()).not.toContain('Rings')
    await person.click(back === 'path' ? 'All' : 'Back')
    await person.see('Rings: 60%')
  },
)

test('shows the figures of the month under the mouse after zooming', async () => {
  const place = document.createElement('div')
  Object.assign(place.style, { width: '700px', height: '300px' })
  const series = [{ name: 'Score', values: [10, 95, 40] }]
  const chart = draw(place, seriesOptions('bar', ['Oct', 'Nov', 'Dec'], series))
  // The column of November is now higher than the plot.
  chart.dispatchAction({ type: 'dataZoom', dataZoomIndex: 1, start: 0, end: 60 })
  // Three columns share the 700 pixels, so x = 350 lies in the middle one, November.
  chart.dispatchAction({ type: 'showTip', x: 350, y: 150 })
  // The tooltip is drawn as SVG text inside the chart, so its figure becomes part of the text of
  // `place`.
  await expect.poll(() => place.textContent).toContain('95')
  chart.dispose()
})

test('lists the values of columns and lines for screen readers, but not those that are missing', () => {
  const series = [
    { name: 'Self', values: ['4.256', null] },
    { name: 'Reviewer', values: [3, null] },
  ]
  // `labelled` keeps null as null, which is then skipped. Without it, June would read as 0.
  const ratings = seriesOptions('line', ['May', 'June'], series, { labelled: true })
  expect(spokenValues(ratings)).toEqual(['May: Self 4.26, Reviewer 3', 'June: no values'])

  const pieces = { name: 'Pieces', kind: 'spline', axis: 0, suffix: ' pcs', values: [7] } as const
  expect(spokenValues(axesOptions(['May'], [{ title: '' }], [pieces]))).toEqual(['May: Pieces 7 pcs'])
})
