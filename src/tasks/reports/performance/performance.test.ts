/*
 * Checks the performance report, first through the pure functions that shape its rows, then
 * through a client with a test backend. The client tests follow the ids of people into the
 * requests: the whole team, one employee, a department, or none when loading fails. They compare
 * the number of requests before and after a step to tell which parts were loaded again.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../../test/client'
import { withLargeTeam } from '../../../../test/large-team'
import { until } from '../../../../test/person'
import { complianceChip, departmentsOf, monthsOf } from './performance-rows'

const COUNT = 'tapi/assigned_tasks_Assigned_count'
const CARDS = 'tapi/assigned_tasks_employee_performance_report/filter'

// Covers both sides of the limits: below 50 is an error, from 50 a warning, from 80 a success. 0
// is a real value and keeps its colour, unlike null.
test.each([
  [null, '-', undefined],
  [0, '0%', 'error'],
  ['49.99', '49.99%', 'error'],
  [50, '50%', 'warning'],
  [80, '80%', 'success'],
])('shows a compliance of %s as %s', (percentage, text, color) => {
  expect(complianceChip(percentage)).toEqual({ text, color })
})

test('lists each department and month once, however many employees it has', () => {
  const employee = { assignedto: 'Farah', assignedId: 1, compliance_percentage: 0 }
  const service = { dept_id: 3, department_name: 'Service' }
  const none = { dept_id: null, department_name: null }
  // The ids 3 and "3" share one text key, so the later entry replaces the earlier and "3" remains.
  // The employee without a department is left out.
  expect(
    departmentsOf([service, { ...service, dept_id: '3' }, none].map((place) => ({ ...employee, ...place }))),
  ).toEqual([{ id: '3', name: 'Service' }])
  const may = { mnth: 'May 2022', compliance_percentage: '60.5' }
  // The null stays null, because turning it into a number would show 0 for a month without a
  // value.
  expect(monthsOf([may, may, { mnth: 'June 2022', compliance_percentage: null }])).toEqual([
    { name: 'May 2022', value: 60.5 },
    { name: 'June 2022', value: null },
  ])
})

test('starts with 2022 and the whole team, and can show a single employee', async () => {
  const client = await openClient('/task_performance_report', { as: 'manager' })
  await client.see('No tasks in this period')
  const [first] = client.sent('GET', CARDS)
  const team = first!.query.getAll('user_id[]')
  expect(team.length).toBeGreaterThan(1)
  // Repeated user_id[] entries collapse to one here, so only the single parameters are compared.
  expect(Object.fromEntries(first!.query)).toMatchObject({
    start_dt: '2022-01-01',
    end_dt: '2022-12-31',
    status: 'Status',
  })

  // Empty dates lift the limit to 2022 and are sent as the placeholders expected at the end.
  await client.fill('Start date', '')
  await client.fill('End date', '')
  await client.click('Apply')
  await client.see('Imran Sheikh')
  const asked = client.sent('GET', COUNT).length
  await client.click('Imran Sheikh')
  await until(() => client.sent('GET', COUNT).length > asked, 'the count of one employee')
  const { query } = client.sent('GET', COUNT).at(-1)!
  const imran = client.backend.row('users', { name: 'Imran Sheikh' })
  expect(query.getAll('user_id[]')).toEqual([String(imran.id)])
  expect([query.get('start_dt'), query.get('end_dt')]).toEqual(['Start_date', 'End_date'])
  // Opening and applying make two requests. Choosing an employee reloads the counts and charts but
  // leaves the list of employees alone.
  expect(client.sent('GET', CARDS)).toHaveLength(2)
})

test('loads the counts and employees of a large team in several requests', async () => {
  const client = await openClient('/task_performance_report', { as: 'manager', backend: withLargeTeam() })
  await client.fill('Start date', '')
  await client.fill('End date', '')
  await client.click('Apply')
  await client.see('Imran Sheikh')
  // These parts can join their answers, so they may be split. The percentages in the charts cannot
  // be joined.
  for (const address of [COUNT, CARDS]) {
    const sizes = client.sent('GET', address).map(({ query }) => query.getAll('user_id[]').length)
    expect(Math.max(...sizes)).toBe(150)
  }
  // The counts of the separate requests are added up, so the sum must not be 0.
  expect(client.text()).toMatch(/Assigned [1-9]/)
})

test('includes all members of a department, even those who do not report to the user', async () => {
  const client = await openClient('/task_performance_report', { as: 'user' })
  // Fails the request made when the department is chosen, so applying has to ask for its members
  // again.
  client.fail('GET', 'tapi/users_gets/department')
  await client.choose('Departments', 'Service')
  await client.click('Apply')
  await until(() => client.sent('GET', COUNT).length > 1, 'the count of the department')
  const { id } = client.backend.row('department', { name: 'Service' })
  // Inactive users are left out, as the request for members asks for active ones.
  const members = client.backend.rows('users').filter((user) => user.department_id === id && user.active)
  expect(members.length).toBeGreaterThan(1)
  expect(client.sent('GET', COUNT).at(-1)!.query.getAll('user_id[]').sort()).toEqual(
    members.map((user) => String(user.id)).sort(),
  )
})

test('shows no 0 if the team cannot be loaded, and can load it again', async () => {
  const client = await openClient('/notice')
  client.fail('GET', 'tapi/users')
  await client.goTo('/task_performance_report')
  await client.see('Completed Not loaded')
  // Each count waits for the ids of the team, so none is requested when they fail.
  expect(client.sent('GET', COUNT)).toEqual([])
  // Each part has its own button, and pressing it asks for the team again before the count.
  await (await client.beside('Completed Not loaded')).click('Try again')
  await client.see(/Completed \d/)
})
