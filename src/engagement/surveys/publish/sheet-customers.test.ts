/*
 * Checks how workbook rows are split into new customers, existing ones and rows without a name.
 */
import { expect, test } from 'vitest'
import { sheetCustomers } from './sheet-customers'

test('takes customers with the same name and email only once, and counts the rows without a name', () => {
  const rows = [
    ['Aurum', 'desk@aurum.co'],
    [' Aurum ', 'Desk@aurum.co'],
    ['Aurum', 'sales@aurum.co '],
    ['Known', 'one@known.co'],
    ['Known', 'two@known.co'],
    ['Known', ' '],
    [null, 'no@name.co'],
  ].map(([name, email]) => ({ cells: { name, email } }))
  const known = [{ name: 'Known', email: 'one@known.co' }]
  const { fresh, existing, nameless } = sheetCustomers({ rows } as never, known)
  expect(fresh.map(({ email }) => email)).toEqual(['desk@aurum.co', 'sales@aurum.co', 'two@known.co'])
  // The second "Aurum" differs from the first only in spaces and capitals. The "Known" without an
  // email matches by name alone.
  expect(existing.map(({ name }) => name)).toEqual(['Aurum', 'Known', 'Known'])
  expect(nameless).toBe(1)
})
