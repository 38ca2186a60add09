/*
 * Makes workbooks and CSV files, reads them back and compares headings, names and numbered rows,
 * so that writing and reading are tested against each other. For merged cells, hidden sheets and
 * the old format, the xlsx library writes the file directly. `readFirstSheet` returns cells under
 * simplified names, `readSheets` under the headings as typed. Widths and heights are checked
 * through the library, because the readers return only content.
 */
import { read, utils, write } from '@e965/xlsx'
import { expect, test, vi } from 'vitest'
import { makeSheet, makeSheets, readFirstSheet, readSheets, SheetError } from './sheets'

test('reads the same values from a workbook that were written into it', async () => {
  // Months count from 0, so this is 31 March 2024. It must come back as the same local midnight,
  // although workbooks have no time zone.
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
  // Rows are numbered as in the sheet, so the first one below the headings is 2. Empty strings
  // come back as null. The last e-mail is compared only in part, since XML cannot hold its control
  // character as it is.
  expect(rows).toEqual([
    { number: 2, cells: { sno: 1, subdepartment: ' =1+1', email: null, joined } },
    { number: 3, cells: { sno: 2, subdepartment: null, email: null, joined: null } },
    {
      number: 4,
      cells: { sno: 3, subdepartment: '007', email: expect.stringContaining('a<b>&"c"'), joined: null },
    },
  ])
})

test('makes columns wide enough for what they show', async () => {
  const columns = ['Day', 'Amount', 'Name'].map((text) => ({ text, value: text, align: 'end' as const }))
  const rows = [{ Day: '24-12-2026 14:30', Amount: '-12,34,567.50', Name: 'Krishnamurthy Venkataraman' }]
  const content = await (await makeSheet(columns, rows)).arrayBuffer()
  const [sheet] = Object.values(read(content, { cellStyles: true }).Sheets)
  const widths = sheet!['!cols']!.map(({ wch }) => Math.round(wch!))
  // For -1234567.5 in the format #,##0.00, `lengthOf` counts 8 for digits and sign, 4 for commas
  // and 3 for decimals: 15, enough for the 13 characters of the text.
  expect(widths.map((width, place) => width >= Object.values(rows[0]!)[place]!.length)).toEqual([
    true,
    true,
    true,
  ])
})

test('gives rows the height of up to five lines, and leaves rows without line breaks alone', async () => {
  const long = 'The electrician has changed the first lamp, but the second one flickers again.'
  const notes = ['Leaks', long, 'Leaks\nbadly', 'Leaks\n', `Leaks\n${long}`, 'a\n\nb\nc\nd\ne\nf']
  const file = await makeSheet(
    [
      { text: 'Notes', value: 'note' },
      { text: 'No', value: (_, index) => index },
    ],
    notes.map((note) => ({ note })),
  )
  const [sheet] = Object.values(read(await file.arrayBuffer(), { cellStyles: true }).Sheets)
  const heights = notes.map((_, index) => sheet!['!rows']?.[index + 1]?.hpt)
  // A line takes 15 points. The long text has 78 letters, so it fills two lines of 60, and three
  // with "Leaks" above it. A line break at the end is not counted, and seven lines are cut to
  // five.
  expect(heights).toEqual([undefined, undefined, 30, 15, 45, 75])
})

test('reads the first of several sheets, with their headings as typed', async () => {
  const file = await makeSheets({
    Items: { headings: ['Item Code', 'Made'], rows: [{ 'Item Code': '007', Made: new Date(2026, 0, 1) }] },
    Units: { headings: ['ItemSno'] },
    Notes: { headings: ['Anything'] },
  })
  // The third sheet is left out, as two were asked for. `names` are simplified, but cells keep the
  // typed heading as their key.
  expect(await readSheets(file, 2)).toEqual([
    {
      name: 'Items',
      headings: ['Item Code', 'Made'],
      names: ['itemcode', 'made'],
      rows: [{ number: 2, cells: { 'Item Code': '007', Made: new Date(2026, 0, 1) } }],
    },
    { name: 'Units', headings: ['ItemSno'], names: ['itemsno'], rows: [] },
  ])
  await expect(readSheets(file, 4)).rejects.toThrow('fewer than 4 sheets')
  // Items has headings but no rows, which is allowed, so the message must name Units.
  const empty = await makeSheets({ Items: { headings: ['Sno'] }, Units: { headings: [] } })
  await expect(readSheets(empty, 2)).rejects.toThrow('The sheet Units is empty')
})

