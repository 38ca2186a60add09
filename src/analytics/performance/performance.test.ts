/*
 * Checks scoreMap and ticketTree on small inputs first, then the whole dashboard through a client
 * that is opened as a manager. The later tests examine the requests that the client has sent, so
 * they rely on the order in which the dashboard asks: task counts, then ticket counts and scores.
 * Because this takes several steps, they wait for a text or a request before they look.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'
import { withLargeTeam } from '../../../test/large-team'
import { until } from '../../../test/person'
import { scoreMap } from './score-map'
import { ticketTree } from './ticket-tree'

/**
 * The score has a default because the sorting cases need a row, but no particular score.
 */
const row = (mnth: string, name: string, score: number | null = 1) => ({ mnth, name, score })

// In the first case the year outweighs the month. In the second, months without a year follow the
// calendar, and the weeks, which name no date, keep their order behind them. The third reads 25
// and 26 as years and drops the repeated label.
test.each([
  [
    ['March 2026', 'Dec 2025', 'january 2026'],
    ['Dec 2025', 'January 2026', 'March 2026'],
  ],
  [
    ['march', 'Feb', 'Week 3', 'Week 1'],
    ['Feb', 'March', 'Week 3', 'Week 1'],
  ],
  [
    ['Apr-26', 'Apr-26', 'Nov-25'],
    ['Nov-25', 'Apr-26'],
  ],
])('sorts months by date: %j', (labels, expected) => {
  // scoreMap returns the labels as it gets them, so the capital letters in the expected columns
  // have to be made here.
  const months = labels.map((label) => label[0]!.toUpperCase() + label.slice(1))
  // The row is for May, which none of the lists contains: the columns come from the second
  // argument alone.
  expect(scoreMap([row('May', 'A')], months).columns).toEqual(expected)
})

test('uses 0 for a month without a score, and the first of several that is not empty', () => {
  // For A in March, null is skipped, 5 is kept and 9 comes too late, since "march" and "March"
  // give the same key. A has only null in April, and B has no row for March, so both get 0. A
  // point is column, row, score.
  const rows = [
    row('march', 'A', null),
    row('march', 'A', 5),
    row('April', 'B', 7),
    row('March', 'A', 9),
    row('April', 'A', null),
  ]
  expect(scoreMap(rows, ['March', 'April', 'March'])).toEqual({
    columns: ['March', 'April'],
    rows: ['A', 'B'],
    points: [
      [0, 0, 5],
      [0, 1, 0],
      [1, 0, 0],
      [1, 1, 7],
    ],
  })
})

test('shows only the last of several departments with the same name, and counts all tickets of a node', () => {
  const ticket = (department_id: number, service_id: number, id: number, count: number) => ({
    department_id,
    department: 'Service',
    service_id,
    service: `S${service_id}`,
    id,
    employee: `E${id}`,
    count,
    score: 50,
  })
  // Department 2 comes last and takes over the shared name, with 2 + 3 = 5 tickets. Service 1
  // still names dept_1 as its parent, although that node is gone.
  const rows = [ticket(1, 1, 1, 4), ticket(2, 2, 1, 2), ticket(2, 3, 1, 3)]
  const nodes = ticketTree(rows, 'raised').map(({ id, parent, value }) => [id, parent, value])
  expect(nodes).toEqual([
    ['dept_2', undefined, 5],
    ['serv_1', 'dept_1', 4],
    ['serv_2', 'dept_2', 2],
    ['serv_3', 'dept_2', 3],
    ['emp_1', 'serv_1', 4],
    ['emp_1', 'serv_2', 2],
    ['emp_1', 'serv_3', 3],
  ])
  // The last node is an employee, whose value on this side is the score of 50 instead of the count
  // of 3.
  expect(ticketTree(rows, 'completed').at(-1)?.value).toBe(50)
})

