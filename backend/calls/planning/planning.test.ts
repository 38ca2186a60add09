/*
 * Drives the planning calls through a signed-in user and compares what is stored with what is read
 * back. `open` gives each test a backend with a fixed clock and one monthly goal, and returns
 * helpers bound to that goal. Tests send targets or actuals with `send`, then look at them through
 * `values` or `read`. The fixed clock matters to the report, which picks its year from the current
 * date.
 */
import { expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { signIn } from '../../testing'

/** A Wednesday in the last month of the year that began in April 2025. */
const now = () => new Date(2026, 2, 4, 9)

async function open(role = 'Manager') {
  const backend = createBackend({ now })
  const call = await signIn(role, 'acme', backend)
  const planning = {
    goal: 'Grow',
    uom_id: 1,
    kpi_type_id: [1],
    department_id: 1,
    period: 'Monthly',
    entity: '1',
  }
  // Inserted directly instead of through a call, so the goal exists whatever the role may do.
  const goal_id = backend.insert('buisness_plan', { ...planning, entity_id: 1 }).id
  const send = async (address: string, rows: object[], method = 'POST') => {
    // The rows travel under a key that follows from the address: `bulk_update_business_actual` has
    // no "target" in it, so its rows go under `business_actual`.
    const wrapper = address.includes('target') ? 'business_target' : 'business_actual'
    // Each row is spread over these defaults, so a test can replace one, such as `year` or
    // `monthly`.
    const shared = { goal_id, dept_id: 1, year: '2025-26', active: true, monthly: true, entity: '1' }
    return call(method, `/tapi/${address}`, { [wrapper]: rows.map((row) => ({ ...shared, ...row })) })
  }
  const read = async (address: string) => (await call('GET', `/tapi/${address}`)).body.data as Row[]
  // Empty parts are dropped: a row for Q1 without a value reads "Q1", and April with target 10 and
  // result 9 reads "Apr 10 9".
  const values = async (kind: 'target' | 'actual') =>
    (await read(`get_business_${kind}_dataset/?id=${goal_id}`))
      .map(({ month, value, actual_value }) => [month, value, actual_value].filter(Boolean).join(' '))
      .join(', ')
  return { call, goal_id, send, read, values }
}

test('keeps every value that is sent, sorted by year and month', async () => {
  const { send, values } = await open()
  await send('business_targets_multiple_insert', [
    { month: 'May', value: '20' },
    { month: 'Apr', value: '10' },
    { month: 'Apr', value: '5', year: '2024-25' },
  ])
  await send('business_targets_multiple_insert', [
    { month: 'May', value: '30' },
    { month: 'Q2', value: null, monthly: false },
    { month: 'Q1', value: null, monthly: false },
  ])
  // The earlier year comes first. May has index 1 and Q1 counts as 1 too, so the stable sort
  // leaves them in the order they were sent, while Q2 moves behind Q1.
  expect(await values('target')).toBe('Apr 5, Apr 10, May 20, May 30, Q1, Q2')
})

test('lets users who can see a plan correct it, even to an empty value', async () => {
  const { call, send, goal_id, values } = await open()
  await send('business_actuals_multiple_insert', [{ month: 'Apr', value: '10', actual_value: '9' }])
  const [row] = (await call('GET', `/tapi/get_business_actual_dataset/?id=${goal_id}`)).body.data as [Row]
  await send(
    'bulk_update_business_actual',
    [{ id: row.id, month: 'Apr', value: '10', actual_value: null }],
    'PUT',
  )
  expect(await values('actual')).toBe('Apr 10')
  // This opens a second backend with its own goal, so the refusal comes from the role and not from
  // the rows above.
  const technician = await open('Technician')
  expect((await technician.send('business_targets_multiple_insert', [{ month: 'Apr' }])).status).toBe(403)
})

test('reports every month of each goal, for the current year unless another one is asked for', async () => {
  const { send, read, goal_id } = await open()
  const rows = async (year: string) => {
    const lines = await read(`get_business_reports?entity=1&year=${year}&dept=no_dept&goal=${goal_id}`)
    expect(lines).toHaveLength(12)
    return [lines[0]!.result1, lines[0]!.result2]
  }
  expect(await rows('no_year')).toEqual(['Apr-Target-', 'Apr-Actual-'])
  // The value is the start of the year, such as "24" for 2024-25, so a line shows which year it
  // was taken from.
  for (const year of ['2024-25', '2025-26', '2026-27'])
    await send('business_targets_multiple_insert', [{ month: 'Apr', value: year.slice(2, 4), year }])
  await send('business_actuals_multiple_insert', [{ month: 'Apr', actual_value: '7' }])
  // In March 2026 the current year is 2025-26, which wins over the later 2026-27 because it has
  // rows.
  expect(await rows('no_year')).toEqual(['Apr-Target-25', 'Apr-Actual-7'])
  expect(await rows('2024-25')).toEqual(['Apr-Target-24', 'Apr-Actual-'])
  // Without a goal in the query, other goals of the entity add their lines too.
  expect(await read('get_business_reports?entity=1&year=no_year&dept=no_dept&goal=no_goal')).not.toHaveLength(
    12,
  )
})

test('filters goals and strategies by the records that belong to them', async () => {
  const { read } = await open()
  const goals = await read('buisness_plan_filter?goal=nogoal&kpi[]=1&dept[]=1&dept[]=2&entity_id=1')
  expect(goals.map(({ goal }) => goal)).toEqual(['Grow'])
  expect(goals[0]).toMatchObject({ uom_name: 'Number', kpi_type_list: ['Visits on time'], kpi_type_id: [1] })
  const found = (goal: string) =>
    read(`strategy_filter?${goal}&strategy=nostrategy&objective[]=1&entity_id=1`)
  expect((await found('goal=nogoal')).length).toBeGreaterThan((await found('goal[]=1&goal[]=6')).length)
  expect(await found('goal[]=1&goal[]=6')).toHaveLength(2)
})
