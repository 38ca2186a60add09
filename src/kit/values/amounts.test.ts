import { expect, test } from 'vitest'
import { fixtwo_Values, fixtwo_Values_amt, round_fixtwo_Values } from './amounts'
import { GetCodeForName, global_getNowTime } from './made-names'
import { withPadding } from './time-of-day'

test.each([
  [fixtwo_Values(3.456), '3.46'],
  [fixtwo_Values(1.005), '1.01'],
  [fixtwo_Values('12.5'), '12.50'],
  [fixtwo_Values(0), '0.00'],
  [fixtwo_Values(null), '0.00'],
  [fixtwo_Values(-0.001), '0.00'],
  [fixtwo_Values_amt(1234567.5), '12,34,567.50'],
  [round_fixtwo_Values(12.5, true), '13'],
  [round_fixtwo_Values(12.5, false), '12.50'],
  [withPadding(3_909_000), '05:09'],
  [GetCodeForName(' Spare parts (old)'), 'SPARE_PARTS_OLD'],
  [global_getNowTime('TASK', new Date(2024, 2, 5, 9, 7, 3, 45)), 'TASK_2024_3_5_9_7_3_45'],
])('%j is %j', (written, expected) => {
  expect(written).toBe(expected)
})
