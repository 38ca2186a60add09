/*
 * Checks the report of tasks, people and forms at two levels. The first tests call the helpers for
 * filters, parameters, tables and windows directly, with values at their limits. The later ones
 * open the report in a client with a test backend and judge it by the requests sent and the text
 * shown. Several count requests before an action, so that only what the action causes is measured.
 */
import { expect, test, vi } from 'vitest'
import type { Router } from 'vue-router'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { withOtherForms } from '../../../../test/other-forms'
import { until } from '../../../../test/person'
import { openDetails } from '../detail-page'
import { detailTable } from './detail-table'
import { firstFilters, reportQueries } from './report-query'

const TASKS = 'tapi/assigned_tasks_get_all_report/filter'

// The start is the first of the month, three months back: January 2026 gives October 2025. The end
// is the last day of the quarter that contains the day, so May gives 30 June.
test.each([
  ['2026-01-31', '2025-10-01', '2026-03-31'],
  ['2026-05-31', '2026-02-01', '2026-06-30'],
])('on %s, covers the period from %s to %s', (day, start, end) => {
  expect(firstFilters(day)).toMatchObject({ start, end })
})

test('replaces empty filters with placeholders, and sends only checklists and dates for the forms', () => {
  // The dates have to be cleared by hand, because the initial filters set both.
  const none = { ...firstFilters('2026-01-31'), start: null, end: null }
  expect(reportQueries(none, [1, 2], '4').tasks).toEqual({
    user_id: [1, 2],
    chck_id: 'Chck_id',
    status: 'Status',
    entity_id: '4',
    start_dt: 'Start_date',
    end_dt: 'End_date',
  })
  const chosen = { ...firstFilters('2026-01-31'), users: [2], checklists: [7], statuses: ['completed'] }
  // The chosen user 2 replaces the team [1, 2]. The forms keep their date placeholders although
  // the tasks have dates, because they read formStart and formEnd.
  expect(reportQueries(chosen, [1, 2], '4')).toMatchObject({
    tasks: { user_id: [2], chck_id: [7], status: ['completed'] },
    forms: { chck_id: [7], start_dt: 'Start_date', end_dt: 'End_date', entity_id: '4' },
  })
  // toMatchObject ignores extra keys, so the count proves that user_id and status are left out.
  expect(Object.keys(reportQueries(chosen, [1, 2], '4').forms)).toHaveLength(4)
})

test('turns questions into headings, whatever they are called', () => {
  // JSON.parse makes __proto__ an ordinary key of the record. As a key of the row it could be
  // lost, which is why cells are called cell_0, cell_1 and so on.
  const { rows, columns } = detailTable('[{"S.No":1,"__proto__":"Otis"},{"S.No":2,"actions":"None"}]')!
  expect(columns.map(({ text }) => text)).toEqual(['S.No', '__proto__', 'actions'])
  // The first record has no "actions", so its third cell is undefined while the column stays.
  expect(columns.map(({ value }) => rows[0]![value])).toEqual([1, 'Otis', undefined])
  // The first two cannot be parsed, {} is not a list, and [1] holds something other than an
  // object.
  for (const broken of [undefined, '{', '{}', '[1]']) expect(detailTable(broken)).toBeNull()
})

// The limit itself counts as too long: 7999 characters still open a window, 8000 do not.
test.each([
  ['beside the report', 7999, 1],
  ['in place of the report if the address is too long for a server', 8000, 0],
])('opens answers %s', (_, length, windows) => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const push = vi.fn()
  openDetails({ resolve: () => ({ href: 'a'.repeat(length) }), push } as unknown as Router, '/')
  // Exactly one of the two ways may be used, hence 1 - windows for the router.
  expect([open.mock.calls.length, push.mock.calls.length]).toEqual([windows, 1 - windows])
  open.mockRestore()
})

test('shows the work of the whole team, with links to the answers but none to missing files', async () => {
  const client = await openClient('/employee', { as: 'manager', backend: withOtherForms(createBackend()) })
  client.fail('GET', 'tapi/users')
  await client.goTo('/showlist_all_report')
  await client.see('could not be loaded')
  // The tasks wait for the ids of the team. Without them, a request could cover everyone.
  expect(client.sent('GET', TASKS)).toEqual([])
  await client.click('Try again')
  await client.see('Check the machine rooms')
  expect(client.sent('GET', TASKS)[0]!.query.getAll('user_id[]').length).toBeGreaterThan(1)
  expect(client.offers('View Attachments Plan the routes')).toBe(false)

  // The answers open in a new window, so the address is caught here and then visited in the same
  // client.
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  await client.click('Form answers Check the machine rooms')
  const [address] = open.mock.calls[0]!
  open.mockRestore()
  await client.goTo(String(address))
  await client.see('Temperature')
  await client.see('Completed By')
})

test('includes only team members of the chosen departments, and no one if there are none', async () => {
  const client = await openClient('/showlist_all_report', { as: 'manager' })
  await client.see('Check the machine rooms')
  const asked = client.sent('GET', TASKS).length
  await client.choose('Department', 'Production')
  await client.click('Apply')
  await client.see('No tasks in this period')
  // No one in the team belongs to Production, so the list is emptied without a request.
  expect(client.sent('GET', TASKS)).toHaveLength(asked)
  await client.choose('Department', 'Service')
  await client.click('Apply')
  await client.see('Check the machine rooms')
  const { id: service } = client.backend.row('department', { name: 'Service' })
  const members = client.backend.rows('users').filter(({ department_id }) => department_id === service)
  // Reads in reverse: each id sent must belong to the department, but the department may have
  // members outside the team who are not sent.
  expect(members.map(({ id }) => String(id))).toEqual(
    expect.arrayContaining(client.sent('GET', TASKS).at(-1)!.query.getAll('user_id[]')),
  )
})

test('asks for everything instead of naming hundreds of checklists, also after the user returns', async () => {
  const backend = createBackend()
  // Enough checklists for the choice to count as long. Choosing all of them is then sent as no
  // choice.
  for (let place = 0; place < 201; place++)
    backend.insert('chcklistmasters', { name: `Round ${place}`, active: true, entity_id: 1 })
  const client = await openClient('/showlist_all_report', { backend })
  await client.choose('Checklist', 'Select All')
  await client.click('Apply')
  await client.goTo('/branch')
  // Counted before going back, because the return itself triggers the request awaited below.
  const before = client.sent('GET', TASKS).length
  history.back()
  await until(() => client.sent('GET', TASKS).length > before, 'the tasks')
  // One request each for opening, applying and returning. The placeholder travels as a plain
  // chck_id, so the list parameter has 0 entries.
  expect(client.sent('GET', TASKS).map(({ query }) => query.getAll('chck_id[]').length)).toEqual([0, 0, 0])
})

test('opens with the person named in the address', async () => {
  const client = await openClient('/showlist_all_report?passed_users_id=2')
  await until(() => client.sent('GET', TASKS).length > 0, 'the tasks')
  // A person in the address fills the user filter, which takes precedence over the team.
  expect(client.sent('GET', TASKS)[0]!.query.getAll('user_id[]')).toEqual(['2'])
  await client.see('Vikram Nair')
  await client.click('Task forms')
  await client.click('View Machine room')
  await client.see('Temperature *')
})
