/*
 * Plays through the business plan page as a manager and compares what the page shows with what the
 * backend has stored. Most tests start with `open`, which stores a goal with its figures, opens
 * them on the page and returns functions that act behind the page: `stored` reads the saved
 * results, while `enter` and `set` add figures as another user would. The page works with the real
 * date, so the months and years used here are derived from today instead of being fixed.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { withOtherForms, withTextSwitches } from '../../../test/other-forms'

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']
const now = new Date()
const thisMonth = MONTHS[now.getMonth()]!
/**
 * Five places further on, wrapping at the end of the list: October (9) gives 14 % 12 = 2, "Mar".
 * It can never be the current month.
 */
const otherMonth = MONTHS[(now.getMonth() + 5) % 12]!
/**
 * Years begin in April here. In May 2025, `ends` is 2026 and the names are "2024-25" and
 * "2025-26"; in February 2025, it is 2025 and they are "2023-24" and "2024-25".
 */
const ends = now.getFullYear() + (now.getMonth() > 2 ? 1 : 0)
const [lastYear, year] = [ends - 1, ends].map((end) => `${end - 1}-${String(end).slice(-2)}`)

type Figures = Record<string, string>

/** Opens the business plan with one goal that has these targets and results, by month or period. */
async function open(
  targets: [year?: string, values?: Figures],
  results: [year?: string, values?: Figures],
  inForm = withOtherForms,
  backend = createBackend(),
) {
  const goal = backend.insert('buisness_plan', {
    goal: 'Answer letters',
    uom_id: 1,
    kpi_type_id: [1],
    department_id: 1,
    period: 'Monthly',
    entity_id: 1,
  })
  // The name tells months from periods: "Apr" has three characters, "Q1" has two. For targets,
  // `field` is "value" and replaces the "10" above it. For results it is "actual_value", so the
  // target stored with them stays 10, which is why later checks read "7 of 10". An empty list
  // inserts nothing.
  const insert = (table: string, [of, values = {}]: typeof targets, field: string) => {
    for (const [month, value] of Object.entries(values))
      backend.insert(table, {
        goal_id: goal.id,
        dept_id: 1,
        entity_id: 1,
        year: of,
        month,
        monthly: month.length > 2,
        value: '10',
        [field]: value,
      })
  }
  const enter = (...figures: typeof results) => insert('business_actuals', figures, 'actual_value')
  const set = (...figures: typeof targets) => insert('business_targets', figures, 'value')
  set(...targets)
  enter(...results)
  // Reads the backend directly, not the page. If a month has several rows, the last one wins in
  // the object.
  const stored = (of = year) =>
    Object.fromEntries(
      backend
        .rows('business_actuals')
        .filter((row) => row.goal_id === goal.id && row.year === of)
        .map(({ month, value, actual_value }) => [month, `${actual_value} of ${value}`]),
    )
  const client = await openClient('/business_plan', { as: 'manager', backend: inForm(backend) })
  await client.choose('Goal', 'Answer letters')
  await client.click('Apply')
  await client.click('Targets and actuals Answer letters')
  return { client, stored, enter, set }
}

test('saves a goal once after a lost response, with its correction, and starts the next one from it', async () => {
  const client = await openClient('/business_plan?flag=add', { as: 'manager' })
  const form = await client.beside('Goal Statemnet')
  await form.fill('Goal Statemnet', 'Open a stall')
  await form.click('Save')
  await form.see('Kpi is required')
  await form.choose('Uom', 'Number')
  await form.choose('Select Department', 'Sales')
  await form.choose('Period', 'Annual')
  // The missing KPI must stop the first save before a request is made.
  expect(client.sent('POST', 'tapi/buisness_plan')).toHaveLength(0)
  await form.choose('Kpi', 'Orders won', 'Visits done')
  const goals = () => client.backend.rows('buisness_plan')
  const before = goals()
  // The goal is saved, but the page does not learn of it. The next save must therefore correct
  // that goal with the new text instead of adding a second one.
  client.cutOff('POST', 'tapi/buisness_plan')
  await form.click('Save')
  await client.see('cannot be reached')
  client.reconnect()
  await form.fill('Goal Statemnet', 'Open a shop')
  await form.click('Save')
  await client.at('/business_plan')
  expect(goals()).toEqual([
    ...before,
    expect.objectContaining({ goal: 'Open a shop', period: 'Annual', entity_id: 1 }),
  ])
  await client.click('Add goal')
  expect(await client.valueOf('Goal Statemnet')).toBe('Open a shop')
  // Typing replaces the previous statement.
  const { selectionStart, selectionEnd } = document.activeElement as HTMLInputElement
  expect([selectionStart, selectionEnd]).toEqual([0, 'Open a shop'.length])
})

