import { bodyRows, headRows, type PaperColumn, type PaperTable } from './blocks'

/** The width of a table on an upright page. All widths here are multiples of the font size. */
const PAGE = 57
/** The padding of a cell, left and right together. */
const PADDING = 0.95
/** The least width of a column. */
const LEAST = 1.5
/** Longer words, such as web addresses, may be broken. */
const LONGEST = 20
/** Whether text stays on one line, such as a date. */
export const isWord = (text: string) => text.length <= LONGEST && !/\s/.test(text)

/** Estimated widths of letters, rather too wide than too narrow. */
const LETTERS: [letter: RegExp, width: number][] = [
  [/\p{M}/u, 0],
  [/[.,:;'()]/, 0.3],
  [/[\d/-]/, 0.573],
  [/[a-z]/, 0.59],
]
const widthOf = (word: string) =>
  Array.from(word, (letter) => LETTERS.find(([kind]) => kind.test(letter))?.[1] ?? 0.7).reduce(add, 0)
const add = (one: number, other: number) => one + other

/** Returns the width that each column needs, so that no amount, date or other word in it is broken. */
function needed({ columns, rows }: PaperTable): number[] {
  const widths = columns.map(() => LEAST)
  for (const row of [...headRows(columns), ...bodyRows({ columns, rows })])
    row.forEach((cell, place) => {
      if (cell?.columns !== 1) return
      for (const word of cell.text.split(/\s+/).filter(isWord))
        widths[place] = Math.max(widths[place]!, widthOf(word))
    })
  return widths
}

/**
 * Returns the widths of the columns in per cent: as set by `grow`, unless a word needs more. If there is not
 * enough space for all words, the font size has to be multiplied by `size`.
 */
export function columnShares(table: PaperTable, room = PAGE): { shares: number[]; size: number } {
  const texts = needed(table)
  const size = Math.min(1, (room - texts.length * PADDING) / texts.reduce(add, 0))
  const least = texts.map((width) => (100 * (width * size + PADDING)) / room)

  const shares: number[] = []
  let [left, grows] = [100, table.columns.map(growOf).reduce(add, 0)]
  // The tightest columns come first, so that the others share the rest.
  const byNeed = table.columns.map((column, place) => ({ place, grow: growOf(column), least: least[place]! }))
  for (const { place, grow, least: own } of byNeed.sort((a, b) => b.least / b.grow - a.least / a.grow)) {
    shares[place] = Math.max(own, (left * grow) / grows)
    left -= shares[place]
    grows -= grow
  }
  return { shares, size }
}

const growOf = ({ grow = 1 }: PaperColumn) => grow
