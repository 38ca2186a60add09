/*
 * Tests the pure functions behind the building form, without a page or a backend. They cover
 * changes of address, the number of blocks, splitting and merging blocks on saving, the choice of
 * areas, and contact dates. Expected values are written out in full, so that an entry which gets
 * lost or is added by mistake also fails the test.
 */
import { expect, test } from 'vitest'
import { dayjs } from '@/kit/values/dates'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { currentAreas, type Area } from '../address/current-areas'
import {
  formOf,
  mergeBlocks,
  updateOf,
  withBlocks,
  withNewAddress,
  withoutEmptyBlocks,
  type Block,
} from './building'
import { dayOf, momentOf } from './contact'

/**
 * With a null id the block counts as new, and without a name it counts as empty as well.
 */
const block = (id: number | null, block_wing: string | null = null): Block => ({
  id,
  block_wing,
  no_of_floors: null,
  no_of_lifts: null,
})

test('gives a new building the corrected address of its customer, except for what was entered', () => {
  const before = formOf({
    ownedby: 'Hill',
    plotno: '5',
    country: 'IN',
    state: 'DL',
    city: 'DEL',
    pincode: '110',
  })
  const now = formOf({
    ownedby: 'Hill',
    plotno: '6',
    country: 'IN',
    state: 'MH',
    city: 'BOM',
    pincode: '400',
  })
  // Blocks stay whether or not anything was entered in them, while untouched address fields follow
  // the customer.
  for (const blocks of [[block(null, 'A')], [block(null), block(null)]]) {
    const named = { buildingname: 'Mill', building_blocks: blocks }
    expect(withNewAddress({ ...before, ...named }, before, now)).toEqual({ ...now, ...named })
  }
  // The entered city NDL also keeps the state DL, since a region of mixed origin would be wrong.
  // The pincode is not part of the region and changes to 400.
  expect(withNewAddress({ ...before, plotno: '7', city: 'NDL' }, before, now)).toEqual({
    ...now,
    plotno: '7',
    state: 'DL',
    city: 'NDL',
  })
})

// '2.9' is rounded down to 2. A billion exceeds `MOST_BLOCKS`, and 'many' is not a number, so
// neither adds anything. Numbers below the present count never remove blocks.
test.each([
  [3, 0, 3],
  ['3', 1, 3],
  [1, 3, 3],
  [0, 2, 2],
  [-4, 2, 2],
  ['', 2, 2],
  [null, 0, 0],
  ['2.9', 0, 2],
  ['many', 1, 1],
  [1e9, 1, 1],
])('"%s" blocks, with %i already there, give %i', (asked, present, expected) => {
  const blocks = Array.from({ length: present }, (_, index) => block(index + 1))
  const made = withBlocks(blocks, asked)
  expect(made).toHaveLength(expected)
  // The blocks already there must come first and unchanged, since new ones are appended.
  expect(made.slice(0, present)).toEqual(blocks)
})

test('removes the empty blocks that a mistyped number has added', () => {
  const blocks = [block(1, 'A'), block(null), block(null), block(null, 'D'), block(5), block(null)]
  // Places 0 and 1 are within the entered number and stay even if empty. Beyond them, 'D' has a
  // name and block 5 an id, so only the two blank ones go.
  expect(withoutEmptyBlocks(blocks, '2')).toEqual([block(1, 'A'), block(null), block(null, 'D'), block(5)])
  // `toBe` demands the same array: six blocks do not exceed 6, and a blank or unreadable number
  // removes nothing.
  for (const count of ['6', '', 'many']) expect(withoutEmptyBlocks(blocks, count)).toBe(blocks)
})

test('offers areas that have not ended, and the one already chosen', () => {
  // Counted from today, so the test does not depend on the date on which it runs.
  const day = (days: number) => dayjs().add(days, 'day').format('YYYY-MM-DD')
  const rows: Area[] = [
    { id: 1, name: 'Today', effective_to: day(0) },
    { id: 2, name: 'Ended', effective_to: day(-1) },
    { id: 3, name: 'Chosen', effective_to: day(-1) },
    { id: 4, name: 'Unlimited', effective_to: null },
  ]
  // The chosen id is the text '3' while the row has the number 3. Both must count as the same
  // area, which is then offered although it has ended.
  const offered = currentAreas({ rows } as ListedRows<Area>, () => '3').rows
  expect(offered.map(({ name }) => name)).toEqual(['Today', 'Chosen', 'Unlimited'])
})

// Empty groups are sent as marker texts instead of empty arrays.
test.each([
  ['stored and new ones', [block(1), block(null, 'B')], [block(null, 'B')], [block(1)]],
  ['stored ones alone', [block(1)], 'no_values_insrt', [block(1)]],
  ['none', [], 'no_values_insrt', 'no_values_update'],
])('separates new and saved blocks: %s', (_, building_blocks, blocks_insrt, blocks_update) => {
  const form = { ...formOf({ buildingname: 'Mill' }), building_blocks }
  expect(updateOf(form, { id: 7, customer_id: 3, building_blocks: [] })).toMatchObject({
    blocks_insrt,
    blocks_update,
    building: { id: 7, customer_id: 3, buildingname: 'Mill', building_blocks },
  })
  // Without a customer in the stored building, the name is left out, too.
  expect(updateOf(form, { id: 7 }).building).not.toHaveProperty('buildingname')
})

test('keeps the blocks of two people, and creates no second block after a lost response', () => {
  const read = [block(1, 'A'), block(2, 'B')]
  const mine = [block(1, 'A'), block(2, 'Bee'), block(null, 'Sea')]
  const now = [block(1, 'Aye'), block(2, 'B'), block(3, 'C'), block(4, 'Theirs')]
  // In the earlier attempt the third block was called 'C', and block 3 now has that name. The
  // entered 'Sea' therefore takes over id 3 instead of becoming a new block. Block 1 was not
  // edited here and follows the other user's 'Aye', the edited 'Bee' stays, and 'Theirs' is
  // appended.
  const merged = mergeBlocks(mine, now, read, [...read, block(null, 'C')])
  expect(merged).toEqual([block(1, 'Aye'), block(2, 'Bee'), block(3, 'Sea'), block(4, 'Theirs')])
})

// The time of day is dropped, so 10:30 is written back as midnight. A text that is not a date
// becomes null in both directions.
test.each([
  ['2026-04-01T10:30:00', '2026-04-01', '2026-04-01 00:00:00'],
  ['2026-04-01', '2026-04-01', '2026-04-01 00:00:00'],
  ['no date', null, null],
  [null, null, null],
])('shows the contact date %s as %s and saves it as %s', (stored, day, written) => {
  expect(dayOf(stored)).toBe(day)
  expect(momentOf(dayOf(stored))).toBe(written)
})