test('edits a goal whose unit and KPIs the server only names', async () => {
  const backend = createBackend({ withProposals: false })
  const goal = (text: string, uom_id: number | undefined, kpi_type_id: number[] | null) =>
    backend.insert('buisness_plan', { goal: text, uom_id, kpi_type_id, department_id: 1, entity_id: 1 }).id
  const [unit, twin] = ['Shops', 'Stalls'].map((name) => backend.insert('uom', { name, entity_id: 1 }))
  const kpis = backend.rows('tbl_kpi_additions').map(({ id }) => id)
  const goals = [goal('Open a shop', unit!.id, kpis.slice(0, 2)), goal('Open a stall', twin!.id, null)]
  // Now two units are called "Stalls". The name alone no longer tells which one the goal has, so
  // the form has to ask for it again instead of picking one.
  backend.insert('uom', { name: 'Stalls', entity_id: 1 })
  const stored = (id?: number) => backend.row('buisness_plan', { id })
  const client = await openClient('/business_plan', { as: 'manager', backend })
  const edit = async (goal: string) => {
    await client.choose('Goal', goal)
    await client.click('Apply')
    await client.click(`Edit ${goal}`)
  }

  await edit('Open a shop')
  await client.fill('Goal Statemnet', 'Open two shops')
  await client.click('Save')
  await client.missAfterwards('Edit goal')
  // Only the statement was edited. The unit and the KPIs, which the form had to find by their
  // names, must come back with the same ids.
  expect(stored(goals[0])).toMatchObject({ uom_id: unit!.id, kpi_type_id: kpis.slice(0, 2) })

  await edit('Open a stall')
  await client.click('Save')
  await client.see('Choose again: Stalls')
  await client.choose('Uom', 'Shops')
  await client.click('Save')
  await client.missAfterwards('Edit goal')
  expect(stored(goals[1])).toMatchObject({ uom_id: unit!.id })
})

test('correcting a month leaves the others unchanged, even after a different choice of months', async () => {
  const { client, stored } = await open([], [year, { [otherMonth]: '7', [thisMonth]: '8' }])
  await client.click('Edit')
  await client.see('Edit actuals')
  await client.choose('Select Month', otherMonth)
  // The other choice of months must not drop the row of the current month or its saved result.
  expect(await client.valueOf(`${thisMonth}, Actual`)).toBe('8')
  await client.fill(`${thisMonth}, Actual`, '12')
  await client.click('Save')
  await client.see('Updated Sucessfully')
  expect(stored()).toEqual({ [otherMonth]: '7 of 10', [thisMonth]: '12 of 10' })
})

test('correcting a year without results creates them, and leaves the year before unchanged', async () => {
  const { client, stored } = await open([year, { [thisMonth]: '30' }], [lastYear, { [thisMonth]: '7' }])
  await client.click('Edit')
  // The only results belong to the year before, so the table starts with that year. All its months
  // are locked for corrections, and the message for a closed table appears.
  await client.see('Only the current month can be changed here')
  await client.choose('Choose Year', year!)
  expect(await client.valueOf(`${thisMonth}, Actual`)).toBe('')
  await client.fill(`${thisMonth}, Actual`, '12')
  await client.click('Save')
  await client.see('Updated Sucessfully')
  // The new result takes over the target of its own year, 30. The old one keeps the 10 that was
  // stored with it.
  expect([stored(lastYear), stored()]).toEqual([{ [thisMonth]: '7 of 10' }, { [thisMonth]: '12 of 30' }])
})

test('corrects saved results and adds new ones together, and adds them only once after a lost response', async () => {
  const { client, stored } = await open([year, { Q1: '10', Q2: '20', Q3: '30' }], [year, { Q1: '9' }])
  await client.click('Edit')
  await client.fill('Q1, Actual', '8')
  await client.fill('Q2, Actual', '18')
  // Q1 has a saved result and is corrected with a PUT, while Q2 is new and needs this POST. Only
  // the response to the new one is lost.
  client.cutOff('POST', 'tapi/business_actuals_multiple_insert')
  await client.click('Save')
  await client.see('cannot be reached')
  client.reconnect()
  await client.fill('Q2, Actual', '19')
  await client.click('Save')
  await client.see('Updated Sucessfully')
  expect(stored()).toEqual({ Q1: '8 of 10', Q2: '19 of 20' })
  // The second save must recognise that Q2 is already stored and correct it from 18 to 19. Another
  // POST would add it twice.
  expect(client.sent('POST', 'tapi/business_actuals_multiple_insert')).toHaveLength(1)
})

