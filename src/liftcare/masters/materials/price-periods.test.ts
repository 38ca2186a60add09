/*
 * Checks the functions that keep the price periods of a branch free of overlaps and gaps, mostly
 * on short tables of branch, first day and last day. Lines come back in the order in which they
 * went in, so results are compared place by place.
 */
import { expect, it } from 'vitest'
import { blankPrice, gapsAfter, periodsOf, withMovedEnds, withoutOverlaps } from './price-periods'

/**
 * Without a `from` the price has no first day, without a `to` it stays open.
 */
type Period = [branch: number, from: string | null, to: string | null]

// In the third case the line from 2025 ends on 2026-02-28, because the start on 2026-03-01 is
// nearer than the one on 2026-06-01.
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
  // The period comes after the blank price, so that even a null replaces its first day, which is
  // today.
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
  // The prices differ in `selling_price` alone, so that decides the match with the listed price of
  // 200, whose id is 9. The id goes to the second of [100, 200], but to neither of [200, 200].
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

const period = (id: number, [branch_id, effective_from, effective_to]: Period) => ({
  ...blankPrice(),
  id,
  branch_id,
  effective_from,
  effective_to,
})

it.each<[string, Period[], string[]]>([
  [
    'nothing follows a temporary price',
    [
      [1, '2026-01-01', null],
      [1, '2026-12-10', '2026-12-20'],
    ],
    ['2026-12-21'],
  ],
  [
    'the old price had ended by then',
    [
      [1, '2026-01-01', '2026-12-15'],
      [1, '2026-12-10', '2026-12-20'],
    ],
    [],
  ],
  [
    'the new price stays open',
    [
      [1, '2026-01-01', null],
      [1, '2026-12-10', null],
    ],
    [],
  ],
  [
    'another price follows',
    [
      [1, '2026-01-01', null],
      [1, '2026-12-10', '2026-12-20'],
      [1, '2026-12-21', null],
    ],
    [],
  ],
  [
    'the old price ended before',
    [
      [1, '2026-01-01', '2026-12-09'],
      [1, '2026-12-10', '2026-12-20'],
    ],
    [],
  ],
])('finds days without a price if %s', (_, periods, days) => {
  const prices = periods.map((one, place) => period(place + 1, one))
  // Both lists must have the same order, as `gapsAfter` compares them by place. In the first case
  // the old price is cut to 2026-12-09 and the temporary one ends on 2026-12-20, so the gap starts
  // on 2026-12-21.
  expect(gapsAfter(prices, withoutOverlaps(prices)).map(({ from }) => from)).toEqual(days)
})

it.each<[string, string, string | null, string | null]>([
  ['moves the end of the old price', '2027-02-01', '2027-01-09', '2027-01-31'],
  ['keeps an end that the user has changed', '2027-02-01', '2027-01-05', '2027-01-05'],
  ['changes nothing if the start stays', '2027-01-10', '2027-01-09', '2027-01-09'],
])('%s when the start of a price is corrected', (_, start, end, expected) => {
  // The old price ends on the day before the next one starts, which marks the two as adjoining.
  // When that start moves to 2027-02-01, the end follows to 2027-01-31, unless the line no longer
  // has the stored end.
  const old = period(1, [1, '2026-01-01', '2027-01-09'])
  const next = period(2, [1, '2027-01-10', null])
  const stored = new Map([old, next].map((price) => [price.id, price]))
  const lines = [
    { ...old, effective_to: end },
    { ...next, effective_from: start },
  ]
  expect(withMovedEnds(lines, stored)[0]!.effective_to).toBe(expected)
})
