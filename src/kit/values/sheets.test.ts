import { utils, write } from '@e965/xlsx'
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

test('old workbooks and separated values say the same, and no text of theirs is interpreted', async () => {
  const born = new Date(2026, 6, 5)
  const lines = [
    ['EMP ID', 'Constructor', 'Née', 'Day'],
    ['007', '=1+1', 'é', born],
    [],
    ['1E5', 'a;"b"', null],
  ]
  const book = utils.book_new(utils.aoa_to_sheet(lines, { cellDates: true }))
  const separated = 'EMP ID;Constructor;Née;Day\r\n007;=1+1;é;05-07-2026\r\n;;;\r\n1E5;"a;""b""";;\r\n'
  const western = Uint8Array.from(separated, (letter) => letter.charCodeAt(0))
  for (const [name, content, day] of [
    ['staff.XLS', write(book, { bookType: 'biff8', type: 'array' }), born],
    ['staff.csv', separated, '05-07-2026'],
    ['staff.csv', `\ufeff${separated}`, '05-07-2026'],
    ['staff.csv', western, '05-07-2026'],
  ] as const) {
    const { names, rows } = await readFirstSheet(new File([content], name))
    expect(names).toEqual(['empid', 'constructor', 'ne', 'day'])
    expect(rows).toEqual([
      { number: 2, cells: { empid: '007', constructor: '=1+1', ne: 'é', day } },
      { number: 4, cells: { empid: '1E5', constructor: 'a;"b"', ne: null, day: null } },
    ])
  }
})

test.each([
  [
    'separated values with millions of cells',
    new File([`${'a,'.repeat(3000)}\n${'b\n'.repeat(3000)}`], 'a.csv'),
    'too large',
  ],
  [
    'a broken old workbook',
    new File([new Uint8Array([0xd0, 0xcf, 0x11, 0xe0, 0xa1, 0xb1, 0x1a, 0xe1])], 'a.xls'),
    'cannot be read',
  ],
  ['no workbook', new Blob(['name,branch']), 'Choose an Excel workbook'],
  ['a broken workbook', new Blob(['PK\u0003\u0004 and nothing more']), 'Choose an Excel workbook'],
  ['an empty file', new Blob([]), 'Choose an Excel workbook'],
])('%s is refused in words for the user', async (_, file, words) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const reading = readFirstSheet(file)
  await expect(reading).rejects.toThrow(SheetError)
  await expect(reading).rejects.toThrow(words)
})
