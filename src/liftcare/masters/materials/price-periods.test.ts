import { expect, it } from 'vitest'
import { blankPrice, periodsOf, withoutOverlaps } from './price-periods'

type Period = [branch: number, from: string | null, to: string | null]

it.each<[string, Period[], (string | null)[]]>([
  ['a single price stays open', [[1, '2026-01-01', null]], [null]],
  [
    'a new price ends the open one on the day before',
    [
      [1, '2026-01-01', null],
      [1, '2026-03-01', null],
    ],
    ['2026-02-28', null],
  ],
  [
    'the order of the lines does not matter, and the nearest successor counts',
    [
      [1, '2026-06-01', null],
      [1, '2025-01-01', '2026-12-31'],
      [1, '2026-03-01', null],
    ],
    [null, '2026-02-28', '2026-05-31'],
  ],
  [
    'a price that has ended before keeps its end',
    [
      [1, '2025-01-01', '2025-06-30'],
      [1, '2026-01-01', null],
    ],
    ['2025-06-30', null],
  ],
  [
    'prices of different branches do not affect each other',
    [
      [1, '2026-01-01', null],
      [2, '2026-03-01', null],
    ],
    [null, null],
  ],
  [
    'a price without a first day gives way to any other',
    [
      [1, null, null],
      [1, '2026-01-01', null],
    ],
    ['2025-12-31', null],
  ],
])('%s', (_, periods, ends) => {
  const prices = periods.map(([branch_id, effective_from, effective_to]) => ({
    ...blankPrice(),
    branch_id,
    effective_from,
    effective_to,
  }))
  expect(withoutOverlaps(prices).map(({ effective_to }) => effective_to)).toEqual(ends)
})

it.each([
  ['the server sends them', [3, 4], [100, 200], [3, 4]],
  ['the server sends none', [undefined, undefined], [100, 200], [undefined, 9]],
  ['two have the same price', [undefined, undefined], [200, 200], [undefined, undefined]],
])('finds the ids of price periods if %s', (_, told, costs, ids) => {
  const price = (selling_price: number, id?: number) => ({
    ...blankPrice(),
    id,
    branch_id: 1,
    selling_price: String(selling_price),
  })
  const periods = periodsOf(
    costs.map((cost, at) => price(cost, told[at])),
    price(200, 9),
  )
  expect(periods.map(({ id }) => id)).toEqual(ids)
})