test.each([
  [[1, 0, 0], 'Names'],
  [[2, 1, 1], 'Lists'],
] as const)(
  'reads the first sheet that is not hidden, or the first one if all are: %j',
  async (hidden, heading) => {
    const book = utils.book_new()
    for (const name of ['Lists', 'Names', 'Notes'])
      utils.book_append_sheet(
        book,
        utils.aoa_to_sheet([
          [name, 'Code'],
          ['a', 'b'],
        ]),
        name,
      )
    // The library marks a visible sheet with 0, a hidden one with 1 and a very hidden one with 2.
    book.Workbook = { Sheets: hidden.map((Hidden) => ({ Hidden })) }
    for (const bookType of ['xlsx', 'biff8'] as const) {
      const { headings } = await readFirstSheet(new Blob([write(book, { type: 'array', bookType })]))
      expect(headings).toEqual([heading, 'Code'])
    }
  },
)

test('skips blank rows, and names columns without a heading', async () => {
  const column = (value: string, text = '') => ({ text, value })
  const file = await makeSheet([column('a'), column('b')], [{}, { a: 'Name' }, {}, { a: 'East', b: 5 }])
  // The blank headings fill row 1, and rows 2 and 4 are blank too. So row 3 provides the headings,
  // and the only row of data keeps its number 5. Columns are counted from 0, which makes the
  // second one "No 1".
  expect(await readFirstSheet(file)).toEqual({
    headings: ['Name', 'UnknownColumn No 1'],
    names: ['name', 'unknowncolumnno1'],
    rows: [{ number: 5, cells: { name: 'East', unknowncolumnno1: 5 } }],
  })
})

/**
 * Writes lines exactly where they are given, so that a test can place titles, gaps and merged
 * ranges itself.
 */
const workbook = (lines: unknown[][], merged: string[] = []) => {
  const sheet = utils.aoa_to_sheet(lines)
  sheet['!merges'] = merged.map((range) => utils.decode_range(range))
  return new Blob([write(utils.book_new(sheet), { type: 'array' })])
}

test('gives the value of merged cells to each of their rows, but a number only if asked', async () => {
  // A1:D1 is a title across columns. D2:D3 joins a heading to the first row of data, which must
  // not get "Notes" as its value. A3:A6 spans the blank row 5, which must still be skipped.
  const file = workbook(
    [
      ['Staff of the North Plant'],
      ['Department', 'Name', 'Shares', 'Notes'],
      ['Sales', 'Ravi', 5],
      [null, 'Tara', null, 'new'],
      [],
      [null, 'Asha'],
      ['Stores', 'Imran'],
    ],
    ['A1:D1', 'A3:A6', 'C3:C6', 'D2:D3'],
  )
  const [sheet] = await readSheets(file, 1)
  // Repeated in three rows, 5 shares would add up to 15, so `readFirstSheet` leaves the number in
  // its first row. `readSheets` repeats it.
  for (const { rows, shares } of [
    { rows: (await readFirstSheet(file)).rows, shares: null },
    { rows: sheet!.rows, shares: 5 },
  ]) {
    expect(rows.map(({ number, cells }) => [number, ...Object.values(cells)])).toEqual([
      [3, 'Sales', 'Ravi', 5, null],
      [4, 'Sales', 'Tara', shares, 'new'],
      [6, 'Sales', 'Asha', shares, null],
      [7, 'Stores', 'Imran', null, null],
    ])
  }
})

