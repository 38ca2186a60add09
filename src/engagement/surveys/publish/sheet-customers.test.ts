import { expect, test } from 'vitest'
import { sheetCustomers } from './sheet-customers'

test('a name that a workbook repeats is asked once, and rows without one are counted', () => {
  const rows = ['Aurum', ' Aurum ', 'Known', null, 'Borea'].map((name) => ({ cells: { name } }))
  const { fresh, existing, nameless } = sheetCustomers({ rows } as never, ['Known'])
  expect(fresh.map(({ name }) => name)).toEqual(['Aurum', 'Borea'])
  expect([existing, nameless]).toEqual([['Aurum', 'Known'], 1])
})
