/*
 * Drives the manager's item list through a simulated client and backend, and checks both the
 * messages shown and the rows stored. The shared helper wraps the backend's handler, so requests
 * are recorded on their way through and still answered. One test closes a task and compares the
 * recorded order of calls; the other hands a task over and checks who holds each occurrence.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { until } from '../../../../test/person'

/** Opens the items of a manager with a server that offers only what the real one has promised. */
async function openItems() {
  const backend = createBackend({ withProposals: false })
  const calls: string[] = []
  const handle: typeof backend.handle = (request) => {
    // Numbers become "#", so ids and dates don't matter: "PUT /tapi/assigned_tasks/57" is kept as
    // "PUT assigned_tasks/#", and a date as "#-#-#".
    calls.push(`${request.method} ${request.url.replace(/^\/tapi\/|\?.*$/g, '').replace(/\d+/g, '#')}`)
    return backend.handle(request)
  }
  const client = await openClient('/my_items_list', { as: 'manager', backend: { ...backend, handle } })
  // Looks the row up afresh on every call, so after a closing it finds the next date instead of
  // the closed one.
  const openOf = (name: string) =>
    backend
      .rows('assigned_tasks')
      .find(
        ({ checklist_tasks_id, status }) =>
          checklist_tasks_id === backend.row('chcklist_tasks', { name }).id && status === 'assigned',
      )!
  return { client, calls, openOf }
}

test('closes a task with the promised calls in their order, and creates its next date', async () => {
  const { client, calls, openOf } = await openItems()
  await client.click('PLAN THE ROUTES')
  const { id } = openOf('Plan the routes')
  await client.click('Completed')
  await client.fill('Comments', 'By the river')
  // Drops the calls made while loading and filling in the form. The array is emptied in place
  // because the handler keeps pushing to this same one.
  calls.length = 0
  await client.click('submit')
  await client.see('Plan the routes was completed. Next date:')
  expect(client.backend.row('assigned_tasks', { id })).toMatchObject({
    status: 'completed',
    remarks: 'By the river',
  })
  expect(openOf('Plan the routes').id).not.toBe(id)
  const place = calls.indexOf('PUT assigned_tasks/#')
  expect(calls.slice(0, place)).toEqual(['GET tasks_assigned/#/show/#-#-#'])
  // The last three read the plan, look for an occurrence that the holder already has, and only
  // then create one.
  expect(calls.slice(place, place + 7)).toEqual([
    'PUT assigned_tasks/#',
    'GET chcklist_tasks/#',
    'GET esclationtriggerupdate/#/#/onlytsk',
    'PUT assigned_tasks/#',
    'GET chcklist_tasks/#',
    'GET tasks_assigned/#/show/#-#-#',
    'POST assigned_tasks',
  ])
})

test('hands a task over, and leaves its next date with the previous holder', async () => {
  const { client, openOf } = await openItems()
  await client.click('PLAN THE ROUTES')
  // Read before the handover, which changes the holder on this same row.
  const { id, users_id } = openOf('Plan the routes')
  await client.click('reassign')
  await client.choose('Department', 'Service')
  await client.choose('Assign to', 'Farah Khan')
  await client.click('submit')
  await client.see('Plan the routes was handed over to Farah Khan. Your own next date is')
  const { id: farah } = client.backend.row('users', { name: 'Farah Khan' })
  expect(client.backend.row('assigned_tasks', { id })).toMatchObject({
    status: 'reassigned',
    users_id: farah,
  })
  await until(() => openOf('Plan the routes').users_id === users_id, 'the next date')
})
