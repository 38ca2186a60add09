/*
 * Checks how edited lines are merged into the latest stored rows, without a page or a backend.
 * `line` makes a new line and `store` returns the rows that would be sent. Most tests save some
 * rows, read them back with `readLines`, change `entered` and store again, sometimes over rows
 * that someone else has changed meanwhile.
 */
import { expect, test } from 'vitest'
import { linesLost, firstFault, newLine, readLines, rowsToStore, type GridLine } from './grid-rows'
import { blankField, fieldNumbers, type FormField, type StoredRow } from './master-form'

const field = (id: number, type: FormField['field_type'], more: Partial<FormField> = {}): FormField => ({
  ...blankField(id),
  field_name: `Field ${id}`,
  field_type: type,
  ...more,
})
const FIELDS = [field(1, 'Text', { optional_or_mad: '1' }), field(3, 'Numeric')]
const ASHA = { updated_by: 'Asha', updated_at: '2027-01-02', updated_time: '09:00:00' }
/**
 * Differs from `ASHA` only in the author, which is enough for rows to count as different ones.
 */
const IMRAN = { ...ASHA, updated_by: 'Imran' }

const line = (name: string, number = '', stamp = ASHA): GridLine => ({
  ...newLine(FIELDS, stamp),
  entered: { 1: name, 3: number },
})
const store = (lines: GridLine[], stored: StoredRow[] = [], fields = FIELDS) =>
  rowsToStore(fields, lines, stored, ASHA).rows
const names = (rows: StoredRow[]) => rows.map((row) => row[1])

test('saves a row with its values, the typed text and a copy of the fields', () => {
  // A number keeps its whole part, so "12.7" is saved as 12 and "many" as null, while the typed
  // text stays under the id and position.
  const [first, second] = store([line('Mall', '12.7'), line('Park', 'many')])
  expect(first).toEqual({
    1: 'Mall',
    '1_0': 'Mall',
    '1_field_type': 'Text',
    '1_option_list': null,
    '1_optional_or_mad': '1',
    '1_yes_no': null,
    '1_date_menu': '',
    '1_id': '1_0',
    3: 12,
    '3_0': '12.7',
    '3_field_type': 'Numeric',
    '3_option_list': null,
    '3_optional_or_mad': 0,
    '3_yes_no': null,
    '3_date_menu': '',
    '3_id': '3_0',
    ...ASHA,
  })
  expect(second).toMatchObject({ 3: null, '3_1': 'many' })
  expect(Object.keys(second!).filter((key) => key.endsWith('_0'))).toEqual([])
})

test('keeps what others have entered in the meantime, and adds new lines after it', () => {
  const before = store([line('Mall', '1'), line('Park', '2')])
  const mine = readLines(before)
  mine[0]!.entered[1] = 'City Mall'
  mine.push(line('Mine'))

  const theirs = readLines(before)
  // Both people edit the first row, but in different fields. Only changed cells are written, so
  // "City Mall" and 100 both survive.
  theirs[0]!.entered[3] = '100'
  const stored = store([...theirs, line('Theirs', '', IMRAN)], before)

  const rows = store(mine, stored)
  expect(names(rows)).toEqual(['City Mall', 'Park', 'Theirs', 'Mine'])
  expect(rows[0]).toMatchObject({ 3: 100, '3_0': '100' })
  // "Theirs" already has position 2, so the new line goes to 3, and its text key follows.
  expect(rows[3]).toMatchObject({ '1_3': 'Mine' })
})

test('saves nothing twice after a lost response, and saves overwritten rows again', () => {
  const stored = store([line('Mall'), line('Park')])
  const mine = [...readLines(stored), line('Mine', '', IMRAN)]
  mine[0]!.entered[1] = 'City Mall'
  const { rows: arrived, places } = rowsToStore(FIELDS, mine, stored, ASHA)
  // Records where each line was sent, which is how a repeated save finds its own rows again.
  places.forEach((place, sent) => (sent.sentTo = place))
  expect(linesLost(mine, arrived)).toEqual([])
  // This is the original value, but the server already has "City Mall". Once a line has been sent,
  // all its entries are written, so "Mall" is restored.
  mine[0]!.entered[1] = 'Mall'
  mine[2]!.entered[1] = ''
  expect(names(store(mine, arrived))).toEqual(['Mall', 'Park', ''])

  Object.assign(mine[0]!.entered, { 1: 'City Mall' })
  Object.assign(mine[2]!.entered, { 1: 'Mine' })
  const replaced = store([line('Theirs', '', { ...ASHA, updated_by: 'Meera' })], stored)
  const lost = linesLost(mine, replaced)
  // The first line is lost because its old value "Mall" is back, the third because another
  // author's row is at its position. "Park" was never edited.
  expect(lost).toEqual([mine[0], mine[2]])
  expect(names(store(lost, replaced))).toEqual(['City Mall', 'Park', 'Theirs', 'Mine'])

  // If the value under the old position stayed, the row would later show it.
  const [, moved] = store([mine[0]!], [{ 1: 'Theirs', ...IMRAN }])
  expect(moved).toMatchObject({ 1: 'City Mall', '1_1': 'City Mall' })
  expect(moved).not.toHaveProperty('1_0')
})

test('adds a new field to all rows, and checks only rows that were changed', () => {
  const stored = store([line('Mall'), line('Park')])
  const fields = [...FIELDS, field(4, 'List', { option_list: 'Good, Worn', optional_or_mad: 1 })]
  const lines = readLines(stored)
  // No one has to complete other people's rows.
  expect(firstFault(fields, lines)).toBeUndefined()
  // Any change makes the whole row subject to checking, so the new mandatory field 4 is now
  // missing.
  lines[1]!.entered[1] = 'Green Park'
  expect(firstFault(fields, lines)).toEqual({ index: 1, id: 4 })
  // Options are split at the comma without trimming, so the choice itself begins with a space.
  lines[1]!.entered[4] = ' Worn'
  // A pasted number is checked as a whole.
  lines[1]!.entered[3] = '9a.5'
  expect(firstFault(fields, lines)).toEqual({ index: 1, id: 3 })
  lines[1]!.entered[3] = '5,00,000'
  expect(firstFault(fields, lines)).toBeUndefined()
  // The unchanged first row also gets the new field, with an empty value.
  expect(store(lines, stored, fields)).toMatchObject([
    { 4: '', '4_0': '' },
    { 3: 500000, 4: ' Worn', '4_1': ' Worn', '4_option_list': ['Good', ' Worn'] },
  ])
})

test('never reuses the number of a field', () => {
  const [row] = store([line('Mall')])
  const numbers = (form_data: FormField[], completed_form_data: StoredRow[]) =>
    fieldNumbers({ form_data, completed_form_data })()
  expect(numbers([], [])).toBe(1)
  // Field 3 is gone from the form, but the row still has its keys, so the next number is 4.
  expect(numbers([FIELDS[0]!], [row!])).toBe(4)
  expect(numbers([field(7, 'Text')], [row!])).toBe(8)
})
