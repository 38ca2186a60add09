/*
 * Covers the two sales and stock reports, from their plain functions up to whole screens. The
 * first tests call the workbook and figure functions directly. The others open a screen through
 * the test client, act as a user would and compare the requests sent with the filters chosen.
 */
import { expect, test } from 'vitest'
import { dayjs } from '@/kit/values/dates'
import { makeSheet } from '@/kit/values/sheets'
import { openClient } from '../../../test/client'
import { until } from '../../../test/person'
import { signColor, sumsOf } from './stock-figures'
import { workbookLines, workbookName } from './stock-workbook'

test('groups the columns of the workbook by sub-category, and lists the filters below', () => {
  // A blank means 0 only in the first three figures: `sale_pcs` and `wrk_pcs` come out as 0, while
  // `reorder_pcs` stays null and '4' stays text. No entry exists for 'Studded', so its five cells
  // are undefined and 'Plain' keeps its place under its heading.
  const entry = { sub_category: 'Plain', sale_pcs: null, stk_pcs: '4', wrk_pcs: '', reorder_pcs: null }
  const ranges = [{ range: '0-2', array: [{ ...entry, stock_rotation: 7 }] }]
  const fields = ['sale_pcs', 'stk_pcs', 'wrk_pcs', 'reorder_pcs', 'stock_rotation']
  expect(workbookLines(ranges, ['Studded', 'Plain'], { Branch: ['Delhi', 'Goa'], Segment: [] })).toEqual([
    [
      { text: 'Sno', rows: 2 },
      { text: 'Range', rows: 2 },
      { text: 'Studded', columns: 5 },
      null,
      null,
      null,
      null,
      { text: 'Plain', columns: 5 },
      null,
      null,
      null,
      null,
    ],
    [null, null, ...fields, ...fields],
    [1, '0-2', ...fields.map(() => undefined), 0, '4', 0, null, 7],
    [],
    ['Branch: Delhi, Goa'],
    ['Segment: null'],
  ])
  // The dashes, space and colons of '05-03-2024 14:07:09' all become underscores.
  expect(workbookName(dayjs('2024-03-05T14:07:09'))).toBe('Report_05_03_2024_14_07_09')
})

test('adds up figures and colours them', () => {
  const rows = [{ wt: 0.1 }, { wt: '0.2' }, { wt: 'none' }, { wt: null }]
  // In floating point, 0.1 + 0.2 is slightly more than 0.3, so this holds only with the rounding.
  // Text that is no number, and null, add nothing.
  expect(sumsOf(rows, ['wt'])).toEqual({ wt: 0.3 })
  expect([0, '5', -1].map(signColor)).toEqual(['green', 'green', 'red'])
})

test('each filter narrows the next ones, and the report covers the first sub-category left', async () => {
  const client = await openClient('/sales_stock_kzm')
  await client.see('Total')
  const [first] = client.sent('GET', 'tapi/get_sales_stock_kzm')
  // The report sent on opening has no filters and no period.
  expect(first!.query.toString()).toBe('branch=no&segment=no&product=no&sub_product=no&design_cls=no')

  const reports = () => client.sent('GET', 'tapi/get_sales_stock_kzm')
  await client.click('Apply')
  await until(() => reports().length === 2, 'the second report')
  // Opening the screen picks the first sub-category but leaves it out of that first report, so
  // Apply is the first to send it.
  expect(reports()[1]!.query.get('design_cls')).toBe('Plain')

  await client.choose('Branch', 'Jaipur')
  await client.click('Apply')
  // A filled filter is a list and is sent as `branch[]`; an empty one is sent as plain
  // `branch=no`.
  await until(() => reports().some(({ query }) => query.get('branch[]') === 'Jaipur'), 'the branch asked for')
  expect(reports().at(-1)!.query.get('no_of_months')).toBe('6')

  // The loading cover also disappears after a failed request.
  client.fail('GET', 'tapi/get_sales_stock_kzm')
  await client.click('Studded')
  await client.see('could not be loaded')
  expect(document.querySelector('[aria-label="Please wait"]')).toBeNull()

  // A 404 counts as a report without rows, so the empty text appears instead of the failure
  // message.
  client.fail('GET', 'tapi/get_sales_stock_kzm', 404)
  await client.click('Plain')
  await client.see('Nothing was sold and nothing is in stock')
})

test('a new sub-division clears the filters after it', async () => {
  const client = await openClient('/sales_stock_hestrel')
  await client.see('Total')
  await client.choose('Division', 'Gold')
  await client.choose('Sub Division', 'Gold chains')
  await client.choose('Category', 'Engagement rings')
  // The category was chosen under 'Gold chains', so it has to go back to 'no'. The division comes
  // before the sub-division and stays.
  await client.choose('Sub Division', 'Gold rings')
  await client.click('Apply')
  await client.see('Total')
  expect(Object.fromEntries(client.sent('GET', 'tapi/get_sales_stock_hestrel').at(-1)!.query)).toEqual({
    branch: 'no',
    division: 'Gold',
    sub_division: 'Gold rings',
    category: 'no',
    design: 'no',
    design_cls: 'no',
    no_of_months: '6',
    no_of_weeks: '4',
    rotation: 'no',
  })
})

test('turns the names in a workbook into categories, and rejects a workbook without names', async () => {
  const client = await openClient('/sales_stock_hestrel')
  await client.click('Upload')
  const upload = async (heading: string, ...names: string[]) => {
    const sheet = await makeSheet(
      [{ text: heading, value: 'name' }],
      names.map((name) => ({ name })),
    )
    await client.attach('Excel workbook', new File([sheet], 'names.xlsx'))
  }
  // This heading is not the expected one, so the workbook is turned down before any request.
  await upload('weight_Range', 'Tiaras')
  await client.see('Missing Columns: name')
  expect(client.sent('POST', 'tapi/category_upload')).toEqual([])

  // Row 1 is the heading, so the repeated name is in row 3. It is left out, and the first 'Tiaras'
  // is still uploaded.
  await upload('Name', 'Tiaras', 'Tiaras')
  await client.see('because an earlier row has the same name: Row 3: Tiaras')
  await upload('Name', 'Crowns')
  await until(() => !document.querySelector('.v-dialog'), 'the end of the dialog')
  await client.see('Category uploaded successfully')
  expect(client.sent('POST', 'tapi/category_upload')).toMatchObject([
    { body: { category: [{ name: 'Tiaras' }] } },
    { body: { category: [{ name: 'Crowns' }] } },
  ])
})
