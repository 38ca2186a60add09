/*
 * Checks the calculations behind the lift form without a server or a rendered page: age, proposed
 * reference numbers, address lines, spares and attributes. The spare and attribute tests follow
 * the data all the way, from stored records into groups and back into the rows that are saved. Ids
 * appear as numbers in one place and strings in another on purpose, since both forms have to
 * match.
 */
import { expect, test } from 'vitest'
import { proposedReference, type ReferenceType } from '../reference'
import { addressLines } from './address-lines'
import { answersOf, attributeGroups, attributeRows, groupsOfDrive, storedAttribute } from './attributes'
import { liftAge } from './lift-age'
import {
  changesByHand,
  pickedSpare,
  spareEntries,
  spareGroups,
  spareRows,
  withChanges,
  type Spare,
} from './spares'

// One day before the fifth anniversary the age is still 4. In the second row the handover was at
// 18:30, and only counting from the start of that day gives 5. The "TPN" row ignores its handover
// date and counts from 2015-01-01, which makes exactly 10.
test.each<[ReferenceType | null, string | null, string, string, number | null]>([
  ['LO', '2020-06-15', '', '2025-06-14', 4],
  ['LO', '2020-06-15T18:30:00', '', '2025-06-15', 5],
  ['LO', null, '2015', '2025-06-15', null],
  ['TPN', '2020-06-15', '2015', '2025-01-01', 10],
  ['MOD', null, '2015', '2025-12-31', 10],
  ['MOD', null, '', '2025-12-31', null],
  [null, '2020-06-15', '2015', '2025-12-31', null],
])(
  'a lift (%s), handed over on %s and installed in "%s", is on %s %s years old',
  (reference_type, date, year, day, age) => {
    expect(liftAge({ reference_type, cust_handover_date: date, year_of_installation: year }, day)).toBe(age)
  },
)

// The proposal is the count plus one, padded to three digits. Longer numbers are not cut, so 999
// leads to "1000".
test.each([
  [0, '001'],
  [41, '042'],
  [999, '1000'],
])('after %s numbers, proposes %s', (count, number) => {
  expect(proposedReference(count)).toBe(number)
})

test('leaves missing parts out of an address', () => {
  const whole = { plotno: '12', streetsector: 'Ring Road', area: 'Saket', landmark: 'Mall' }
  const place = { city_name: 'New Delhi', pincode: '110001', state_name: 'Delhi', country: 'India' }
  expect(addressLines({ ...whole, ...place })).toEqual([
    '12, Ring Road,',
    'Saket, Mall, New Delhi-110001,',
    'Delhi, India.',
  ])
  // The result keeps three entries even if nothing is known for the last one. The missing area and
  // landmark leave no commas behind.
  expect(addressLines({ streetsector: 'Ring Road', city_name: '', pincode: '110001' })).toEqual([
    'Ring Road,',
    '110001,',
    '',
  ])
})

test('keeps spares that were added or removed by hand when the category of a lift changes, and changes again', () => {
  // Shorthand for a list of spares, in which "+" marks an additional one. Only the two fields that
  // matter here are filled, hence the cast.
  const spares = (text: string) =>
    text
      .split(' ')
      .map((name) => ({
        spare_id: name.replace('+', ''),
        spare_flag: name.endsWith('+') ? 'Additional' : 'Exist',
      })) as Spare[]
  // The reverse of `spares`, so that expected lists can be written in the same shorthand.
  const textOf = (own: Spare[]) =>
    own.map(({ spare_id, spare_flag }) => `${spare_id}${spare_flag === 'Exist' ? '' : '+'}`).join(' ')
  const [geared, gearless, home] = ['sensor rope', 'sensor belt lamp', 'rope belt'].map(spares) as [
    Spare[],
    Spare[],
    Spare[],
  ]
  // The sensor was removed, and the lamp added.
  const first = changesByHand(spares('rope lamp+'), geared)
  // The lamp has no "+" here because the new category contains it anyway. The sensor stays out
  // although this category has it too.
  const inGearless = withChanges(gearless, first)
  expect(textOf(inGearless)).toBe('belt lamp')
  // The earlier changes have to be passed on: "belt lamp" alone no longer shows that the lamp was
  // added by hand. Without them, the lamp would be lost in the next category.
  const second = changesByHand(inGearless, gearless, first)
  const inHome = withChanges(home, second)
  expect(textOf(inHome)).toBe('rope belt lamp+')
  // Back in the first category, the sensor is still removed, although the category in between had
  // no sensor to remove.
  expect(textOf(withChanges(geared, changesByHand(inHome, home, second)))).toBe('rope lamp+')
})

test('puts spares into their groups, and saves them from there', () => {
  const groups = [
    { id: 1, group_name: 'Doors' },
    { id: 2, group_name: 'Cabin' },
  ]
  const roller: Spare = {
    spare_group_id: '1',
    spare_id: 7,
    spare_name: 'Rollers',
    policy_id: 3,
    spare_flag: 'Exist',
  }
  // The group id of the roller is the string "1", and still has to match the group with the number
  // 1.
  const [doors, cabin] = spareGroups(groups, [roller])
  expect(cabin!.spare_set).toEqual([])
  const policy = { id: 3, ptype: 'Comprehensive' }
  // The rollers are already among the spares in the last argument, so they stay "Exist" despite
  // the id "7" instead of 7. The sensors are not, and become "Additional".
  doors!.spare_set.push(
    pickedSpare({ id: '7', spare_parts_name: 'Rollers' }, doors!, policy, [roller]),
    pickedSpare({ id: 8, spare_parts_name: 'Sensors' }, doors!, policy, [roller]),
  )
  const rows = spareRows(spareEntries([...doors!.spare_set, ...cabin!.spare_set]), 5, '')
  expect(rows.map(({ spare_flag }) => spare_flag)).toEqual(['Exist', 'Exist', 'Additional'])
  // The saved row renames `spare_id` to `spare_parts_id` and leaves out the name of the spare.
  expect(rows[2]).toEqual({
    customer_no: null,
    entity_id: 1,
    policy_id: 3,
    spare_flag: 'Additional',
    spare_group_id: 1,
    spare_parts_id: 8,
    lift_id: 5,
  })
})

test('puts attributes into their groups, and saves them from there, including hidden groups', () => {
  const answer = { attribute_lookup_group_id: 1, value_text: null, value_des: null }
  const attributes = [
    { ...answer, attribute_lookup_type_id: 4, name: 'Finish', field_type: 'List', value_des: 9 },
    { ...answer, attribute_lookup_type_id: 5, name: 'Height', field_type: 'Numeric', value_text: '2100' },
    { ...answer, attribute_lookup_type_id: 6, name: 'Oil', field_type: 'Text', attribute_lookup_group_id: 2 },
  ].map(storedAttribute)
  // The first group lists its drive types as "3" and 4, and has to be found for 3. The second has
  // none, so it is hidden for every drive type.
  const groups = attributeGroups(
    [
      { id: 1, name: 'cabin', drive_type: ['3', 4] },
      { id: 2, name: 'oil', drive_type: null },
    ],
    attributes,
  )
  expect(groupsOfDrive(groups, 3).map(({ group_name }) => group_name)).toEqual(['cabin'])
  // An answer from a list is saved in `value_des`, any other in `value_text`, with null in the
  // other field. The hidden attribute 6 still gets a row.
  expect(
    attributeRows(groups, 5, answersOf(attributes)).map((row) => [
      row.attribute_lookup_type_id,
      row.value_text,
      row.value_des,
    ]),
  ).toEqual([
    [4, null, 9],
    [5, '2100', null],
    [6, null, null],
  ])
})
