/*
 * Checks the same blocks as a PDF and on the screen, and the splitting of text into fonts below
 * both. The PDFs are real ones: `made` answers requests for fonts from the disk and searches the
 * raw bytes of the result. Several tests share `quotation`, so a change to its rows can change the
 * number of pages as well as the cells expected on the screen.
 */
import { readFileSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { mount } from '../../../test/mount'
import { toasts } from '@/kit/messages/toast'
import type { PaperBlock } from './blocks'
import { stretches } from './fonts'
import PaperBlocks from './PaperBlocks.vue'
import { makePdf, writePdf } from './pdf'

/**
 * Covers grouped headings, cells that span rows or columns, bold Tamil text, and enough rows for
 * several pages. The empty strings beside and below spanning cells only hold the place.
 */
const quotation: PaperBlock[] = [
  { heading: 'Quotation 7' },
  {
    halves: [[{ text: 'மீனாட்சி சுந்தரம்', strong: true }], [{ facts: [['Date', '01-04-2026']] }]],
    framed: true,
  },
  {
    columns: [
      { text: 'Lift', grow: 2 },
      { text: 'From', group: 'Period' },
      { text: 'To', group: 'Period' },
      { text: 'Price', align: 'end' },
    ],
    rows: [
      [{ text: 'Tower B', rows: 2 }, '01-04-2026', '31-03-2027', '₹ 12,00,000.00'],
      ['', '01-04-2027', '31-03-2028', '₹ 13,00,000.00'],
      [{ text: 'Total', columns: 3, strong: true }, '', '', '₹ 25,00,000.00'],
      ...Array.from({ length: 100 }, (_, place) => [`Lift ${place}`, '', '', '']),
    ],
  },
]

test('uses the right font for each script, and never changes it within a word', () => {
  const text = 'Lift लिफ्ट क्रमांक।\u200d 7, ₹ 12,00,000'
  const parts = stretches(text)
  // The full stop, the joiner and the space stay with the Hindi words. Then "7, " is `latin`, "₹ "
  // is `latinMore`, and the amount is `latin` again.
  expect(parts.map(({ font }) => font)).toEqual(['latin', 'devanagari', 'latin', 'latinMore', 'latin'])
  expect(parts[1]!.text).toBe('लिफ्ट क्रमांक।\u200d ')
  expect(parts.map((part) => part.text).join('')).toBe(text)
  // The check mark is followed by an invisible variation selector, which is removed like the
  // emoji. The space before the emoji remains.
  expect(stretches('Load ≤ 5 t ✔️ 😀')).toEqual([{ text: 'Load <= 5 t ok ', font: 'latin' }])
})

/** Returns the content of the document, and the font files that it has loaded. */
async function made(blocks: PaperBlock[]) {
  const asked: string[] = []
  vi.stubGlobal('fetch', (address: string) => {
    const { pathname } = new URL(address)
    asked.push(pathname)
    // The path is read relative to the working directory, so the tests have to run where these
    // paths begin.
    return Promise.resolve(new Response(readFileSync(`.${pathname}`)))
  })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  try {
    // This decoding turns each byte into one character, so compressed parts cannot make it fail
    // and the plain keywords of the PDF can still be found.
    const content = new TextDecoder('latin1').decode(await (await makePdf(blocks)).arrayBuffer())
    // `\b` leaves out "/Type /Pages", the node that lists the pages.
    return { content, asked, pages: content.match(/\/Type \/Page\b/g)?.length }
  } finally {
    vi.unstubAllGlobals()
  }
}

test('continues on further pages, and loads only the fonts that it needs', async () => {
  const { content, asked, pages } = await made(quotation)
  expect(pages).toBe(3)
  // The letters before the plus sign mark a font that is embedded with only some of its letters.
  expect(content).toMatch(/\/BaseFont \/\w+\+NotoSansTamil-Bold/)
  expect(asked.some((address) => address.includes('telugu'))).toBe(false)
})

test('keeps each row of a wide table on one line, without breaking numbers', async () => {
  const row = [
    'L-601',
    '10000001',
    '24-12-2026',
    '23-12-2027',
    '12,34,567.50',
    '2,22,222.15',
    'மீனாட்சி',
    '1,14,56,789.65',
  ]
  // By `grow` alone, the last column would get 1/9 of the width, 11.1 %. Its amount needs 10 ×
  // 0.573 + 4 × 0.3 = 6.93 font sizes and 0.95 for the padding, which is 13.8 % of the 57.2 on the
  // page. `columnShares` has to take the difference from columns with space to spare.
  const columns = row.map((_, place) => ({ text: 'Column', grow: place ? 1 : 2 }))
  const { pages } = await made([{ columns, rows: Array<string[]>(35).fill(row) }])
  expect(pages).toBe(1)
})

test('offers to try again if the fonts cannot be loaded', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')))
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  try {
    await writePdf('Offer', quotation)
    const toast = toasts[0]
    expect(toast?.message).toBe('"Offer.pdf" could not be created.')
    expect(toast?.action?.name).toBe('Try again')
  } finally {
    // The message has an action, so it would stay in the shared list and turn up in later tests.
    toasts.splice(0)
    vi.unstubAllGlobals()
  }
})

test('shows the same cells on the screen as on paper', () => {
  mount(PaperBlocks, () => ({ blocks: quotation }))
  const lines = Array.from(document.querySelectorAll('tr'), (row) =>
    Array.from(row.cells, (cell) => [cell.textContent.trim(), cell.colSpan, cell.rowSpan].join(' ')),
  )
  // A place that another cell spans has no cell at all, so the second row of "Tower B" has three
  // cells and the total has two.
  expect(lines.slice(0, 5)).toEqual([
    ['Lift 1 2', 'Period 2 1', 'Price 1 2'],
    ['From 1 1', 'To 1 1'],
    ['Tower B 1 2', '01-04-2026 1 1', '31-03-2027 1 1', '₹ 12,00,000.00 1 1'],
    ['01-04-2027 1 1', '31-03-2028 1 1', '₹ 13,00,000.00 1 1'],
    ['Total 3 1', '₹ 25,00,000.00 1 1'],
  ])
})

test('accepts a code that arrives as a number', () => {
  // `never` gets the number past the type of the rows. `bodyRows` turns it into text.
  mount(PaperBlocks, () => ({ blocks: [{ columns: [{ text: 'Lift Code' }], rows: [[601 as never]] }] }))
  expect(document.querySelector('td')?.textContent.trim()).toBe('601')
})
