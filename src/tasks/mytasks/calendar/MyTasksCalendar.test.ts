/*
 * Runs the day view of the calendar through a test client and compares what the screen offers with
 * the rows in the backend. Each test starts from the same day, which holds one weekly task of the
 * signed-in manager and one of Imran Sheikh. The tests then act by visible labels. Failures are
 * registered before the click or choice that sends the request, because the request would
 * otherwise succeed.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../../test/client'
import { until } from '../../../../test/person'
import { session } from '@/frame/session/session'
import { today } from '@/kit/values/dates'

/** Opens today in the calendar, with a task of the user and one of someone who reports to them. */
async function openDay() {
  const client = await openClient('/show_list', { as: 'manager' })
  const { backend } = client
  const addWork = (name: string, users_id: unknown) => {
    const task = backend.insert('chcklist_tasks', { checklist_id: 1, name, active: true })
    const work = { checklist_tasks_id: task.id, users_id, frequency: 'Weekly', status: 'assigned' }
    return backend.insert('assigned_tasks', { ...work, start_date: today(), start_time: '09:00:00' })
  }
  const { id, checklist_tasks_id } = addWork('Walk the hall', session.number('USER_ID'))
  addWork('Oil the doors', backend.row('users', { name: 'Imran Sheikh' }).id)
  await client.click('Calendar')
  await client.choose('type', 'day')
  // A function, so that each call reads the current rows. It filters by task and not by assignment
  // id, so a second assignment of the same task would show up too.
  const rows = () =>
    backend.rows('assigned_tasks').filter((row) => row.checklist_tasks_id === checklist_tasks_id)
  return { client, rows, address: `tapi/assigned_tasks/${id}` }
}

test('closes a task once and keeps its comment, even if the server fails in between', async () => {
  const { client, rows, address } = await openDay()
  await client.click('Walk the hall')
  await client.click('abandoned Walk the hall')
  await client.fill('Comments', 'The lift is closed')
  await client.click('submit Walk the hall')
  await client.click('No')
  await until(() => rows()[0]?.remarks === 'The lift is closed', 'the comment')
  // Answering "No" stores the comment but must leave the task open.
  expect(rows()[0]).toMatchObject({ status: 'assigned' })

  // The comment is saved first, then the task is closed.
  client.fail('PUT', address)
  client.fail('PUT', address)
  await client.click('submit Walk the hall')
  await client.click('Yes')
  await client.see('Walk the hall may already be closed.')
  await client.click('Try again')
  await client.see('Abandoned successfully!')
  // Matching against an array also checks its length, so a second row for this task would fail
  // here.
  expect(rows()).toMatchObject([{ status: 'abandoned', remarks: 'The lift is closed' }])
})

test('offers no actions for a task that was handed over, even if its next date is missing', async () => {
  const { client, rows } = await openDay()
  await client.click('Walk the hall')
  await client.click('reasign Walk the hall')
  await client.choose('Assign to', 'Imran Sheikh')
  client.fail('GET', `tapi/chcklist_tasks/${rows()[0]!.checklist_tasks_id}`)
  await client.click('SAVE')
  await client.see('Walk the hall is handed over, but your own next date is missing.')
  await client.click('CLOSE')
  await client.click('Walk the hall')
  await client.see('Compilance')
  // The wait for the open details comes first. Without it, the action could be absent just because
  // nothing is drawn yet.
  expect(client.offers('reasign Walk the hall')).toBe(false)
})

test('offers no one when all departments are removed', async () => {
  const { client } = await openDay()
  await client.click('Walk the hall')
  await client.click('reasign Walk the hall')
  await client.choose('Department', 'Service')
  // Choosing the same department again deselects it, which leaves none.
  await client.choose('Department', 'Service')
  await client.click('Assign to')
  await client.see('Choose a department first')
  expect(client.offers('Imran Sheikh')).toBe(false)
})

test('shows the work of others without actions, and names what could not be loaded', async () => {
  const { client } = await openDay()
  client.fail('GET', 'tapi/gettickets/getAllTickets')
  await client.choose('Users', 'Imran Sheikh')
  await client.see('The tickets could not be loaded')
  await client.missAfterwards('Walk the hall')
  await client.click('Oil the doors')
  await client.see('Compilance')
  expect(client.reads('Comments')).toBe(false)
})

test('keeps the comment on a task when a phone is turned', async () => {
  const { client } = await openDay()
  await client.click('Walk the hall')
  await client.fill('Comments', 'The lift is closed')
  client.resize(390)
  // This control disappears in the narrow layout. Waiting for that ensures that the comment is not
  // read from the wide layout before the switch.
  await client.missAfterwards('event-overlap-mode')
  expect(await client.valueOf('Comments')).toBe('The lift is closed')
})
