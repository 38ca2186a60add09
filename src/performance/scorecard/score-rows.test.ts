/*
 * Checks the calculations behind the scorecard without a page or server: formulas across rows, the
 * order of KPIs, the achievement with its colour, and the choice of the rating level. The
 * functions get plain objects, so each case contains only the fields that matter to it.
 */
import { expect, test } from 'vitest'
import { achievement, colorgetforact_perantage, isReached } from './achievement'
import { ratingSet } from './rating-set'
import { applyFormulas, scoreRows, type ScoreRow, type StoredScore } from './score-rows'

/**
 * The cast hides that these rows have no periods, so a result can only come from the actuals
 * themselves.
 */
const row = (kpi_id: number, fields: Partial<ScoreRow> = {}) =>
  ({ kpi_id, ytd_targets: 10, ytd_actuals: '5', ytd_variance: 1, formula: null, ...fields }) as ScoreRow

test('uses the calculated values of rows above a formula, and the loaded values of rows below', () => {
  const way = { age_variance_formula: 'Actual-Target' }
  const rows = [
    row(1, { formula: 'Kpi_3*2', ...way }),
    row(2, { formula: 'Kpi_1+Kpi_2', ...way }),
    row(3, { formula: 'Kpi_1' }),
  ]
  // Row 1 takes the loaded values of row 3: 10 * 2 = 20 and 5 * 2 = 10, which is 50 %. Row 2 adds
  // the new row 1 to its own loaded values: 20 + 10 = 30 and 10 + 5 = 15. Row 3 has no way to
  // calculate an achievement, so it gets 0.
  expect(applyFormulas(rows, false)).toMatchObject([
    { ytd_targets: 20, ytd_actuals: 10, ytd_variance: 50 },
    { ytd_targets: 30, ytd_actuals: 15, ytd_variance: 50 },
    { ytd_targets: 20, ytd_variance: 0 },
  ])
})

test('keeps the loaded values if a formula is invalid, and calculates plain numbers only on request', () => {
  const rows = [row(1, { formula: 'Kpi_9' }), row(2, { formula: '7' })]
  // No row has the id 9, and "7" contains no KPI, so both rows stay as loaded.
  expect(applyFormulas(rows, false)).toEqual(rows)
  expect(applyFormulas(rows, true)[1]).toMatchObject({ ytd_targets: 7, ytd_actuals: 7 })
})

test('puts certain KPIs first', () => {
  const stored = ['KPI0013', 'other', 'KPI0009'].map(
    (kpi_code, kpi_id) => ({ kpi_code, kpi_id }) as StoredScore,
  )
  const rows = scoreRows(stored, { months: [], first: ['KPI0009', 'KPI0013'], plainFormulas: false })
  // A code that is not in `first` gets the place after its last entry, here 2, so "other" follows
  // both.
  expect(rows.map(({ kpi_code }) => kpi_code)).toEqual(['KPI0009', 'KPI0013', 'other'])
})

test.each([
  ['Target-Actual', 50, 100, 50],
  ['Actual-Target', 50, 100, 200],
  ['Target/Actual', 50, 40, 20],
  ['Actual/Target', 50, 40, -20],
  ['Target-Actual', 50, 0, 100],
  ['Target-Actual', 50, null, 0],
  [null, 50, 40, 0],
])('calculates the achievement by %s for target %d and actual %d as %d', (way, target, actual, percent) => {
  expect(achievement(way, target, actual)).toBe(percent)
})

// Rounding comes before the comparison: 99.996 is displayed as 100.00 and therefore counts as just
// reached, while 99.99 stays below.
test('shows only results above the target in green', () => {
  expect([99.99, 99.996, 100, 100.01, 0, 'x'].map((percent) => colorgetforact_perantage(percent))).toEqual([
    '#990000',
    '#ffcc00',
    '#ffcc00',
    '#218838',
    '#990000',
    '#990000',
  ])
})

// For the two ways that calculate a difference the target is 0 %, so 0.31 is already green.
// Without an actual, "Target/Actual" gives (50 - 0) / 50 = 100 %, which must still be red.
test.each([
  ['Actual/Target', 0.31, true, '#218838'],
  ['Actual/Target', 0, true, '#ffcc00'],
  ['Actual/Target', -0.31, true, '#990000'],
  ['Target/Actual', 100, false, '#990000'],
  ['Actual-Target', 99, true, '#990000'],
])('shows %s with %d %% in the right colour', (way, percent, hasResult, colour) => {
  const measure = { way, hasResult }
  expect(colorgetforact_perantage(percent, measure)).toBe(colour)
  expect(isReached(percent, measure)).toBe(colour !== '#990000')
})

test.each([
  ['a level in between', [{ rating: 2 }], { rating_id: 2, rating_superior_id: 3 }],
  ['the last level', [{ rating: 3 }], { rating_id: 3, rating_superior_id: 'no_rating_superior_id' }],
  ['no base rating', [], { rating_id: 2, rating_superior_id: 'no_rating_superior_id' }],
  ['an unknown level', [{ rating: 9 }], { rating_id: 9, rating_superior_id: 'no_rating_superior_id' }],
])('finds the level for a scorecard: %s', (_, base, set) => {
  // The levels are out of order on purpose: level 3 is found above level 2 only after sorting by
  // rating. Level 2 is also the tenant's base, which is used if the department has none, and then
  // no superior level is returned.
  const levels = [3, 1, 2].map((id) => ({
    id,
    description: '',
    rating: `${id}`,
    changeflag: id === 2 ? 'Y' : null,
  }))
  expect(ratingSet(levels, base)).toEqual(set)
})
