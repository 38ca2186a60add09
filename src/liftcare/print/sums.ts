import type { PaperTable } from '@/kit/paper/blocks'
import { hundredths, sumOf } from '@/kit/values/money'

/** The sum of amounts as they stand on the paper, so that it adds up there. */
export const sumOfPrinted = (amounts: readonly unknown[]) =>
  sumOf(amounts.map((amount) => hundredths(amount) / 100))

/** What a total comes from, and the total itself at the end. They stay together, and with its words. */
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
