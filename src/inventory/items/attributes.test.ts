/*
 * Checks the values that are calculated or preset for an item's attributes, and the form in which
 * they are saved.
 */
import { expect, test } from 'vitest'
import { attributeBodies, withArea, withShelfLife, withTracking, type Attribute } from './attributes'

/**
 * Name and description are the same because tracking is found by name, but measures, area and
 * shelf life by description.
 */
const attribute = (name: string, attribute_text: Attribute['attribute_text'] = null): Attribute => ({
  id: name,
  name,
  description: name,
  field_type: 'Text',
  is_display: false,
  attribute_lookup_dataset: [],
  attribute_list_id: null,
  attribute_text,
})
const textOf = (attributes: Attribute[], name: string) =>
  attributes.find((one) => one.name === name)?.attribute_text

// A blank measure counts as 1, so 2 × 1 × 3 gives 6. A single measure stays the text "2.50". In
// floating point, 0.1 × 0.2 is slightly more than 0.02, which rounding to 12 digits removes.
// Without measures, the area is not touched.
test.each<[measures: Record<string, string | null>, area: unknown]>([
  [{ Length: '2', Breadth: null, Height: '3' }, 6],
  [{ Length: '2.50' }, '2.50'],
  [{ Height: null }, 1],
  [{ Length: '0.1', Breadth: '0.2' }, 0.02],
  [{}, 'as before'],
])('calculates the area from %o', (measures, area) => {
  const typed = Object.entries(measures).map(([name, value]) => attribute(name, value))
  expect(textOf(withArea([...typed, attribute('Sqft', 'as before')]), 'Sqft')).toBe(area)
})

test.each([
  ['a new item', 'No', false, 'Yes'],
  ['a stored item that says nothing', null, true, 'Yes'],
  ['a stored item', 'No', true, 'No'],
])('decides whether to track the expiry of %s', (_, stored, isStored, shown) => {
  const [tracking] = withTracking([attribute('Should Expiry be Tracked', stored)], isStored)
  expect(tracking!.attribute_text).toBe(shown)
})

test('saves hidden attributes too, and missing values as empty strings', () => {
  const cleared = withShelfLife([attribute('Shelf Life', 30), attribute('Sqft', 12)], null)
  const rows = attributeBodies(cleared, 5, { userId: '3', now: '' })
  expect(rows.map(({ attribute_text, created_by }) => [attribute_text, created_by])).toEqual([
    ['', 3],
    ['12', 3],
  ])
})