test('accepts late results, and keeps those that others have entered', async () => {
  const targets = { Q1: '10', Q2: '20', Q3: '30', Q4: '40' }
  const { client, stored, enter } = await open([lastYear, targets], [lastYear, { Q1: '9' }])
  await client.click('Track')
  await client.see(`${year} has no targets yet. These are the figures of ${lastYear}.`)
  // Every period of a past year is locked, so there is nothing to save until late results are
  // asked for.
  expect(client.offers('Save')).toBe(false)
  await client.click('Enter late results')
  await client.fill('Q2, Actual', '18')
  await client.fill('Q4, Actual', '36')
  // Both results arrive after the table was filled. Q2 collides with a typed value and needs a
  // warning, whereas Q3 was left empty and must simply survive the save.
  enter(lastYear, { Q2: '17', Q3: '27' })
  await client.click('Save')
  await client.see('Someone else has changed the result of Q2 in the meantime')
  await client.click('Save')
  await client.see('Updated Sucessfully')
  // `enter` stores results with a target of 10. "27 of 30" therefore shows that the save sent Q3
  // as well, with the other user's result and the real target.
  expect(stored(lastYear)).toEqual({ Q1: '9 of 10', Q2: '18 of 20', Q3: '27 of 30', Q4: '36 of 40' })
  expect(stored()).toEqual({})
})

test('warns before it replaces targets that others have set, and keeps those of empty rows', async () => {
  const { client, set } = await open([year, { Apr: '10', Jun: '15' }], [])
  set(lastYear, { Apr: '5', Jul: '' })
  const sent = () => client.sent('POST', 'tapi/business_targets_multiple_insert')
  await client.click('Set Goal')
  await client.see(`Goal Already Set for this kpi! It has targets for ${lastYear}, ${year}.`)
  await client.click('ok')
  await client.choose('Select Month', 'Apr', 'May', 'Jun', 'Jul')
  await client.fill('Apr, Target', '12')
  await client.fill('May, Target', '20')
  // May now differs from the typed 20 and causes the warning. Jun was left empty, so nothing typed
  // is at stake there.
  set(year, { May: '30', Jun: '45' })
  await client.click('Save')
  await client.see('Someone else has set the target of May in the meantime')
  expect(sent()).toEqual([])
  await client.click('Save')
  await client.see('Goal Set Sucessfully')
  // In the order of the chosen months: Apr as typed, May as typed because the second save confirms
  // it, Jun with the 45 of the other user instead of the earlier 15, and Jul empty, since it has
  // no target in this year.
  const values = ['12', '20', '45', null].map((value) => expect.objectContaining({ value }))
  expect(sent()).toMatchObject([{ body: { business_target: values } }])
})

test('shows the latest result of a month, even if the server has kept the earlier one', async () => {
  const { client } = await open([year, { [thisMonth]: '10' }], [year, { [thisMonth]: '7' }])
  await client.click('Track')
  await client.fill(`${thisMonth}, Actual`, '8')
  await client.click('Save')
  await client.click('ok')
  await client.click('Targets and actuals Answer letters')
  await client.click('Edit')
  await client.see('Edit actuals')
  // "Track" adds a result instead of changing the saved one, so the backend may hold both 7 and 8
  // for this month. The table must pick the newer.
  expect(await client.valueOf(`${thisMonth}, Actual`)).toBe('8')
})

test('shows the achievement of every year', async () => {
  // One year has just a target and the other just a result, yet both must be offered.
  const { client } = await open([year, { Q1: '10' }], [lastYear, { Q2: '7' }])
  await client.click('View Achievement')
  await client.see(`By period ${year}`)
  await client.choose('Choose Year', lastYear!)
  await client.see(`By period ${lastYear}`)
})

test('opens the tab that the figures belong to, even if the server sends its switches as text', async () => {
  // Any text that is not empty counts as true in JavaScript, even "false". Without a conversion,
  // the figure for Q1 would pass as a monthly one and open the tab for months.
  const { client } = await open([year, { Q1: '10' }], [], withTextSwitches)
  await client.click('Track')
  await client.see('Select Frequency')
  expect(client.reads('Select Month')).toBe(false)
})
