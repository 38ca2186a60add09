import type { PaperTable } from '@/kit/paper/blocks'
import { hundredths, sumOf } from '@/kit/values/money'

/** Returns the sum of the rounded amounts, so that the printed total matches the printed lines. */
export const sumOfPrinted = (amounts: readonly unknown[]) =>
  sumOf(amounts.map((amount) => hundredths(amount) / 100))

/**
 * Returns a table with the parts of a total, the total itself and, if given, the total in words. It is not
 * split between pages.
 */
export const sumTable = (rows: readonly [name: string, amount: string][], words?: string): PaperTable => ({
  whole: true,
  columns: [
    { text: '', grow: 3 },
    { text: 'Amount', align: 'end' },
  ],
  rows: [
    ...rows.map(([name, amount], place) => {
      const strong = place === rows.length - 1
      return [
        { text: name, strong },
        { text: amount, strong },
      ]
    }),
    ...(words ? [[{ text: words, columns: 2, strong: true }]] : []),
  ],
})
