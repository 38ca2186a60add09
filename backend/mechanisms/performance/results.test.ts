/*
 * Checks that rounding corrects floating-point errors and that achievement tells an entered 0 from
 * a missing result.
 */
import { expect, test } from 'vitest'
import type { Row } from '../../engine/table'
import { achievement, rounded } from './results'

test.each([
  [(3 / 100) * 15.5, 0.47],
  [1014.06 * 1.25, 1267.58],
  [1.005, 1.01],
  [-1.005, -1.01],
  [0.4649, 0.46],
])('rounds %s to %s', (value, written) => expect(rounded(value)).toBe(written))

test.each([
  ['Target-Actual', 100],
  ['Actual-Target', 0],
  ['Target/Actual', 100],
  ['Actual/Target', -100],
])(
  'with the formula %s, an entered 0 counts, but a missing result does not',
  (age_variance_formula, best) => {
    const kpi = { age_variance_formula } as unknown as Row
    // With target 5 and actual 0, "Actual/Target" gives (0 - 5) / 5, so -100, while null gives 0
    // for each formula.
    expect([achievement(kpi, 5, 0), achievement(kpi, 5, null)]).toEqual([best, 0])
  },
)