// A title taken for the headings would change both the names and the number of rows. With a single
// column, "Regions of 2026" gives way to "REGION" below it, while "Place" is itself the heading.
test.each<[what: string, lines: unknown[][], names: string[], rows: number]>([
  [
    'below a title and notes',
    [['Staff'], ['Fill in all columns'], ['Name', 'Branch'], ['Ravi']],
    ['name', 'branch'],
    1,
  ],
  [
    'without the first heading',
    [
      [null, 'Name'],
      [1, 'East'],
    ],
    ['unknowncolumnno0', 'name'],
    1,
  ],
  [
    'of a single column below a title',
    [['Regions of 2026'], ['REGION'], ['East'], ['West', 'new']],
    ['region', 'unknowncolumnno1'],
    2,
  ],
  ['of a single unknown column', [['Place'], ['East'], ['West']], ['place'], 2],
])('finds the headings %s', async (_, lines, names, rows) => {
  const sheet = await readFirstSheet(workbook(lines))
  expect([sheet.names, sheet.rows.length]).toEqual([names, rows])
})

test('converts dates and numbers given as text, but not codes', async () => {
  const day = new Date(2026, 11, 3)
  // Without a third entry, the second column must return the text unchanged; dates have one
  // because they are converted in both columns. "007" and the number with 17 digits stay text,
  // since a real number would lose digits. Currency and brackets would be lost as well.
  const cases: [given: string, figure: unknown, other?: unknown][] = [
    ['03-12-2026', day, day],
    ['2026-12-03 10:05:00', new Date(2026, 11, 3, 10, 5), new Date(2026, 11, 3, 10, 5)],
    ['31-02-2026', '31-02-2026'],
    ['12,00,000.50', 1200000.5],
    ['-4.50', -4.5],
    ['45.5 %', 45.5],
    ['007', '007'],
    ['12345678901234567', '12345678901234567'],
    ['5 of 7', '5 of 7'],
    ['₹ 1,500', '₹ 1,500'],
    ['Rs. 1,20,500/-', 'Rs. 1,20,500/-'],
    ['(5)', '(5)'],
    ['-', '-'],
  ]
  const columns = [
    { text: 'Figure', value: 'given', align: 'end' as const },
    { text: 'Other', value: 'given' },
  ]
  const file = await makeSheet(
    columns,
    cases.map(([given]) => ({ given })),
  )
  const { rows } = await readFirstSheet(file)
  expect(rows.map(({ cells }) => cells)).toEqual(
    cases.map(([given, figure, other = given]) => ({ figure, other })),
  )
})

// A percentage is read as text in full: 0.12345 shows as 12% but gives "12.345%". A quoted or
// escaped sign is only text behind the number, so 45.5 stays as it is. The format 0000 makes 12
// the code "0012".
test.each([
  [0.1, '0%', '10%'],
  [0.964, '0.00%', '96.4%'],
  [0.12345, '0%', '12.345%'],
  [45.5, '0.0" %"', 45.5],
  [45.5, '0.0\\%', 45.5],
  [12, '0000', '0012'],
  [12.5, '0.00 "kg"', 12.5],
])('reads %d in the format %s as %j', async (value, z, read) => {
  const sheet = utils.aoa_to_sheet([
    ['Name', 'Value'],
    ['a', { t: 'n', v: value, z }],
  ])
  for (const bookType of ['xlsx', 'biff8'] as const) {
    const { rows } = await readFirstSheet(
      new Blob([write(utils.book_new(sheet), { type: 'array', bookType })]),
    )
    expect(rows[0]!.cells.value).toBe(read)
  }
})

