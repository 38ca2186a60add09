import { expect, test, vi } from 'vitest'
import { makeSheet, readFirstSheet, SheetError } from './sheets'

test('values come back from a workbook as they went in', async () => {
  const joined = new Date(2024, 2, 31)
  const file = await makeSheet(
    [
      { text: 'S.No', value: (_, index) => index + 1 },
      { text: 'Sub Department', value: 'name' },
      { text: 'E-mail', value: 'email' },
      { text: 'Joined', value: 'joined' },
    ],
    [
      { name: ' =1+1', email: null, joined },
      { name: '', email: '', joined: null },
      { name: '007', email: 'a<b>&"c"\u0001@x', joined: null },
    ],
  )
  const { headings, names, rows } = await readFirstSheet(file)
  expect(headings).toEqual(['S.No', 'Sub Department', 'E-mail', 'Joined'])
  expect(names).toEqual(['sno', 'subdepartment', 'email', 'joined'])
  expect(rows).toEqual([
    { number: 2, cells: { sno: 1, subdepartment: ' =1+1', email: null, joined } },
    { number: 3, cells: { sno: 2, subdepartment: null, email: null, joined: null } },
    {
      number: 4,
      cells: { sno: 3, subdepartment: '007', email: expect.stringContaining('a<b>&"c"'), joined: null },
    },
  ])
})

test('blank rows are passed over and a column without a heading gets a name', async () => {
  const column = (value: string, text = '') => ({ text, value })
  const file = await makeSheet([column('a'), column('b')], [{}, { a: 'Name' }, {}, { a: 'East', b: 5 }])
  expect(await readFirstSheet(file)).toEqual({
    headings: ['Name', 'UnknownColumn No 1'],
    names: ['name', 'unknowncolumnno1'],
    rows: [{ number: 5, cells: { name: 'East', unknowncolumnno1: 5 } }],
  })
})

test.each([
  ['no workbook', new Blob(['name,branch']), 'Choose an Excel workbook'],
  ['a broken workbook', new Blob(['PK\u0003\u0004 and nothing more']), 'Choose an Excel workbook'],
  ['an empty file', new Blob([]), 'Choose an Excel workbook'],
])('%s is refused in words for the user', async (_, file, words) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const reading = readFirstSheet(file)
  await expect(reading).rejects.toThrow(SheetError)
  await expect(reading).rejects.toThrow(words)
})