test("shows the figures of the user's team first, then those of the people in the filters", async () => {
  const client = await openClient('/show_list', { as: 'manager' })
  await client.click('Dashboard')
  await client.see('Total Tasks Completed')
  const asked = (address: string) => client.sent('GET', `tapi/${address}`)
  // getTickets_delayed is the last of the counts, so the number of requests to it tells how many
  // computations have got through them.
  const done = (times: number) =>
    until(() => asked('getTickets_delayed').length === times, `computation ${times}`)
  await done(1)
  const below = asked('get_Total_ticket')[0]!.query.getAll('user_id[]')
  const vikram = client.backend.row('users', { email: 'vikram@acme.co' })
  expect(below).toContain(String(vikram.id))

  // Nothing is changed before "Apply", but by then the filters select the members of all
  // departments, which are more people than the reporting group of the first computation.
  await client.click('Filters')
  await client.click('Apply')
  await done(2)
  const everybody = asked('get_Total_ticket')[1]!.query.getAll('user_id[]')
  expect(everybody.length).toBeGreaterThan(below.length)

  // The TICKETS view loads the ticket scores twice, but the task scores only once.
  await client.choose('Type of Activity', 'TICKETS')
  await done(3)
  await client.see('Delayed')
  expect(asked('ticket_employee_performance_report').length).toBeGreaterThan(2)
  // Each of the three computations asks for the task scores once. drawAlone would repeat them only
  // in the view for tasks.
  expect(asked('assigned_tasks_employee_performance_report')).toHaveLength(3)
})

test('loads the counts and scores of a large team in several requests', async () => {
  const client = await openClient('/show_list', { as: 'manager', backend: withLargeTeam() })
  await client.click('Dashboard')
  await client.see(/Total Tasks [1-9]/)
  const sizes = (address: string) =>
    client.sent('GET', `tapi/${address}`).map(({ query }) => query.getAll('user_id[]').length)
  const joined = ['assigned_tasks_Assigned_count', 'get_Total_ticket', 'ticket_employee_performance_report']
  await until(() => sizes(joined.at(-1)!).length > 1, 'the scores')
  // Compares the largest request for each address, because the last portion may hold fewer ids.
  expect(joined.map((address) => Math.max(...sizes(address)))).toEqual([150, 150, 150])
})

test('waits for the members of a new department before it loads the figures', async () => {
  const client = await openClient('/show_list', { as: 'manager' })
  await client.click('Dashboard')
  await client.see(/Total Tasks \d+/)
  await client.click('Filters')
  const counted = () => client.sent('GET', 'tapi/get_Total_ticket')
  const before = counted().length
  await client.choose('Department', 'Accounts')
  await client.click('Apply')
  await until(() => counted().length > before, 'the next computation')
  // Takes the departments from the request itself, so the expected number of people fits whatever
  // selection was sent.
  const members = client.sent('GET', 'tapi/users_gets/department').at(-1)!.query.getAll('dept_id[]')
  const people = client.backend
    .rows('users')
    .filter(({ department_id, active }) => active && members.includes(String(department_id)))
  expect(counted().at(-1)!.query.getAll('user_id[]')).toHaveLength(people.length)
})

test('shows no zeros if the users cannot be loaded, and "Try again" loads them', async () => {
  const client = await openClient('/show_list', { as: 'manager' })
  // The task lists on the page load the users, too.
  await client.see('Work of')
  // One failure is for the first reading of the group, the other for the second attempt in
  // findGroup. With a single failure the figures would still load.
  client.fail('GET', 'tapi/users')
  client.fail('GET', 'tapi/users')
  await client.click('Dashboard')
  await client.see('Not loaded')
  await (await client.beside('Total Tasks Completed')).click('Try again')
  await client.see(/Total Tasks \d+/)
})

test('shows the figures for tickets if the server answers 404 because there are no tasks', async () => {
  const client = await openClient('/show_list', { as: 'manager' })
  // The ticket counts start only after the task counts have succeeded, so treating this 404 as an
  // error would leave the cards without any figures.
  client.fail('GET', 'tapi/assigned_tasks_Assigned_count', 404)
  await client.click('Dashboard')
  await client.see(/Total Tasks \d+/)
})