test('ignores blank cells, and copes with a cell far away from the others', async () => {
  const lines = [
    ['Name', ' '],
    ['East', '  '],
    [' ', '\u00a0'],
  ]
  const sheet = utils.aoa_to_sheet(lines)
  utils.sheet_add_aoa(sheet, [['stray']], { origin: 'AAA1000' })
  // Without compression, the XML can be changed as text inside the file. The replacements below
  // keep the length, because the zip container records sizes and positions.
  const content: ArrayBuffer = write(utils.book_new(sheet), { type: 'array', compression: false })
  // Written directly, the gap between the two cells would take minutes.
  const far = Buffer.from(content)
    .toString('latin1')
    .replaceAll('AAA1000', 'XFD9999')
    .replace('r="1000"', 'r="9999"')
  const file = new Blob([Buffer.from(far, 'latin1')])
  // XFD is the last of 16,384 columns, so its index is 16383. The blank column B and the blank row
  // 3 leave no trace.
  expect(await readFirstSheet(file)).toEqual({
    headings: ['Name', 'UnknownColumn No 16383'],
    names: ['name', 'unknowncolumnno16383'],
    rows: [
      { number: 2, cells: { name: 'East', unknowncolumnno16383: null } },
      { number: 9999, cells: { name: null, unknowncolumnno16383: 'stray' } },
    ],
  })
})

test('reads old workbooks and CSV files in the same way, and never interprets their text', async () => {
  const born = new Date(2026, 6, 5)
  // "Constructor" becomes a key that plain objects inherit, so a lookup must not find the
  // inherited function. "1E5" must not become 100000.
  const lines = [
    ['EMP ID', 'Constructor', 'Née', 'Day'],
    ['007', '=1+1', 'é', born],
    [],
    ['1E5', 'a;"b"', null],
  ]
  const book = utils.book_new(utils.aoa_to_sheet(lines, { cellDates: true }))
  const separated = 'EMP ID;Constructor;Née;Day\r\n007;=1+1;é;05-07-2026\r\n;;;\r\n1E5;"a;""b""";;\r\n'
  // The mark at the start tells the order of the bytes in UTF-16. The last case below swaps each
  // pair with `place ^ 1` to get the other order.
  const wide = new Uint8Array(Uint16Array.from(`\ufeff${separated}`, (letter) => letter.charCodeAt(0)).buffer)
  // Here "é" is the single byte 0xe9, which is invalid UTF-8 before an "e", so decoding must fall
  // back to Windows-1252.
  const western = Uint8Array.from(separated, (letter) => letter.charCodeAt(0))
  for (const [name, content, day] of [
    ['staff.XLS', write(book, { bookType: 'biff8', type: 'array' }), born],
    ['staff.csv', separated, '05-07-2026'],
    ['staff.csv', `\ufeff${separated}`, '05-07-2026'],
    ['staff.csv', western, '05-07-2026'],
    ['staff.csv', wide, '05-07-2026'],
    ['staff.csv', wide.map((_, place) => wide[place ^ 1]!), '05-07-2026'],
  ] as const) {
    const { names, rows } = await readFirstSheet(new File([content], name))
    expect(names).toEqual(['empid', 'constructor', 'ne', 'day'])
    expect(rows).toEqual([
      { number: 2, cells: { empid: '007', constructor: '=1+1', ne: 'é', day } },
      { number: 4, cells: { empid: '1E5', constructor: 'a;"b"', ne: null, day: null } },
    ])
  }
})

// The first file has only about 12 KB, but 3,001 columns and as many rows make nine million cells.
// The comma-separated text is rejected because a `Blob` has no name that ends in ".csv".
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
  ['a text file', new Blob(['name,branch']), 'Choose an Excel workbook'],
  ['a broken workbook', new Blob(['PK\u0003\u0004 and nothing more']), 'Choose an Excel workbook'],
  ['an empty file', new Blob([]), 'Choose an Excel workbook'],
])('rejects a file with a message for the user: %s', async (_, file, words) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Reads once and checks the same rejection twice, for its class and for its words.
  const reading = readFirstSheet(file)
  await expect(reading).rejects.toThrow(SheetError)
  await expect(reading).rejects.toThrow(words)
})
