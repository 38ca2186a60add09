/*
 * Mounts `SpanTable` with a record of two parts and one of none, and compares the drawn cells with
 * the expected layout.
 */
import { expect, test } from 'vitest'
import { mount } from '../../../test/mount'
import SpanTable from './SpanTable.vue'

test('shows the cells of a record once beside all its parts, and a line for a record without parts', () => {
  mount(
    SpanTable,
    () => ({
      label: 'Buildings',
      rows: [
        { name: 'Tower', blocks: [{ wing: 'A' }, { wing: 'B' }] },
        { name: 'Mill', blocks: [] },
      ],
      parts: ({ blocks }: { blocks: object[] }) => blocks,
      columns: [
        { value: 'name', text: 'Name', spans: true },
        { value: 'wing', text: 'Wing' },
        { value: 'actions', text: 'Actions', spans: true },
      ],
    }),
    { 'cell.actions': ({ row }: { row: { name: string } }) => `Edit ${row.name}` },
  )
  // Reads each cell as its text and the number of lines it spans, 1 if it has no `rowspan`.
  // Tower's cells span 2 lines, so its second line holds only "B".
  const lines = [...document.querySelectorAll('tbody tr')].map((line) =>
    [...line.children].map((cell) => [cell.textContent.trim(), Number(cell.getAttribute('rowspan') ?? 1)]),
  )
  expect(lines).toEqual([
    [
      ['Tower', 2],
      ['A', 1],
      ['Edit Tower', 2],
    ],
    [['B', 1]],
    [
      ['Mill', 1],
      ['-', 1],
      ['Edit Mill', 1],
    ],
  ])
})
