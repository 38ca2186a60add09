/*
 * Checks that the access rules hold for a technician, both directly on tables and through requests
 * to a back end. The table-driven test tries each action on the technician's own row and on a
 * colleague's, and compares what succeeded with the expected words. The other tests sign in and
 * send requests, to cover what the rules alone do not show: who a message is sent by, whose visits
 * can be recorded and what reports reveal.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../backend'
import { Refusal } from '../engine/refusal'
import { plainCall } from '../mechanisms/plain'
import { findTable } from './'
import { callOf, signIn } from '../testing'

/** Ids of sample users, who have the same ids as employees. Imran is the technician. */
const [MANAGER, MEERA, IMRAN, KAVITA] = [2, 3, 4, 5]

/** A row that belongs to a user, and what a technician may do with their own row and with a colleague's. */
const cases: [table: string, rowOf: (user: number) => object, own: string, others: string][] = [
  ['assigned_tasks', (users_id) => ({ users_id, status: 'assigned' }), 'read change close delete', ''],
  ['casebased_tasks', (id) => ({ assignes: [id], status: 'assigned' }), 'read change', 'read'],
  ['esclationtrigger', (user_id) => ({ user_id }), 'read change', ''],
  ['checklist_frequency', (users_id) => ({ users_id }), 'read change close delete', 'read'],
  ['ticket_discussion', (raised_by) => ({ raised_by, raised_to: [KAVITA] }), 'read change close delete', ''],
  ['employee_discussion', (raised_by) => ({ raised_by, raised_to: KAVITA }), 'read change close delete', ''],
  ['meeting_discussion', () => ({}), 'read change close delete', ''],
  ['clientvisits', (assign_tome) => ({ assign_tome }), 'read change close delete', ''],
  ['evaluation', (emp_id) => ({ emp_id, rating: 3 }), 'read change close delete', ''],
  ['monthly_actual', (emp_id) => ({ emp_id, actual: 3 }), 'read change close delete', ''],
  ['expected_target', (emp_id) => ({ emp_id, created_by: MANAGER }), 'read', ''],
  ['incentives', (employee_id) => ({ employee_id }), 'read', ''],
  ['fms_attendance', (user_id) => ({ user_id }), 'read change', ''],
  ['tenant_masters', () => ({ type: 'RatingSetting', app1_rating: true }), 'read', 'read'],
  ['holiday', () => ({ name: 'Diwali' }), 'read', 'read'],
  ['budget_entry', () => ({ particular: 'Sales' }), '', ''],
]

test.each(cases)('limits what a technician can do in %s', (name, rowOf, own, others) => {
  const call = callOf('Technician')
  const table = findTable(name)
  // Tries one action and tells whether it was allowed. Each attempt gets a fresh row, so deleting
  // or inactivating one cannot influence the next attempt.
  const isDone = (user: number, method: string, action?: string) => {
    // Inside this function `own` hides the expected words of the same name.
    const own = { created_by: user, updated_by: user, entity_id: 1 }
    // `rowOf` is spread last so that a case can replace these defaults. `expected_target` does so
    // with `created_by`, as being the author would otherwise allow more than reading.
    const { id } = call.records.insert(name, { ...own, ...rowOf(user) })
    // Only a plain change needs a record in the body, under the name of the table. It sends the
    // entity that the row already has, so only the permission is tested.
    const body = method === 'PUT' && !action ? { [name]: { entity_id: 1 } } : {}
    try {
      plainCall({ ...call, method, body }, table, String(id), action)
      return true
    } catch (error) {
      // Only a refusal counts as "not allowed". Other errors are thrown again, otherwise a crash
      // would pass for a denied action.
      if (error instanceof Refusal) return false
      throw error
    }
  }
  // The words must come in the same order as in `cases`, because the joined strings are compared
  // exactly. Refused actions give false and are dropped, so no rights at all gives an empty
  // string.
  const allowed = (user: number) =>
    [
      isDone(user, 'GET') && 'read',
      isDone(user, 'PUT') && 'change',
      isDone(user, 'PUT', 'inactivate') && 'close',
      isDone(user, 'DELETE') && 'delete',
    ]
      .filter(Boolean)
      .join(' ')
  expect([allowed(IMRAN), allowed(MEERA)]).toEqual([own, others])
})

test('sends messages in the name of the signed-in user, and shows them to sender and recipient only', async () => {
  const backend = createBackend()
  const imran = await signIn('Technician', 'acme', backend)
  const meera = await signIn('User', 'acme', backend)
  // The message claims to come from Kavita, although Imran sends it.
  const sent = { raised_by: KAVITA, raised_to: MEERA, description: 'Pay him more', entity: 1 }
  await imran('POST', '/tapi/employee_discussion', { employee_discussion: sent })
  expect(backend.rows('employee_discussion').at(-1)).toMatchObject({ raised_by: IMRAN })

  // Asks for more than either user may see, so the filtering has to come from the rules and not
  // from the query.
  const between = 'raised_by[]=3&raised_by[]=4&raised_to[]=3&raised_to[]=4&raised_to[]=5&entity_id=1'
  const read = async (call: typeof imran) =>
    (await call('GET', `/tapi/employee_discussion_raisedBy_raisedTo?${between}`)).body.data
  // Imran has no part in this second message. He should therefore get only his own, while Meera
  // gets both, as recipient of one and sender of the other.
  backend.insert('employee_discussion', { raised_by: MEERA, raised_to: KAVITA, entity_id: 1 })
  expect([await read(imran), await read(meera)]).toMatchObject([{ length: 1 }, { length: 2 }])
})

test('technicians can record that they attended their own visits, but not those of colleagues', async () => {
  const backend = createBackend()
  const call = await signIn('Technician', 'acme', backend)
  const attend = async (assign_tome: number) => {
    // The manager is the author, so the technician can only gain the right through `assign_tome`.
    const { id } = backend.insert('clientvisits', { assign_tome, created_by: MANAGER, entity_id: 1 })
    const visittransaction = { visits_id: id, status: 'Attended', entity: 1 }
    return (await call('POST', '/tapi/visittransaction', { visittransaction })).status
  }
  expect([await attend(IMRAN), await attend(MEERA)]).toEqual([200, 403])
})

test("does not show colleagues' figures to a technician in reports", async () => {
  const backend = createBackend()
  const call = await signIn('Technician', 'acme', backend)
  // The remark is a distinctive text to search for in the answers below.
  backend.insert('evaluation', { emp_id: MEERA, rating: 2, notes: 'Too slow', entity_id: 1 })
  const answers = await Promise.all(
    [
      'employees/filter_by_department_settarget?entity_id=1',
      'get_YTD_targets_actuals?entity_id=1&active_year=2025-26&props_employeeId[]=3',
      'get_load_targets_actuals?entity_id=1&active_year=2025-26&props_employeeId[]=3',
      'customer_target?entity_id=1&year=2025-26',
      'budget_view?id=1&entity_id=1',
    ].map(async (address) => JSON.stringify((await call('GET', `/tapi/${address}`)).body)),
  )
  // Matches the remark, the lines of a budget, and any listed figure that starts with a digit from
  // 1 to 9, quoted or not. Zeros are accepted: "apr_target":0 passes, whereas "apr_target":"250"
  // fails the test.
  expect(answers.join()).not.toMatch(/Too slow|"(ytd_\w+s|\w{3}_(target|actual)|target)":"?[1-9]|particular/)
  // Requests for an entity that the user has no access to are rejected.
  expect((await call('GET', '/tapi/customer_target?entity_id=2&year=2025-26')).status).toBe(403)
})
