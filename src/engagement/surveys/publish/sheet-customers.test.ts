import { expect, test } from 'vitest'
import { sheetCustomers } from './sheet-customers'

test('takes each name in a workbook only once, and counts the rows without one', () => {
  const rows = ['Aurum', ' Aurum ', 'Known', null, 'Borea'].map((name) => ({ cells: { name } }))
  const { fresh, existing, nameless } = sheetCustomers({ rows } as never, ['Known'])
  expect(fresh.map(({ name }) => name)).toEqual(['Aurum', 'Borea'])
  expect([existing, nameless]).toEqual([['Aurum', 'Known'], 1])
})
