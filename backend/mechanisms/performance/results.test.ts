import { expect, test } from 'vitest'
import { rounded } from './results'

test.each([
  [(3 / 100) * 15.5, 0.47],
  [1014.06 * 1.25, 1267.58],
  [1.005, 1.01],
  [-1.005, -1.01],
  [0.4649, 0.46],
])('rounds %s to %s', (value, written) => expect(rounded(value)).toBe(written))
