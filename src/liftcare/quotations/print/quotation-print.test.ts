/*
 * Checks how the rows of a quotation become the data and blocks of its print: the time covered,
 * the building in the head, the names, the table rows and the amounts carried over. Plain rows are
 * passed in directly, without a page or backend.
 */
import { expect, test } from 'vitest'
import { numberToWord } from './number-to-word'
import { openedPrint, printOfVersion, quotationBlocks, type PrintRow } from './quotation-print'

const row = (lift_code: string, start_date: string, end_date: string, plotno = '7') =>
  ({ lift_code, start_date, end_date, plotno, quotation_no: 'KRV/C-1/2026/1', cust_name: 'Ajay' }) as PrintRow

test('covers the periods of all lifts at first, but only the first row in other versions', () => {
  const rows = [row('L-1', '2024-06-01', '2025-05-31'), row('L-1', '2024-04-01', '2025-03-31')]
  const opened = openedPrint(rows, 'Mr', {})
  // From the earliest start to the latest end is 14 months, which counts as one full year. The
  // lift is listed once despite its two rows.
  expect(opened).toMatchObject({
    period_start: '2024-04-01',
    period_end: '2025-05-31',
    years: 1,
    lift_codes: ['L-1'],
  })
  expect(openedPrint(rows.slice(1), '', {}).years).toBe(1)

  const others = [row('L-2', '2025-06-01', '2025-12-31', '9'), rows[0]!]
  // Takes the dates and building of the first row only. Its seven months make 0 full years.
  expect(printOfVersion(others, {}, opened)).toMatchObject({
    period_start: '2025-06-01',
    period_end: '2025-12-31',
    years: 0,
    head: { plotno: '9' },
  })
  // Opened for one building, the print stays with plot 7 although the first row has 9.
  expect(printOfVersion(others, {}, openedPrint(rows, 'Mr', {}, true)).head?.plotno).toBe('7')
})

test('names the customer and prints a row for each period of a lift', () => {
  const printed = openedPrint([row('L-1', '2024-04-01', '2026-03-31')], 'Mr', {})
  const blocks = quotationBlocks(printed, 'North Plant')
  const text = JSON.stringify(blocks)
  expect(text).toContain('Mr Ajay')
  expect(text).toContain('2 (two)')
  // Missing texts are printed empty, and missing amounts as 0.00.
  expect(text).toContain('["L-1","","","","01-04-2024","31-03-2026","0.00","0.00","0.00"]')
})

test('names all buildings, or only the chosen one, and what lifts carry over', () => {
  const rows = ['7', '9', '7'].map((plotno) => row('L-1', '2024-04-01', '2025-03-31', plotno))
  const lift_dataset = [{ lift_code: 'L-1', accured: '0', inadvance: '1200' }] as never
  const textFor = (isToBuilding: boolean) =>
    JSON.stringify(quotationBlocks(openedPrint(rows, '', { lift_dataset }, isToBuilding), 'North Plant'))
  expect(textFor(false)).toContain('["Building","7\\n9"]')
  expect(textFor(true)).toContain('["Building","7"]')
  // The accrued amount is '0' and gets no line.
  expect(textFor(true)).toContain('[["Amount paid in advance, L-1","1,200.00"]]')
})

test('has words only for single digits', () => {
  expect([3, '3', 10, -1].map(numberToWord)).toEqual(['three', 'three', '~', '~'])
})
