/*
 * Tests the slab forms through a client with a test backend, and `gapHint` directly. The form
 * tests compare the stored rows or the requests sent after failed saves, an empty form and an edit
 * of a single field.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'
import { until } from '../../../test/person'
import { gapHint } from './slab'

type Client = Awaited<ReturnType<typeof openClient>>

/**
 * Returns the rows stored after the first `before` ones, reduced to the fields to compare.
 */
const added = ({ backend }: Client, before: number) =>
  backend
    .rows('slab')
    .slice(before)
    .map(({ from, to, percentage, range, checklist_ids, product_flag }) => ({
      from,
      to,
      percentage,
      range,
      checklist_ids,
      product_flag,
    }))

test('keeps unsaved rows in the form, and saves none twice', async () => {
  const client = await openClient('/slab/checklist/add')
  const before = client.backend.rows('slab').length
  await client.choose('Checklists', 'Month end')
  // One POST fails and another loses its response, yet only one of the two rows may be reported as
  // unsaved.
  client.fail('POST', 'tapi/slab')
  client.loseResponse('POST', 'tapi/slab')
  await client.click('Save')
  await client.see('1 of 2 rows could not be saved')
  await client.click('Save')
  await client.at('/slab')
  expect(client.reads('could not be saved')).toBe(false)

  const { id } = client.backend.row('chcklistmasters', { name: 'Month end' })
  const shared = { range: '', checklist_ids: [id], product_flag: 'MIROVANE_CHCK' }
  // The retried row may be stored after the other one, so the order is fixed by `from`.
  const rows = added(client, before).sort((a, b) => Number(a.from) - Number(b.from))
  expect(rows).toEqual([
    { ...shared, from: 0, to: 0, percentage: 100 },
    { ...shared, from: 1, to: null, percentage: 0 },
  ])
})

test('saves nothing if there are no rows', async () => {
  const client = await openClient('/slab/checklist/add')
  // A new form starts with two rows, so both have to be removed.
  await client.click('Remove')
  await client.click('Remove')
  await client.click('Save')
  await client.at('/slab')
  expect(client.sent('POST', 'tapi/slab')).toEqual([])
})

test('an edit keeps all fields that were not changed', async () => {
  const client = await openClient('/slab')
  await client.see('Tickets')
  // The copy keeps the old values even if the backend changes its row in place.
  const before = { ...client.backend.rows('slab')[2]! }
  await client.goTo(`/slab/checklist/edit/${before.id}`)
  await until(() => client.offers('Save'), 'the slab')
  await client.fill('Score in %', '10')
  await client.click('Save')
  await client.at('/slab')
  expect(client.backend.rows('slab')[2]).toMatchObject({
    ...before,
    percentage: 10,
    updated_at: expect.anything(),
    updated_by: 1,
  })
})

// Each range is [from, to, percentage]. From 3 to 4 the gap is 1, above the tolerance of 0.011, so
// the hint is to enter 3. From 3 to 3.01 it is about 0.01, which passes.
test.each([
  ['a range from 0 never counts', [[0, 3, 90]], '0 never counts. Enter 0.00001'],
  ['work done in time needs no range', [[0, 0, 100]], ''],
  ['an empty row', [[null, null, null]], ''],
  [
    'half a day falls between two ranges',
    [
      [0.01, 3, 90],
      [4, 7, 50],
    ],
    'Enter 3. Days in between score 0 %',
  ],
  [
    'the next range follows directly',
    [
      [0.01, 3, 90],
      [3.01, 7, 50],
    ],
    '',
  ],
  [
    'the next range scores 0 as well',
    [
      [0, 0, 100],
      [1, null, 0],
    ],
    '',
  ],
  [
    'the first minutes fall between two ranges',
    [
      [0, 0, 100],
      [0.01, 3, 90],
    ],
    'Enter 0.00001. The first 14 minutes score 0 %',
  ],
  [
    'the first day falls between two ranges',
    [
      [0, 0, 100],
      [3, null, 0],
      [1, 3, 50],
    ],
    'Enter 0.00001. Days in between score 0 %',
  ],
  [
    'a range without an end counts before the others',
    [
      [0, 0, 100],
      [1, 3, 50],
      [1, null, 0],
    ],
    'Overrides 1 to 3 days. Enter 3',
  ],
  [
    'a range without an end follows the last one',
    [
      [1, 3, 50],
      [0.00001, 1, 90],
      [3, null, 10],
    ],
    '',
  ],
])('says which days a slab leaves out: %s', (_, ranges, hint) => {
  const rows = ranges.map(([from, to, percentage]) => ({ from: from!, to: to!, percentage: percentage! }))
  // The hint is for the last range. If that one has an end, it is compared only with the row
  // before it, so the order of the ranges matters.
  expect(gapHint(rows, rows.length - 1)).toBe(hint)
})
