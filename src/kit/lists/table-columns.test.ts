/*
 * Checks the inline offsets and text classes that `cellOf` returns, without mounting a table.
 */
import { expect, test } from 'vitest'
import type { Column } from './record-rows'
import { useTableColumns } from './table-columns'

test('columns that stay in view do not cover each other', () => {
  const columns: Column<object>[] = [
    { text: 'Total', value: 'total', stays: true, width: 90 },
    { text: 'City', value: 'city', width: 70 },
    { text: 'Balance', value: 'balance', stays: true, width: 110 },
    { text: 'Action', value: 'actions', width: 146 },
  ]
  const { cellOf } = useTableColumns({ columns }, { hasButtons: () => true, isPaged: () => false })
  const places = columns.map((column) => cellOf(column, {}).style?.insetInlineEnd)
  // Widths add up from the right: Action is last and needs no offset, Balance leaves 146, Total
  // 146 + 110 = 256. City does not stay, so its 70 is not counted.
  expect(places).toEqual(['256px', undefined, '146px', undefined])
})

test('wraps short names and times only in tables that may still fit the page', () => {
  // Without `numbered`, no heading is added, so `count` itself is compared with the limit.
  const classOf = (count: number, text: string) => {
    const columns = Array.from({ length: count }, (_, index) => ({ text: '', value: String(index) }))
    const { cellOf } = useTableColumns({ columns }, { hasButtons: () => false, isPaged: () => false })
    return cellOf(columns[1]!, { 1: text }).class[1]
  }
  expect([classOf(16, 'Tower One'), classOf(17, 'Tower One')]).toEqual([false, 'short'])
  // This text has exactly 16 characters, the longest that is still short, and that check comes
  // before the one for dates.
  expect([classOf(16, '26-12-2026 10:30'), classOf(17, '26-12-2026 10:30')]).toEqual(['moment', 'short'])
})
